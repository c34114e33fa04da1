#pragma once

#include "games/core/spins/spin_event.h"
#include "games/forward.h"

#include <memory>
#include <string_view>
#include <vector>

namespace velkor::games {

/// The feature events of one reply, in the server's order:
///
///   if (const auto* nudge = events.Find<NudgingReelsSpinEventData>(serverEventId)) Nudge(nudge->nudgingReels);
///
/// An empty `eventId` matches every event of the type. Results point into this object.
class ReelSpinEvents {
 public:
  ReelSpinEvents() = default;
  explicit ReelSpinEvents(std::vector<SpinEvent> events);

  bool ContainsEvent(SpinEventType type, std::string_view eventId = {}) const { return Find(type, eventId); }
  /// The first match, or null.
  const SpinEventData* Find(SpinEventType type, std::string_view eventId = {}) const;
  template <class T>
  const T* Find(std::string_view eventId = {}) const {
    return static_cast<const T*>(Find(T::kType, eventId));
  }
  /// The first match. Throws `std::invalid_argument` when there is none.
  template <class T>
  const T& Get(std::string_view eventId = {}) const {
    if (const T* event = Find<T>(eventId)) return *event;
    ThrowMissing(T::kType);
  }
  template <class T>
  std::vector<const T*> GetAll() const {
    std::vector<const T*> all;
    for (const SpinEventData* event : FindAll(T::kType)) all.push_back(static_cast<const T*>(event));
    return all;
  }
  std::vector<const SymbolOverlaySpinEventData*> GetAllSymbolOverlay() const;
  /// The first event after the first match that replaced landed symbols, or null.
  const SymbolOverlaySpinEventData* GetNextHasOrig(SpinEventType type, std::string_view eventId = {}) const;

  bool IsEmpty() const { return begin() == end(); }
  const SpinEvent* begin() const;
  const SpinEvent* end() const;

 private:
  std::vector<const SpinEventData*> FindAll(SpinEventType type) const;
  [[noreturn]] static void ThrowMissing(SpinEventType type);

  std::shared_ptr<const std::vector<SpinEvent>> events_;  // null when there are none
};

/// The known values of "Type" in replies.
std::vector<std::string_view> SpinEventTypes();

}  // namespace velkor::games

namespace velkor {

/// Read only. Unknown type names are logged and skipped.
template <>
struct JsonForm<games::ReelSpinEvents> {
  static void Read(FieldContext& context, const Json& json, games::ReelSpinEvents& events);
  static Json Write(FieldContext& context, const games::ReelSpinEvents& events);
};

}  // namespace velkor
