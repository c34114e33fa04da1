/*
 * Leads the wheel through its stages. CoDoNextStageEvents plays the intro and opens the wheel for
 * one spin; a press, the automatic play or a missing button then starts CoSpin, which plays the
 * win and goes on to the next level or to the end of the game. CoChangeLevel closes the circle by
 * calling CoDoNextStageEvents again. `canSpin_` is the gate that all ways of starting a spin
 * share.
 */
#include "games/bonus/wheel/basic_wheel_controller.h"

#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/wheel/basic_wheel_view.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::bonus {

BasicWheelController::BasicWheelController(Dependencies services, BonusGameFlow& flow, BonusGameProgress& progress,
                                           const BasicWheelModel& model, BasicWheelView& view,
                                           sequencer::IEventExecutor& events, CoroutineRunner& runner)
    : services_(services),
      flow_(flow),
      progress_(progress),
      model_(model),
      view_(view),
      events_(events),
      runner_(runner),
      levelChange_(runner),
      pressed_(view.SpinButtonPressedSignal().AddListener([this] { SpinButtonPressed(); })),
      pegHit_(view.PegHitSignal().AddListener([this] { OnPegHit(); })),
      tasks_(runner) {
  // Slices are started at the pace of the choreographer without waiting for each other; the
  // handles are kept for CoChangeLevel to wait on.
  levelChange_.AddListener(
      [this](int index) { sliceUpdates_.push_back(tasks_.Start(view_.CoUpdateWheelSlice(index))); });
}

Task<> BasicWheelController::CoInit() { co_await flow_.CoInit(); }

Task<> BasicWheelController::CoIntro() {
  co_await events_.DoEvent(games::GameEvent::Intro);
  if (!progress_.IsComplete()) co_await CoDoNextStageEvents();
  flow_.LogLoadComplete();
}

void BasicWheelController::Destroy() {
  // Tasks stop first, because they may still be using the slices that CleanUp destroys.
  tasks_.StopAll();
  flow_.Destroy();
  view_.CleanUp();
}

Task<> BasicWheelController::CoDoNextStageEvents() {
  isSpinning_ = false;
  co_await events_.DoEvent(BasicBonusGameEvent::StageIntro);
  co_await events_.DoEvent(BasicWheelEvent::PreSpin);
  // Opened only after both events, so an earlier press is ignored. It must precede the task below,
  // which may press the button itself.
  canSpin_ = true;
  // Runs apart, so that the intro can end without waiting for the player.
  tasks_.Start(CoSpinWithoutPlayer());
}

Task<> BasicWheelController::CoSpinWithoutPlayer() {
  const int stage = progress_.CurrentStage();
  co_await flow_.CoWaitForTurn();
  // The player may have finished this stage during the wait. If the spin has merely begun,
  // `canSpin_` is false and the press below does nothing.
  if (progress_.CurrentStage() != stage) co_return;
  if (isAutoPlayDue_ || !view_.IsSpinButtonShown()) SpinButtonPressed();  // a faulty document may never show it
}

void BasicWheelController::AutoPlayAllRounds() {
  // Remembers the wish until the wheel can spin. During a spin it is dropped, so it doesn't carry
  // over to the next stage.
  isAutoPlayDue_ = !isSpinning_;
  SpinButtonPressed();
}

void BasicWheelController::SpinButtonPressed() {
  // The turn is tested first, so a press out of turn doesn't use up the stage's only spin.
  if (flow_.IsTurn() && std::exchange(canSpin_, false)) tasks_.Start(flow_.CoGuard(CoSpin()));
}

Task<> BasicWheelController::CoSpin() {
  isSpinning_ = true;
  isAutoPlayDue_ = false;
  if (!co_await flow_.CoAdvance(0)) co_return;
  // Comes before the choice is read, which is taken from the last selected round.
  progress_.AdvanceRound();
  const BonusGameChoice choice =
      BonusGameChoice::From(services_.Get<BonusGameModel>().LastSelectedRound().GetSelectedChoice());
  co_await events_.DoEvent(BasicWheelEvent::OnSpin);
  co_await view_.CoSpin();

  const WheelStage& stage = model_.CurrentStage();
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->target = view_.GetWheelSliceName(stage.resultIndex);
  params->choiceKey = services_.Get<ChoiceKeyMap>().GetChoiceKey(choice.choiceId);
  co_await events_.DoEvent(BasicWheelEvent::OnWin, params);
  co_await flow_.CoCelebrate(choice);
  co_await events_.DoEvent(BasicBonusGameEvent::StageOutro);
  co_await (model_.HasNextStage() ? CoChangeLevel() : flow_.CoEndGame());
}

Task<> BasicWheelController::CoChangeLevel() {
  // The stage advances first, since the view takes the new slices from the model's current stage.
  progress_.AdvanceStage();
  const WheelStage& stage = model_.CurrentStage();
  co_await levelChange_.Run(stage.level.levelChange, static_cast<int>(stage.wheelSlices.size()));
  // The next spin must not begin while slices are still loading. The exchange leaves the list
  // empty for the next level.
  co_await CoAll(std::exchange(sliceUpdates_, {}));
  co_await CoDoNextStageEvents();
}

void BasicWheelController::OnPegHit() {
  // With an interval of 0.1, hits at 1.00, 1.05 and 1.12 seconds play the first and the third: a
  // dropped hit doesn't restart the interval.
  if (runner_.Time() - lastPegHitTime_ < model_.CurrentStage().level.wheel.pegs.minPegHitInterval) return;
  lastPegHitTime_ = runner_.Time();
  events_.DoEvent(BasicWheelEvent::PegHit);
}

}  // namespace velkor::bonus
