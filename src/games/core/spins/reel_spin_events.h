#pragma once

#include "games/core/spins/spin_event_data.h"

#include <string_view>
#include <utility>
#include <variant>
#include <vector>

namespace velkor::games {

using SpinEvent =
    std::variant<BonusGameSpinEventData, AccumulatorSpinEventData, FreeSpinSpinEventData,
                 RandomSymbolSubstitutionSpinEventData, TransfromSymbolEventData, ConnectSymbolsEventData,
                 ExpandingSymbolsEventData, SymbolInteractionSpinEventData, StickySymbolSpinEventData,
                 StickySymbolUpdateSpinEventData, NudgingReelsSpinEventData, TumblingReelSpinEventData,
                 WinLineMultiplierSpinEventData, ScatterWinMultiplierSpinEventData, ProgressiveWinSpinEventData,
                 QuestSpinEventData, VelkorCounterEventData, ReelStripSwapperEventData>;

/// What every event has.
const SpinEventData& GetData(const SpinEvent& event);
/// Null for an event that changes no symbols.
const SymbolOverlaySpinEventData* AsSymbolOverlay(const SpinEvent& event);

/// The feature events of one reply, in the server's order:
///
///   if (const auto* nudge = events.Find<NudgingReelsSpinEventData>(serverEventId)) Nudge(nudge->nudgingReels);
///
/// An empty `eventId` matches every event of the type. Results point into this object.
class ReelSpinEvents {
 public:
  ReelSpinEvents() = default;
  explicit ReelSpinEvents(std::vector<SpinEvent> events) : events_(std::move(events)) {}

  bool ContainsEvent(SpinEventType type, std::string_view eventId = {}) const { return Find(type, eventId); }
  /// The first match, or null.
  const SpinEvent* Find(SpinEventType type, std::string_view eventId = {}) const;
  template <class T>
  const T* Find(std::string_view eventId = {}) const {
    return std::get_if<T>(Find(T::kType, eventId));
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
    for (const SpinEvent& event : events_) {
      if (const T* match = std::get_if<T>(&event)) all.push_back(match);
    }
    return all;
  }
  std::vector<const SymbolOverlaySpinEventData*> GetAllSymbolOverlay() const;
  /// The first event after the first match that replaced landed symbols, or null.
  const SymbolOverlaySpinEventData* GetNextHasOrig(SpinEventType type, std::string_view eventId = {}) const;

  bool IsEmpty() const { return events_.empty(); }
  auto begin() const { return events_.begin(); }
  auto end() const { return events_.end(); }

 private:
  [[noreturn]] static void ThrowMissing(SpinEventType type);

  std::vector<SpinEvent> events_;
};

}  // namespace velkor::games

namespace velkor {

/// Read only. Unknown type names are logged and skipped.
template <>
struct JsonForm<games::ReelSpinEvents> {
  static void Read(FieldContext& context, const Json& json, games::ReelSpinEvents& events);
  static Json Write(FieldContext& context, const games::ReelSpinEvents& events);
};

}  // namespace velkor
