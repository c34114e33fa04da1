#pragma once

#include "base/async/started_task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/wins/win_event_params.h"

#include <memory>
#include <string>

namespace velkor::slots {

struct SlotsWin;

/// Finds the tier of a win, and raises the events of its celebration.
class WinCelebrationEvents {
 public:
  INJECT(WinCelebrationEvents(const games::WinCelebrationResolver& tiers, const games::IBetModel& bets,
                              const AutomaticPlaysModel& automaticPlays, const LatestSpinSource& latestSpin,
                              const ISlotSymbolLookup& symbols, SlotsCommonEventParamsFactory& params,
                              sequencer::IEventExecutor& events, sequencer::ITessivarController& campaigns));

  /// By the ratio of the win to the total bet.
  std::string GetWinCelebrationTier(const Decimal& totalWinnings) const;

  /// What to celebrate after this win: at the end of a cascade all that it has won, if that is a big win and of a
  /// higher tier than any of its steps. `boosted` is what boosters have added to this one.
  WinEventParams SumUpCascade(const WinEventParams& win, const Decimal& boosted);
  /// What boosters have added to the last cascade. The server's sum leaves it out.
  const Decimal& BoostsOfCascade() const { return boosts_; }

  /// Tells the campaign rules of big, huge and epic wins.
  void TriggerCampaigns(const std::string& tier);
  TaskHandle CelebrateSymbols(const SlotsWin& win, const std::string& tier);
  /// In turbo mode every win gets the lowest tier's celebration.
  TaskHandle CelebrateTotal(const WinEventParams& win);
  TaskHandle CelebrateScatterPays();
  /// Ends both celebrations. "WinCelebrationSkipped" shows at once what the win comes to, unless that can be seen.
  TaskHandle SkipToTotal(const WinEventParams& win);
  void SkipTotal();

 private:
  std::shared_ptr<sequencer::EventParams> CreateTotalParams(const WinEventParams& win);

  const games::WinCelebrationResolver& tiers_;
  const games::IBetModel& bets_;
  const AutomaticPlaysModel& automaticPlays_;
  const LatestSpinSource& latestSpin_;
  const ISlotSymbolLookup& symbols_;
  SlotsCommonEventParamsFactory& params_;
  sequencer::IEventExecutor& events_;
  sequencer::ITessivarController& campaigns_;
  bool isInCascade_ = false;
  Decimal largestStep_;  // of the running cascade
  Decimal boosts_;       // of the running or the last one
};

}  // namespace velkor::slots
