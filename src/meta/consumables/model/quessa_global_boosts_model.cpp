/*
 * Keeps timers in step with the list of active global boosts and finds the boost that belongs to a
 * timer.
 */
#include "meta/consumables/model/quessa_global_boosts_model.h"

#include "base/containers/collections.h"
#include "meta/consumables/model/quessa_tagger.h"
#include "meta/consumables/quessa_consumables_api_controller.h"
#include "meta/timers/active_timers_model.h"

namespace velkor::meta {

namespace {

std::string TimerIdOf(const std::string& boostId) { return "~QuessaGlobalBoost-" + boostId; }

}  // namespace

void QuessaGlobalBoostsModel::UpdateActiveGlobalBoosts(const std::vector<ActiveGlobalBoost>& boosts) {
  // Compares the previous ids with the new list, so it has to run before activeIds_ is cleared.
  for (const std::string& id : activeIds_) {
    const bool hasEnded = !FindBy(boosts, id, &ActiveGlobalBoost::boostDefinitionId);
    // A boost without an end date got no timer here, hence the check before cancelling.
    if (hasEnded && timers_.IsTimerActive(TimerIdOf(id))) timers_.CancelTimer(TimerIdOf(id));
  }
  activeIds_.clear();
  for (const auto& [id, endDate] : boosts) {
    activeIds_.push_back(id);
    if (endDate) timers_.RunUntil(TimerIdOf(id), tagger_.GetBoostTags(id), *endDate);
  }
}

std::optional<std::string> QuessaGlobalBoostsModel::TryGetGlobalBoostIdFromTimerId(std::string_view timerId) const {
  // Builds the timer id of each active boost and compares it, so an ended boost isn't found.
  const std::string* id = FindBy(activeIds_, timerId, &TimerIdOf);
  return id ? std::optional(*id) : std::nullopt;
}

}  // namespace velkor::meta
