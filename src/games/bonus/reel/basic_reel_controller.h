#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

namespace velkor::bonus {

class BasicReelView;

/// Plays a single reel: one spin, during which the advance travels.
class BasicReelController final : public games::IGameEngineController, public IBonusGameController {
 public:
  using Dependencies = Uses<BonusGameProgress, ChoiceKeyMap, sequencer::ICommonEventParamsFactory>;

  INJECT(BasicReelController(Dependencies services, BonusGameFlow& flow, const BonusGameModel& game,
                             BasicReelView& view, sequencer::IEventExecutor& events, CoroutineRunner& runner));

  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override { co_await flow_.CoOutro(); }
  void Destroy() override;
  /// In a combined game, the spin begins when it is this reel's turn.
  void AutoPlayAllRounds() override;

 private:
  /// Only the first call counts.
  void Spin();
  Task<> CoPreSpin();
  Task<> CoPlay();
  Task<> CoTurnReel(int targetIndex);
  void Highlight(int index);

  Dependencies services_;
  BonusGameFlow& flow_;
  const BonusGameModel& game_;
  BasicReelView& view_;
  sequencer::IEventExecutor& events_;
  CoroutineRunner& runner_;
  BonusGameStateRound round_;
  bool isAutoPlayDue_ = false, isSpinStarted_ = false, isConfirmed_ = false;
  Subscription pressed_;
  TaskScope tasks_;
};

}  // namespace velkor::bonus
