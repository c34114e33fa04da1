#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/wins/i_post_win_features.h"

namespace velkor::slots {

class FillPaylineController;
class IFreeSpinsController;
class SlotsChoreographer;
class StickySymbolsController;

/// What the spin controller calls at each moment at which features run. `Intro` shows what the slot has kept: when it
/// is entered, and again for each newly chosen bet if every bet keeps its own.
/// A spin then goes through:
///
///   PreSpinStart         the last wins are cleared; the request is not sent yet
///   PostSpinStart        the request has been sent and the reels turn
///   ReceivedSpinResult   the reply is there; nobody waits for this moment, so it may overlap the next ones
///   PreSpinStop          the minimum spin time has passed; the reels still turn
///   PostSpinStop         all reels have stopped
///   PreWinCelebration    after the jackpot celebration; before early free-spin and fill-payline celebrations
///   PostWinCelebration   after the win celebration, the claim of the chips and the celebration of quests
///
/// A tumble has only the last two. The tasks end even when a feature fails.
class SlotsGameFeaturesController final : public IPostWinFeatures {
 public:
  INJECT(SlotsGameFeaturesController(CoroutineRunner& runner, SlotsChoreographer& choreographer,
                                     const BasicSlotsModel& model, const LatestSpinSource& latestSpin,
                                     Lazy<IFreeSpinsController> freeSpins, Lazy<IProgressiveSlotsController> jackpots,
                                     FillPaylineController& fillPaylines, StickySymbolsController& stickySymbols));

  TaskHandle Intro();
  TaskHandle PreSpinStart();
  TaskHandle PostSpinStart();
  TaskHandle ReceivedSpinResult();
  TaskHandle PreSpinStop();
  TaskHandle PostSpinStop();
  TaskHandle PreWinCelebration();
  TaskHandle PostWinCelebration();
  bool PostWinCelebrationIsInstant() override;

 private:
  Task<> CoPreWinCelebration();

  SlotsChoreographer& choreographer_;
  const BasicSlotsModel& model_;
  const LatestSpinSource& latestSpin_;
  Lazy<IFreeSpinsController> freeSpins_;
  Lazy<IProgressiveSlotsController> jackpots_;
  FillPaylineController& fillPaylines_;
  StickySymbolsController& stickySymbols_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
