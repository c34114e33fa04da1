#pragma once

#include "base/async/subscription.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

namespace velkor::bonus {

enum class BasicPickerEvent;

/// Plays a picker: a tap is sent to the server, and its award is shown when the reply has come.
class BasicPickerController final : public games::IGameEngineController, public IBonusGameController {
 public:
  using Dependencies = Uses<ChoiceKeyMap, games::BasicSlotsBetTierState, IBonusGameHost,
                            sequencer::ICommonEventParamsFactory, Named<Logger, "OMBRANT">, sequencer::ViewLookup>;

  INJECT(BasicPickerController(Dependencies services, BonusGameFlow& flow, const BonusGameModel& game,
                               BonusGameProgress& progress, const BonusGameChoices& choices, BasicPickerModel& model,
                               BasicPickerView& view, sequencer::IEventExecutor& events, CoroutineRunner& runner));

  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override { co_await flow_.CoOutro(); }
  void Destroy() override;

  /// Does nothing during the intro, another pick or another game's turn, and for an option that is revealed. In a stage
  /// that plays itself, it starts that.
  void SelectPickerOption(int index);
  /// Only for a stage that the server has marked so. Reveals the options in their order.
  void AutoPlayAllRounds() override;
  /// Shows what the player has missed on the options that are still hidden.
  Task<> CoRevealAllRemaining();

 private:
  void HandleRecovery();
  /// Plays "StageIntro"; then the player may pick, unless that has started auto play.
  Task<> CoStartStage();
  Task<> CoSelect(int index);
  Task<> CoAutoPlay();
  Task<> CoPresent(int index, BonusGameChoice choice);
  Task<> CoNextStageOrEnd();

  TaskHandle Raise(BasicPickerEvent event, int index, const BonusGameChoice& choice);
  void SetTakesPicks(bool takesPicks);

  Dependencies services_;
  BonusGameFlow& flow_;
  const BonusGameModel& game_;
  BonusGameProgress& progress_;
  const BonusGameChoices& choices_;
  BasicPickerModel& model_;
  BasicPickerView& view_;
  sequencer::IEventExecutor& events_;
  bool takesPicks_ = true;  // a casual game picks without playing this controller's intro
  bool isAutoPlaying_ = false;
  Subscription picked_;
  TaskScope tasks_;
};

}  // namespace velkor::bonus
