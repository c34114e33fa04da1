/*
 * Stores the events of one reply in an immutable shared list and searches it linearly. The
 * constructor stamps each record with the type constant of its class, and every lookup by type
 * compares that stamp. Copies share the list, so pointers from a lookup stay valid as long as one
 * copy lives.
 */
#include "games/core/spins/reel_spin_events.h"

#include "games/core/spins/spin_event_data.h"

#include <fmt/core.h>

#include <algorithm>
#include <concepts>
#include <stdexcept>

namespace velkor::games {

int SymbolOverlaySpinEventData::OrigEventsCount() const {
  return static_cast<int>(
      std::ranges::count_if(symbolOverlays, [](const SymbolOverlay& overlay) { return overlay.orig.has_value(); }));
}

const SpinEventData& GetData(const SpinEvent& event) {
  return std::visit([](const SpinEventData& data) -> const SpinEventData& { return data; }, event);
}

namespace {

/// Null for an event that changes no symbols.
const SymbolOverlaySpinEventData* AsSymbolOverlay(const SpinEvent& event) {
  return std::visit(
      []<class T>(const T& data) -> const SymbolOverlaySpinEventData* {
        // Decided at compile time by the base class, so a new record that derives from it is found
        // without a change here.
        if constexpr (std::derived_from<T, SymbolOverlaySpinEventData>) return &data;
        return nullptr;
      },
      event);
}

}  // namespace

ReelSpinEvents::ReelSpinEvents(std::vector<SpinEvent> events) {
  // `Find` relies on it.
  for (SpinEvent& event : events) std::visit([]<class T>(T& data) { data.eventType = T::kType; }, event);
  events_ = std::make_shared<const std::vector<SpinEvent>>(std::move(events));
}

// Without a list both ends are null, so a loop over a default-constructed object runs zero times.
const SpinEvent* ReelSpinEvents::begin() const { return events_ ? events_->data() : nullptr; }
const SpinEvent* ReelSpinEvents::end() const { return events_ ? events_->data() + events_->size() : nullptr; }

const SpinEventData* ReelSpinEvents::Find(SpinEventType type, std::string_view eventId) const {
  for (const SpinEventData* data : FindAll(type)) {
    if (eventId.empty() || data->eventId == eventId) return data;
  }
  return nullptr;
}

std::vector<const SpinEventData*> ReelSpinEvents::FindAll(SpinEventType type) const {
  std::vector<const SpinEventData*> all;
  for (const SpinEvent& event : *this) {
    if (GetData(event).eventType == type) all.push_back(&GetData(event));
  }
  return all;
}

std::vector<const SymbolOverlaySpinEventData*> ReelSpinEvents::GetAllSymbolOverlay() const {
  std::vector<const SymbolOverlaySpinEventData*> all;
  for (const SpinEvent& event : *this) {
    if (const SymbolOverlaySpinEventData* overlay = AsSymbolOverlay(event)) all.push_back(overlay);
  }
  return all;
}

const SymbolOverlaySpinEventData* ReelSpinEvents::GetNextHasOrig(SpinEventType type, std::string_view eventId) const {
  // With no match this is null, which no event's address equals, so the loop runs through and the
  // result is null.
  const SpinEventData* match = Find(type, eventId);
  bool isAfterMatch = false;
  for (const SpinEvent& event : *this) {
    const SymbolOverlaySpinEventData* overlay = AsSymbolOverlay(event);
    // Tested before the flag is updated, so the match itself is never returned, even when it has
    // an `orig`.
    if (isAfterMatch && overlay && overlay->ContainsOrig()) return overlay;
    isAfterMatch |= &GetData(event) == match;
  }
  return nullptr;
}

void ReelSpinEvents::ThrowMissing(SpinEventType type) {
  throw std::invalid_argument(fmt::format("Cannot get ReelSpinEvent of type '{}'.", EnumName(type)));
}

}  // namespace velkor::games
