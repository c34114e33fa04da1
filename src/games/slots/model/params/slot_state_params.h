#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <memory>

namespace velkor::slots {

class SlotsIntroModel;

/// The parameters that every event of a slot has: free spins, bet, tumbles, counts and counters.
class SlotStateParams {
 public:
  INJECT(SlotStateParams(const Source<BasicSlotsConfig>& config, const Source<BasicSlotsState>& state,
                         const LatestSpinSource& latestSpin, const FreeSpinsModel& freeSpins,
                         const games::IBetModel& bets, const TumbleStateModel& tumbles,
                         const SymbolGroupCountCache& groupCounts, const LatestSlotsSpinResultCache& results,
                         SlotsIntroModel& intro, const sequencer::ViewLookup& views));

  /// Those that cost an allocation are set only when the event reads them.
  void AddTo(sequencer::EventParams& params, const sequencer::EventSequenceMeta& required) const;

 private:
  void AddFreeSpins(sequencer::EventParams& params) const;
  void AddBet(sequencer::EventParams& params, const sequencer::EventSequenceMeta& required) const;

  const Source<BasicSlotsConfig>& config_;
  const Source<BasicSlotsState>& state_;
  const LatestSpinSource& latestSpin_;
  const FreeSpinsModel& freeSpins_;
  const games::IBetModel& bets_;
  const TumbleStateModel& tumbles_;
  const SymbolGroupCountCache& groupCounts_;
  const LatestSlotsSpinResultCache& results_;
  SlotsIntroModel& intro_;
  std::shared_ptr<const sequencer::IEventParamProperty> isViewExist_, spinEventSymbolsCount_;
};

}  // namespace velkor::slots
