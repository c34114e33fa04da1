/*
 * Plays line wins behind the common celebrator interface. Lines, events, symbols and reels are
 * held by reference and must outlive this object. Its own state is small: the panel, a flag for
 * suppressing the presentation, and two scopes for running coroutines.
 */
#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/wins/i_winning_combination_celebrator.h"

namespace velkor::slots {

class PaylinesView;

/// Shows line wins. While one line is highlighted symbol by symbol, a blocking panel dims the other symbols.
class PaylinesWinningCombinationCelebrator final : public IWinningCombinationCelebrator {
 public:
  INJECT(PaylinesWinningCombinationCelebrator(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                                              PaylinesView& paylines, PaylinesEventsController& events,
                                              SymbolWinController& symbolWins, ReelsView& reels,
                                              const TumbleStateModel& tumbles, WinViews& views));

  Task<> CoInit() override;
  Task<> CoCelebrateInitialWinningCombinations(WinningCombinations combinations) override;
  void CelebrateWinningCombination(const WinningCombination& combination, WinningCombinationCycle cycle) override;
  void EndWinningCombination(const WinningCombination& combination) override;
  void ClearAll(bool clearInstant) override;
  void Hide() override { isHidden_ = true; }
  void UnHide() override { isHidden_ = false; }

 private:
  // Fetched from the source at each call, so no reference to the section is stored.
  const PaylinesConfig& Config() const;
  bool HighlightsOneByOne() const;
  Task<> CoCreateBlockingPanel();
  Task<> CoShowHighlights(WinningCombination combination, WinningCombinationCycle cycle);
  void ShowAmount(const WinningCombination& combination);

  const Source<BasicSlotsConfig>& config_;
  PaylinesView& paylines_;
  PaylinesEventsController& events_;
  SymbolWinController& symbolWins_;
  ReelsView& reels_;
  const TumbleStateModel& tumbles_;
  WinViews& views_;
  Ref<GameObject> blockingPanel_;  // null until it has loaded
  // Read when a highlight starts and after each of its delays, so a change also reaches one that
  // is already running.
  bool isHidden_ = false;
  // Kept apart so that highlights can be stopped while the panel loads. As the last members they
  // are destroyed first, before the state that their coroutines use.
  TaskScope tasks_, highlights_;
};

}  // namespace velkor::slots
