/*
 * Plays a spin's combinations through two celebrators, the regular one and then the scatter one.
 * Cycling is a single task that repeats passes over both groups, and two flags steer it:
 * `isHidden_` holds it before the next pass and `isCycling_` ends it. The loop reads them only
 * between passes, so a pass under way goes on unless the task itself is stopped.
 */
#include "games/slots/wins/winning_combinations_celebration_controller.h"

#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/symbol_group_celebrators.h"
#include "games/slots/wins/symbol_win_controller.h"
#include "games/slots/wins/win_display.h"

namespace velkor::slots {

/// The combinations of one type, and who shows them.
struct WinningCombinationsCelebrationController::Cycle {
  WinningCombinations combinations;
  IWinningCombinationCelebrator& celebrator;
  const IWinDisplay& display;
  // Lives as long as one cycling: the counts run on from pass to pass and start at zero when a new
  // cycling begins.
  WinningCombinationCycle counters = {};
};

WinningCombinationsCelebrationController::WinningCombinationsCelebrationController(
    CoroutineRunner& runner, IWinningCombinationCelebrator& celebrator, const IWinDisplay& display,
    ScatterWinningCombinationCelebrator& scatterCelebrator, const ScatterWinDisplay& scatterDisplay,
    SymbolWinController& symbolWins, PaylinesEventsController& events)
    : celebrator_(celebrator),
      display_(display),
      scatterCelebrator_(scatterCelebrator),
      scatterDisplay_(scatterDisplay),
      symbolWins_(symbolWins),
      events_(events),
      tasks_(runner) {}

Task<> WinningCombinationsCelebrationController::CoInit() {
  co_await tasks_.Start(celebrator_.CoInit());
  co_await tasks_.Start(scatterCelebrator_.CoInit());
}

Task<> WinningCombinationsCelebrationController::CoShowAllWinningCombinations(WinningCombinations combinations) {
  // The scatters wait until the regular celebration has finished.
  co_await tasks_.Start(
      celebrator_.CoCelebrateInitialWinningCombinations(CombinationsOfType(combinations, WinningType::Default)));
  co_await tasks_.Start(
      scatterCelebrator_.CoCelebrateInitialWinningCombinations(CombinationsOfType(combinations, WinningType::Scatter)));
}

TaskHandle WinningCombinationsCelebrationController::CycleAllWinningCombinations(WinningCombinations combinations,
                                                                                 int numCycles,
                                                                                 CombinationShown onShown) {
  // The old task must end first, because both would use the same celebrators and flags.
  cycling_.Stop();
  return cycling_ = tasks_.Start(CoCycle(std::move(combinations), numCycles, std::move(onShown)));
}

Task<> WinningCombinationsCelebrationController::CoCycle(WinningCombinations combinations, int numCycles,
                                                         CombinationShown onShown) {
  Cycle regular{CombinationsOfType(combinations, WinningType::Default), celebrator_, display_};
  Cycle scatters{CombinationsOfType(combinations, WinningType::Scatter), scatterCelebrator_, scatterDisplay_};
  // Scatters without a section of their own are left out of the cycling. Regular combinations
  // without one stay, with zero times.
  if (!scatterDisplay_.HasConfig()) scatters.combinations.clear();
  // Leaves before `isCycling_` is set, so an empty spin ends at once, even while hidden.
  if (regular.combinations.empty() && scatters.combinations.empty()) co_return;

  isCycling_ = true;
  do {
    // Also wakes when the cycling is ended while hidden; otherwise the task would wait for an
    // `UnHide` that may not come.
    co_await Until([this] { return !isHidden_ || !isCycling_; });
    if (!isCycling_) break;
    co_await CoShowPass(regular, onShown);
    co_await CoShowPass(scatters, onShown);
  } while (numCycles == kUntilStopped);
}

Task<> WinningCombinationsCelebrationController::CoShowPass(Cycle& cycle, const CombinationShown& onShown) {
  // The configured times are in milliseconds: a `cycleDisplayTime` of 1500 waits 1.5 seconds.
  // Without the section both are 0.
  const bool hasTimes = cycle.display.HasConfig();
  const float displayMs = hasTimes ? cycle.display.Get().cycleDisplayTime : 0;
  const float delayMs = hasTimes ? cycle.display.Get().cycleNextDelay : 0;
  for (const WinningCombination& combination : cycle.combinations) {
    // The celebrator sees the counters before they advance, so the first combination gets all
    // zeros. With two combinations, the second pass starts at cycle 1, iteration 0, totalIteration
    // 2.
    cycle.celebrator.CelebrateWinningCombination(combination, cycle.counters);
    if (onShown) onShown(combination);
    co_await Seconds(displayMs / 1000);  // at least a frame
    // False, because true would stop the very task that runs this code.
    ClearAll(false);
    celebrator_.EndWinningCombination(combination);
    // Without a delay the next one follows in this frame: a blank frame between them would flicker.
    if (delayMs > 0) co_await Seconds(delayMs / 1000);
    cycle.counters.Advance(static_cast<int>(cycle.combinations.size()));
  }
}

void WinningCombinationsCelebrationController::Hide() {
  celebrator_.Hide();
  scatterCelebrator_.Hide();
  isHidden_ = true;
  // The cycling task is kept, so that `UnHide` can let it go on.
  ClearAll(false);
}

void WinningCombinationsCelebrationController::UnHide() {
  celebrator_.UnHide();
  scatterCelebrator_.UnHide();
  isHidden_ = false;
}

void WinningCombinationsCelebrationController::ClearAll(bool stopCycling) {
  if (stopCycling) {
    // Stopped before the clearing below, so the cycling can't put up another combination
    // afterwards.
    cycling_.Stop();
    events_.FastForwardPaylineEvents();
  }
  ClearShown(false);
}

void WinningCombinationsCelebrationController::CleanUp() {
  // Stops the task directly instead of through `ClearAll(true)`, which would also fast-forward the
  // payline events.
  cycling_.Stop();
  ClearShown(true);
}

void WinningCombinationsCelebrationController::ClearShown(bool clearInstant) {
  celebrator_.ClearAll(clearInstant);
  scatterCelebrator_.ClearAll(clearInstant);
  symbolWins_.ClearSymbolHighlights();
}

}  // namespace velkor::slots
