/*
 * Runs the celebration of one result as a single coroutine: rate the win, show the combinations,
 * play symbol, total and scatter celebrations, clear up, and hand over to the post-win state. Skip
 * works alongside it by ending the running events, which lets the coroutine's waits complete. The
 * two share `celebrated_`, the win being shown, and `total_`, the handle of what a skip has
 * started.
 */
#include "games/slots/wins/win_celebrator.h"

#include "games/core/win_celebration_resolver.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/machine_interfaces.h"
#include "games/slots/model/slot_consumables.h"
#include "games/slots/wins/i_post_win_features.h"
#include "games/slots/wins/win_celebration_events.h"
#include "games/slots/wins/winning_combinations_controller.h"

namespace velkor::slots {

WinCelebrator::WinCelebrator(CoroutineRunner& runner, BasicSlotsModel& model,
                             WinningCombinationsController& combinations, WinCelebrationEvents& events,
                             const games::WinCelebrationResolver& tiers, const FreeSpinsModel& freeSpins,
                             const AutomaticPlaysModel& automaticPlays, SharedSlotSignals& signals,
                             ISlotConsumables& consumables, Lazy<ISpinButtonController> spinButton,
                             Lazy<IPostWinFeatures> features)
    : model_(model),
      combinations_(combinations),
      events_(events),
      tiers_(tiers),
      freeSpins_(freeSpins),
      automaticPlays_(automaticPlays),
      signals_(signals),
      consumables_(consumables),
      spinButton_(spinButton),
      features_(features),
      tasks_(runner) {}

TaskHandle WinCelebrator::CelebrateWin(const SlotsWin& win) { return tasks_.Start(CoCelebrateWin(win)); }

Task<> WinCelebrator::CoCelebrateWin(SlotsWin win) {
  // Boosters are asked only about an actual win. A win of 100 with 20 boosted chips is rated and
  // shown as 120.
  const Decimal boosted = win.totalWinnings > 0 ? consumables_.GetBoostedChips() : 0;
  const Decimal total = win.totalWinnings + boosted;
  const WinEventParams summary{events_.GetWinCelebrationTier(total), win.scatterTotalWinnings, total};
  // From here on `summary` is this result alone and `celebrated_` may be the whole cascade.
  // Symbols and listeners get the former, campaigns and the total celebration the latter.
  celebrated_ = events_.SumUpCascade(summary, boosted);
  // Drops the handle of an earlier skip, or the first Skip of this win would be taken for the
  // second.
  total_ = {};
  if (celebrated_.totalWinnings > 0) SetSpinState(SpinState::WinCelebration);
  co_await combinations_.ShowAllWinningCombinations(win);

  events_.TriggerCampaigns(celebrated_.winCelebrationTier);
  co_await events_.CelebrateSymbols(win, summary.winCelebrationTier);

  // All three are started before the first wait, so they run side by side.
  const TaskHandle boosts = consumables_.OnSpinBoostActivated();
  const TaskHandle listeners = signals_.winCelebrationSignal.Dispatch(summary);
  const TaskHandle celebration = events_.CelebrateTotal(celebrated_);
  co_await boosts;
  spinButton_->WinCelebration();
  co_await listeners;
  co_await events_.CelebrateScatterPays();
  co_await celebration;
  // After a skip the celebration has ended early, but the total may still be on show; the
  // combinations stay until it is done.
  co_await total_;
  combinations_.Clear();

  // The extra cycles are for spins that start without the player, and only if the configured
  // minimum is above zero.
  const bool spinsOn = freeSpins_.CurrentState().NextSpinIsFree() || automaticPlays_.PlaysAutomatically();
  if (const int cycles = tiers_.GetMinimumFreeSpinWinCycles(); spinsOn && cycles > 0)
    co_await combinations_.CycleWinningCombinationsForLastSpin(cycles);

  consumables_.OnSpinCountersUpdated();
  // An instant post-win celebration gets no state of its own.
  if (!features_->PostWinCelebrationIsInstant()) SetSpinState(SpinState::PostWinCelebration);
}

// The first call fast-forwards the celebrations and keeps the handle of the total, which the
// coroutine waits for; it returns true only if that is still running. A call made while `total_`
// is set ends the total as well.
bool WinCelebrator::Skip() {
  if (total_) {
    events_.SkipTotal();
    return false;
  }
  total_ = events_.SkipToTotal(celebrated_);
  return total_.IsRunning();
}

/// A slot that the player is leaving stays in `Exit`, or it would go on to its next free or automatic spin.
void WinCelebrator::SetSpinState(SpinState state) {
  if (model_.CurrentSpinState() != SpinState::Exit) model_.SetCurrentSpinState(state);
}

}  // namespace velkor::slots
