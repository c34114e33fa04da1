/*
 * Answers questions about features in the latest spin: multipliers by cell and nudge steps by
 * reel. The lookups read the spin's events afresh on each call, so an answer can change with the
 * next spin. Where nothing matches, the result is neutral: 1 for a multiplier, 0 for steps.
 */
#include "games/slots/model/feature_models.h"

#include "base/containers/collections.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

const games::WinLineMultiplierSpinEventData* WinLineMultiplierModel::GetSpinEvent() const {
  return latestSpin_.Events().Find<games::WinLineMultiplierSpinEventData>();
}

Decimal WinLineMultiplierModel::GetMultiplier(const games::WinLineMultiplier& value) {
  return games::GetAwardedMultiplier(value.selectedChoices);
}

Decimal WinLineMultiplierModel::GetSymbolMultiplier(SymbolCoordinate cell) const {
  const auto* event = GetSpinEvent();
  if (!event) return 1;
  for (const auto& value : event->values) {
    // The first value at the cell counts; later ones there are neither added nor multiplied in.
    if (value.location == cell) return GetMultiplier(value);
  }
  return 1;
}

const games::ScatterWinMultiplierSpinEventData* ScatterWinMultiplierModel::GetSpinEvent() const {
  return latestSpin_.Events().Find<games::ScatterWinMultiplierSpinEventData>();
}

Decimal ScatterWinMultiplierModel::GetMultiplier(const games::ScatterWinMultiplierSpinEventData& event) {
  return games::GetAwardedMultiplier(event.selectedChoices);
}

Decimal ScatterWinMultiplierModel::GetSymbolMultiplier(SymbolCoordinate cell) const {
  const auto* event = GetSpinEvent();
  // All trigger cells share the event's one multiplier.
  return event && Contains(event->triggerLocations, cell) ? GetMultiplier(*event) : 1;
}

int NudgingReelsModel::GetNudgeStepsOnReel(int reelIndex, std::string_view eventId) const {
  const auto* event = latestSpin_.Events().Find<games::NudgingReelsSpinEventData>(eventId);
  if (!event) return 0;
  for (const auto [reel, steps] : event->nudgingReels) {
    if (reel == reelIndex) return steps;
  }
  return 0;
}

int NudgingReelsModel::GetAllNudgeStepsOnReel(int reelIndex) const {
  int total = 0;
  for (const auto* event : latestSpin_.Events().GetAll<games::NudgingReelsSpinEventData>()) {
    // Steps of 1 and 3 for reel 2 in two events give 4, whereas `GetNudgeStepsOnReel` takes the
    // steps from a single event.
    for (const auto [reel, steps] : event->nudgingReels) total += reel == reelIndex ? steps : 0;
  }
  return total;
}

}  // namespace velkor::slots
