#include "games/core/spins/reel_spin_events.h"

#include <fmt/core.h>

#include <algorithm>
#include <concepts>
#include <span>
#include <stdexcept>

namespace velkor::games {

int SymbolOverlaySpinEventData::OrigEventsCount() const {
  return static_cast<int>(
      std::ranges::count_if(symbolOverlays, [](const SymbolOverlay& overlay) { return overlay.orig.has_value(); }));
}

const SpinEventData& GetData(const SpinEvent& event) {
  return std::visit([](const SpinEventData& data) -> const SpinEventData& { return data; }, event);
}

const SymbolOverlaySpinEventData* AsSymbolOverlay(const SpinEvent& event) {
  return std::visit(
      []<class T>(const T& data) -> const SymbolOverlaySpinEventData* {
        if constexpr (std::derived_from<T, SymbolOverlaySpinEventData>) return &data;
        return nullptr;
      },
      event);
}

const SpinEvent* ReelSpinEvents::Find(SpinEventType type, std::string_view eventId) const {
  for (const SpinEvent& event : events_) {
    const SpinEventData& data = GetData(event);
    if (data.eventType == type && (eventId.empty() || data.eventId == eventId)) return &event;
  }
  return nullptr;
}

std::vector<const SymbolOverlaySpinEventData*> ReelSpinEvents::GetAllSymbolOverlay() const {
  std::vector<const SymbolOverlaySpinEventData*> all;
  for (const SpinEvent& event : events_) {
    if (const SymbolOverlaySpinEventData* overlay = AsSymbolOverlay(event)) all.push_back(overlay);
  }
  return all;
}

const SymbolOverlaySpinEventData* ReelSpinEvents::GetNextHasOrig(SpinEventType type, std::string_view eventId) const {
  const SpinEvent* match = Find(type, eventId);
  if (!match) return nullptr;
  for (const SpinEvent& event : std::span(match + 1, events_.data() + events_.size())) {
    const SymbolOverlaySpinEventData* overlay = AsSymbolOverlay(event);
    if (overlay && overlay->ContainsOrig()) return overlay;
  }
  return nullptr;
}

void ReelSpinEvents::ThrowMissing(SpinEventType type) {
  throw std::invalid_argument(fmt::format("Cannot get ReelSpinEvent of type '{}'.", EnumName(type)));
}

}  // namespace velkor::games
