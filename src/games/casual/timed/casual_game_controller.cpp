/*
 * Runs the timed game in front of the picker's prize award. CoInit plays the init sequence and
 * checks that it has built a grid, and CoIntro starts the countdown as a background task once both
 * intros are over. Each frame of the countdown updates the game, announces a changed second and
 * then takes the frame's time off the model's clock. The final results end the task, and Destroy
 * can stop it earlier.
 */
#include "games/casual/timed/casual_game_controller.h"

#include "base/exceptions.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "games/bonus/picker/basic_picker_controller.h"
#include "games/bonus/picker/basic_picker_view.h"
#include "games/casual/timed/casual_game_view.h"
#include "games/core/context/game_initializer.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::casual {

Task<> CasualGameController::CoInit() {
  const std::string sequence = services_.Get<games::GameInitializer>().GetInitSetting().initSequence;
  if (!sequence.empty()) {
    co_await services_.Get<sequencer::IEventExecutor>().DoEvent(sequence, model_.GetCommonEventParams(),
                                                                sequencer::EventSequenceSource::Init);
  }
  // Only stage 0 plays the casual game, so a later stage may do without a grid.
  const bool isPlayed = services_.Get<bonus::BonusGameProgress>().CurrentStage() == 0;
  if (isPlayed && !services_.Get<IGameSpecificCasualGameView>().HasGrid()) {
    throw ConfigException("The init sequence of the casual game has built no grid.");
  }
}

Task<> CasualGameController::CoIntro() {
  co_await game_.CoIntro();
  co_await picker_.CoIntro();
  if (services_.Get<bonus::BonusGameProgress>().CurrentStage() != 0) co_return;
  services_.Get<bonus::BasicPickerView>().SetPickerOptionsInteractive(false);  // the score picks the prize
  // Started rather than awaited, so CoIntro returns while the game is still being played.
  tasks_.Start(services_.Get<bonus::BonusGameFlow>().CoGuard(CoPlayCasualGame()));
}

Task<> CasualGameController::CoOutro() { co_await picker_.CoOutro(); }

void CasualGameController::Destroy() {
  tasks_.StopAll();
  picker_.Destroy();
}

Task<> CasualGameController::CoPlayCasualGame() {
  game_.PlayCasualGame();
  services_.Get<CasualGameView>().CleanUpInstructionsPlaque();
  const auto& dialogs = services_.Get<ui::IDialogQueueManager>();
  while (model_.secondsRemaining > 0 && !game_.IsGameOver()) {
    game_.UpdateCasualGame();
    co_await AnnounceTime();
    co_await NextFrame();
    // A frozen clock or an open dialog holds back only the time: UpdateCasualGame still runs on
    // those frames.
    if (!model_.timeFrozen && !dialogs.IsDialogVisible())
      model_.secondsRemaining = std::max(0.f, model_.secondsRemaining - runner_.DeltaTime());
  }
  // The loop ends before it can announce zero, so that is done here. A game that ended with time
  // left skips it.
  if (model_.secondsRemaining <= 0) co_await AnnounceTime();
  game_.UpdateCasualGame();
  game_.StopCasualGame();
  co_await game_.CoShowFinalResults();
}

TaskHandle CasualGameController::AnnounceTime() {
  const int seconds = model_.WholeSecondsRemaining();
  // The new value is stored and compared in one step. From 10.0 to 9.98 seconds the rounded value
  // stays 10 and nothing is raised; at 9.0 it becomes 9 and is announced. The initial -1 lets the
  // first call through.
  if (std::exchange(announcedSeconds_, seconds) == seconds) return {};
  return model_.Raise(CasualGameEvent::UpdateTimeRemaining);
}

}  // namespace velkor::casual
