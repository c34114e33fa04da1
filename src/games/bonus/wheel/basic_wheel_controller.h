#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/core/game_engine.h"
#include "games/core/indexed_event_choreographer.h"
#include "games/forward.h"

#include <vector>

namespace velkor::bonus {

class BasicWheelModel;
class BasicWheelView;

/// Plays a wheel: one spin on each level.
class BasicWheelController final : public games::IGameEngineController, public IBonusGameController {
 public:
  using Dependencies = Uses<BonusGameModel, ChoiceKeyMap, sequencer::ICommonEventParamsFactory>;

  INJECT(BasicWheelController(Dependencies services, BonusGameFlow& flow, BonusGameProgress& progress,
                              const BasicWheelModel& model, BasicWheelView& view, sequencer::IEventExecutor& events,
                              CoroutineRunner& runner));

  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override { co_await flow_.CoOutro(); }
  void Destroy() override;
  /// During the stage's intro, the spin begins when "PreSpin" has ended; in a combined game, when it is this wheel's
  /// turn.
  void AutoPlayAllRounds() override;

 private:
  /// Ignored unless the wheel waits for its spin.
  void SpinButtonPressed();
  void OnPegHit();
  Task<> CoDoNextStageEvents();
  Task<> CoSpinWithoutPlayer();
  Task<> CoSpin();
  Task<> CoChangeLevel();

  Dependencies services_;
  BonusGameFlow& flow_;
  BonusGameProgress& progress_;
  const BasicWheelModel& model_;
  BasicWheelView& view_;
  sequencer::IEventExecutor& events_;
  CoroutineRunner& runner_;
  bool canSpin_ = false, isSpinning_ = false, isAutoPlayDue_ = false;
  double lastPegHitTime_ = 0;
  std::vector<TaskHandle> sliceUpdates_;
  games::IndexedEventChoreographer levelChange_;
  Subscription pressed_, pegHit_;
  TaskScope tasks_;
};

}  // namespace velkor::bonus
