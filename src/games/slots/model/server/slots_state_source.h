/*
 * Declares the step between the network and a slot's model: the one entry point asks for the state
 * through the network delegate, and a private test stands between the reply and the shared source.
 * The other collaborators either serve that test or are brought up to date around the load.
 */
#pragma once

#include "base/log/log.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/game_state.h"
#include "games/forward.h"

namespace velkor::slots {

class LatestSpinConverter;

/// Loads a slot's state, and accepts it only when the slot's document can play it.
class SlotsStateSource final : public games::IGameStateSource {
 public:
  INJECT(SlotsStateSource(Source<BasicSlotsState>& state, const Source<BasicSlotsConfig>& config,
                          BasicSlotsNetworkDelegate& network, const LatestSpinConverter& converter,
                          const ValidBettingTiersFactory& tiers, games::IBetModel& bets, ISlotConsumables& consumables,
                          Named<Logger, "OMBRANT"> log))
      : state_(state),
        config_(config),
        network_(network),
        converter_(converter),
        tiers_(tiers),
        bets_(bets),
        consumables_(consumables),
        log_(log) {}

  // False means that the call failed or the state was refused; the shared state and the bets are
  // then untouched, though pending boosts have been cleared.
  Task<bool> CoLoadState() override;

 private:
  // Logs standard exceptions from the checks and answers false, so that a bad document or reply
  // doesn't throw out of the load.
  bool IsUsable(const BasicSlotsState& state) const;

  // Set only with states that have passed `IsUsable`. Like the members below it is a reference, so
  // its object must outlive a suspended load.
  Source<BasicSlotsState>& state_;
  const Source<BasicSlotsConfig>& config_;
  BasicSlotsNetworkDelegate& network_;
  const LatestSpinConverter& converter_;
  const ValidBettingTiersFactory& tiers_;
  games::IBetModel& bets_;
  ISlotConsumables& consumables_;
  Logger& log_;
};

}  // namespace velkor::slots
