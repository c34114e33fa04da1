/*
 * Requests a slot's state, tests it, publishes it and then sets up the bets, in that order. A
 * state that fails the test is never set, so the previous one remains.
 */
#include "games/slots/model/server/slots_state_source.h"

#include "games/slots/model/bets/valid_betting_tiers_factory.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/replies/latest_spin_converter.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "games/slots/model/slot_consumables.h"

namespace velkor::slots {

Task<bool> SlotsStateSource::CoLoadState() {
  // Comes before the request, so that it can't take away boosts that the new reply announces.
  consumables_.ClearPendingBoosts();
  network::ApiReply<BasicSlotsState> reply = co_await network_.RequestState();
  if (!reply || !IsUsable(*reply)) co_return false;
  state_.Set(std::move(*reply));
  bets_.Init();
  bets_.StateUpdate();
  co_return true;
}

bool SlotsStateSource::IsUsable(const BasicSlotsState& state) const {
  try {
    state.CheckResultCode();
    config_.Get().Validate();
    // These mistakes are only logged; what `Validate` throws rejects the state.
    for (const JsonError& mistake : config_.Get().FindMistakes()) log_.Warn("The slot's document: {}", mistake.what());
    // The results of these three calls are dropped. They are trials: what they throw here refuses
    // the state now, before anything is built on it.
    converter_.ConvertToLatestSpin(state);
    tiers_.GetValidBettingTiers(state);
    tiers_.GetCostToPlay(state);
    return true;
  } catch (const std::exception& error) {
    log_.Error(error, "Cannot use the slot's state.");
    return false;
  }
}

}  // namespace velkor::slots
