/*
 * Runs a reel game of one spin, from the intro to the end of the game. CoInit has to come first,
 * as it copies the round whose first selected index is the target. A press, auto play or the end
 * of CoPreSpin can start the spin through Spin, which lets one through. CoPlay then sends the
 * advance while CoTurnReel moves the view frame by frame, and isConfirmed_ carries the server's
 * answer from the one to the other.
 */
#include "games/bonus/reel/basic_reel_controller.h"

#include "base/exceptions.h"
#include "games/bonus/engine/bonus_game_choices.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/reel/basic_reel_view.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::bonus {

using sequencer::ICommonEventParamsFactory;

BasicReelController::BasicReelController(Dependencies services, BonusGameFlow& flow, const BonusGameModel& game,
                                         BasicReelView& view, sequencer::IEventExecutor& events,
                                         CoroutineRunner& runner)
    : services_(services),
      flow_(flow),
      game_(game),
      view_(view),
      events_(events),
      runner_(runner),
      pressed_(view.SpinButtonPressedSignal().AddListener([this] { Spin(); })),
      tasks_(runner) {}

Task<> BasicReelController::CoInit() {
  round_ = game_.CurrentRound();
  if (round_.selectedChoiceIndices.empty()) throw UnexpectedResponseException("The reel's round has no result.");
  co_await flow_.CoInit();
}

Task<> BasicReelController::CoIntro() {
  if (!game_.IsBonusGameComplete()) tasks_.Start(CoPreSpin());
  co_await events_.DoEvent(games::GameEvent::Intro);
  flow_.LogLoadComplete();
}

void BasicReelController::Destroy() {
  tasks_.StopAll();
  flow_.Destroy();
}

Task<> BasicReelController::CoPreSpin() {
  co_await events_.DoEvent(BasicBonusGameEvent::StageIntro);
  // The button may have been pressed during StageIntro, and PreSpin would then come in the middle
  // of the spin.
  if (!isSpinStarted_) co_await events_.DoEvent(BasicReelEvent::PreSpin);
  co_await flow_.CoWaitForTurn();
  // Repeats an auto play request that Spin refused because the turn hadn't come.
  if (isAutoPlayDue_ || !view_.IsSpinButtonShown()) Spin();  // a faulty document never shows it
}

void BasicReelController::AutoPlayAllRounds() {
  isAutoPlayDue_ = true;
  Spin();
}

void BasicReelController::Spin() {
  // The exchange stands last, so a call refused by an earlier test doesn't use up the one spin.
  // The choices are empty until CoInit has run.
  if (round_.choices.empty() || game_.IsBonusGameComplete() || !flow_.IsTurn() || std::exchange(isSpinStarted_, true))
    return;
  view_.DisableSpinButton();
  tasks_.Start(flow_.CoGuard(CoPlay()));
}

Task<> BasicReelController::CoPlay() {
  const int target = round_.selectedChoiceIndices.front();
  const auto beforeAdvance = services_.Get<ICommonEventParamsFactory>().CreateEventParams();
  const TaskHandle turning = tasks_.Start(CoTurnReel(target));
  isConfirmed_ = co_await flow_.CoAdvance(target);
  if (!isConfirmed_) {
    // Without a confirmation CoTurnReel would never release the spin, so it is stopped here and
    // the reel goes back to its start.
    turning.Stop();
    co_return view_.SetPosition(0);
  }
  co_await events_.DoEvent(BasicReelEvent::OnSpin, beforeAdvance);
  co_await turning;

  services_.Get<BonusGameProgress>().AdvanceRound();
  const auto params = services_.Get<ICommonEventParamsFactory>().CreateEventParams();
  params->target = view_.GetSegmentName(target);
  co_await events_.DoEvent(BasicReelEvent::OnWin, params);
  co_await flow_.CoCelebrate(BonusGameChoice::From(game_.LastSelectedRound().GetSelectedChoice()));
  co_await events_.DoEvent(BasicBonusGameEvent::StageOutro);
  co_await flow_.CoEndGame();
}

Task<> BasicReelController::CoTurnReel(int targetIndex) {
  ReelSpin spin = view_.CreateSpin(targetIndex);
  for (int current = 0; !spin.HasStopped();) {
    co_await NextFrame();
    if (isConfirmed_) spin.Release();
    spin.Advance(runner_.DeltaTime());
    view_.SetPosition(spin.Position());
    // Compares the segment of the last frame with this one: going from 0 to 1 highlights 1, while
    // a frame without a change raises nothing.
    if (std::exchange(current, spin.CurrentIndex()) != spin.CurrentIndex()) Highlight(current);
  }
}

void BasicReelController::Highlight(int index) {
  const BonusGameStateChoice& choice = round_.choices.at(index);
  const auto params = services_.Get<ICommonEventParamsFactory>().CreateEventParams();
  params->highlightedChoiceKey = services_.Get<ChoiceKeyMap>().GetChoiceKey(choice.choiceId);
  params->highlightedCreditsAward = SumOf(choice.awards, AwardType::Chips);
  params->highlightedPremiumAward = SumOf(choice.awards, AwardType::Premium);
  params->highlightedLoyaltyAward = SumOf(choice.awards, AwardType::Loyalty);
  // Not awaited, so the reel keeps moving while the event plays.
  events_.DoEvent(BasicReelEvent::OnCurrentSegmentUpdate, params);
}

}  // namespace velkor::bonus
