/*
 * Copies the slot's state from its models into the parameters of one event. `AddTo` leaves free
 * spins and bet to two helpers and fills in recovery, tumbles, counts and counters itself. The
 * values are those at the time of the call, so the models must be up to date before it. `required`
 * tells which parameters the event reads, and some are skipped when it doesn't read them.
 */
#include "games/slots/model/params/slot_state_params.h"

#include "games/core/i_bet_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/params/spin_event_symbols_count_event.h"
#include "games/slots/model/params/symbol_group_count.h"
#include "games/slots/model/replies/slots_replies.h"
#include "games/slots/model/slots_intro_model.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_sequence_meta.h"

namespace velkor::slots {

using sequencer::EventParams;
using sequencer::EventSequenceMeta;

// The two property objects are made once and shared by the parameters filled here, which saves an
// allocation per event.
SlotStateParams::SlotStateParams(const Source<BasicSlotsConfig>& config, const Source<BasicSlotsState>& state,
                                 const LatestSpinSource& latestSpin, const FreeSpinsModel& freeSpins,
                                 const games::IBetModel& bets, const TumbleStateModel& tumbles,
                                 const SymbolGroupCountCache& groupCounts, const LatestSlotsSpinResultCache& results,
                                 SlotsIntroModel& intro, const sequencer::ViewLookup& views)
    : config_(config),
      state_(state),
      latestSpin_(latestSpin),
      freeSpins_(freeSpins),
      bets_(bets),
      tumbles_(tumbles),
      groupCounts_(groupCounts),
      results_(results),
      intro_(intro),
      isViewExist_(std::make_shared<sequencer::IsViewExistEvent>(views)),
      spinEventSymbolsCount_(std::make_shared<SpinEventSymbolsCountEvent>(latestSpin)) {}

void SlotStateParams::AddTo(EventParams& params, const EventSequenceMeta& required) const {
  AddFreeSpins(params);
  AddBet(params, required);

  params.isRecovery = freeSpins_.isFreeSpinRecovery || tumbles_.IsTumbleRecovery();
  // Written even when no state is set, so that values already in `params` don't survive.
  params.recoveryBonusGame = state_.IsSet() ? state_.Get().bonusGame : "";
  params.recoveryBonusId = state_.IsSet() ? state_.Get().bonusId : "";
  // `intro_` isn't const, so asking may change it; events that don't read the parameter don't ask.
  if (required.Reads("ShowIntro")) params.showIntro = intro_.ShouldShowIntro();
  params.isViewExist = isViewExist_;

  params.isTumbling = tumbles_.IsTumbling();
  params.cumulativeTumble = tumbles_.CumulativeTumble();
  params.cumulativeTumbleMultiplier = tumbles_.CumulativeMultiplier();
  params.amountWonInTumblesSoFar = tumbles_.AmountWonInTumblesSoFar();

  params.accumulatorCount = latestSpin_.Get().freeSpinAccumulatorSymbols;
  params.groupCount = groupCounts_.GetReelSymbolGroupCount();
  params.rowGroupCount = groupCounts_.GetRowSymbolGroupCount();
  params.spinEventSymbolsCount = latestSpin_.Events().IsEmpty() ? nullptr : spinEventSymbolsCount_;
  params.velkorCounterDictionary = results_.VelkorCounterStatesDictionaryParam();
}

void SlotStateParams::AddFreeSpins(EventParams& params) const {
  // Plain free spins have an empty id, which is still reported while the mode is on. There is no
  // value only when the mode is off and the id is empty, so a named set keeps its id after
  // `StopFreeSpinMode`.
  const auto getId = [](const FreeSpinState& state) {
    return state.isFreeSpinMode || !state.freeSpinId.empty() ? std::optional(state.freeSpinId) : std::nullopt;
  };
  const FreeSpinState& current = freeSpins_.CurrentState();
  // After `UpdateState` the previous state is the one that the finished spin was played in. For
  // the last free spin it has 1 remaining and the current one 0, so `wasFreeSpin` is true and
  // `isFreeSpin` false.
  params.wasFreeSpin = freeSpins_.PreviousState().NextSpinIsFree();
  params.isFreeSpin = current.NextSpinIsFree();
  params.lastFreeSpinId = getId(freeSpins_.PreviousState());
  params.freeSpinId = getId(current);
  params.nextFreeSpinId = getId(freeSpins_.NextState());
  params.freeSpinsRemainingCount = current.freeSpinsRemaining;
  params.nextFreeSpinsRemainingCount = freeSpins_.NextState().freeSpinsRemaining;
  params.totalFreeSpinsCount = freeSpins_.totalFreeSpinsCount;
  params.amountWonInBatchSoFar = current.freeSpinsTotalWin;
  params.amountWonInBatchSoFarWithSubGames = current.freeSpinsTotalWinWithSubGames;
}

void SlotStateParams::AddBet(EventParams& params, const EventSequenceMeta& required) const {
  params.currentBetTier = bets_.CurrentBetIndex();
  params.spinCost = bets_.GetSpinCost();
  if (required.Reads("AvailableBetTiers")) {
    sequencer::DictionaryParam::Map available;
    // Counts down over the tiers, so their order matters: starting at 2 with four tiers, the first
    // two give "True" and the other two "False".
    int reachable = bets_.GetBetTierIndexForCurrentLevel();
    for (const games::ValidBettingTier& tier : bets_.GetValidBetTiers()) {
      available[std::to_string(tier.bettingTier)] = reachable-- > 0 ? "True" : "False";
    }
    params.availableBetTiers = std::make_shared<sequencer::DictionaryParam>(std::move(available));
  }
  if (config_.IsSet() && config_.Get().betTierAward && required.Reads("BetTierAward")) {
    params.betTierAward = *config_.Get().betTierAward;
  }
}

}  // namespace velkor::slots
