/*
 * Copies the cascade's state out of the latest reply, at most once in a row for the same reply.
 */
#include "games/slots/model/tumbles/tumble_state_model.h"

#include "games/slots/model/latest_slots_spin.h"

namespace velkor::slots {

void TumbleStateModel::UpdateState() {
  const std::shared_ptr<const LatestSlotsSpin> reply = latestSpin_.Share();
  // A repeated call must not reset `isRecovery_`. The weak pointer recognises the reply without
  // keeping it alive.
  if (reply_.lock() == reply) return;
  reply_ = reply;
  const TumbleState& state = reply->tumbleState;
  isTumbling_ = state.isTumbling;
  isRecovery_ = false;
  cumulativeTumble_ = state.cumulativeTumble;
  cumulativeMultiplier_ = state.cumulativeMultiplier;
  amountWon_ = state.amountWonInTumblesSoFar;
}

bool TumbleStateModel::IsNextTumbling() const { return latestSpin_.Get().tumbleState.isTumbling; }

}  // namespace velkor::slots
