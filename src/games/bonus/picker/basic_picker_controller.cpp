/*
 * Runs a picker from the intro to the end of the game. After earlier picks are restored, each
 * stage opens for taps; a tap leads either to a single pick or to auto-play of the whole stage,
 * and both present rounds through `CoPresent` and move on through `CoNextStageOrEnd`.
 * `takesPicks_` and `isAutoPlaying_` keep these paths from overlapping. Work started by a tap runs
 * in `tasks_` under the flow's guard, so the tap handler returns at once.
 */
#include "games/bonus/picker/basic_picker_controller.h"

#include "base/log/log.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/bonus/picker/basic_picker_model.h"
#include "games/bonus/picker/basic_picker_view.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/views/view_lookup.h"

namespace velkor::bonus {

BasicPickerController::BasicPickerController(Dependencies services, BonusGameFlow& flow, const BonusGameModel& game,
                                             BonusGameProgress& progress, const BonusGameChoices& choices,
                                             BasicPickerModel& model, BasicPickerView& view,
                                             sequencer::IEventExecutor& events, CoroutineRunner& runner)
    : services_(services),
      flow_(flow),
      game_(game),
      progress_(progress),
      choices_(choices),
      model_(model),
      view_(view),
      events_(events),
      picked_(view.PickedSignal().AddListener([this](int index) { SelectPickerOption(index); })),
      tasks_(runner) {}

Task<> BasicPickerController::CoInit() {
  // The bet tier is announced before the flow initializes, so its listeners have heard of the
  // wager by then.
  services_.Get<games::BasicSlotsBetTierState>().updateBetTierSignal.Dispatch(game_.State().wagerPerLine);
  co_await flow_.CoInit();
}

Task<> BasicPickerController::CoIntro() {
  SetTakesPicks(false);
  HandleRecovery();
  co_await events_.DoEvent(games::GameEvent::Intro);
  // A running auto-play ends the game itself, so it mustn't be ended here as well.
  if (game_.IsBonusGameComplete() && !isAutoPlaying_) {
    co_await events_.DoEvent(BasicBonusGameEvent::StageIntro);
    // Started rather than awaited, so that the intro can finish while the game is ending.
    tasks_.Start(flow_.CoGuard(flow_.CoEndGame()));
    co_return;
  }
  co_await CoStartStage();
  flow_.LogLoadComplete();
}

void BasicPickerController::Destroy() {
  // The coroutines go first, as they use both the flow and the view.
  tasks_.StopAll();
  flow_.Destroy();
  view_.CleanUp();
}

void BasicPickerController::HandleRecovery() {
  const std::vector<int> stageState = services_.Get<IBonusGameHost>().GetStageState();
  const std::span<const int> touched = game_.State().GetStageEntries(stageState, game_.CurrentStageIndex());
  const bool wasAutoPlayed = game_.CurrentStage().isAutoPlayRounds;
  const BonusGameChoices::List picks = choices_.GetSelectedBonusGameChoicesForRecovery();
  for (int round = 0; round < std::ssize(picks); ++round) {
    // An auto-played stage revealed its options in order, so the round is the index. Otherwise the
    // stored entry tells which option was touched, and -1 stands for a missing one.
    std::optional<int> index = wasAutoPlayed ? round : round < std::ssize(touched) ? touched[round] : -1;
    // An unusable index is replaced by a random free option. With one stored entry, 2, and two
    // picks, the first goes to option 2 and the second to any other that is left.
    if (!model_.IsValidUnrevealedPickerOptionModelIndex(*index))
      index = model_.GetRandomUnrevealedPickerOptionModelIndex();
    if (!index)
      return services_.Get<Named<Logger, "OMBRANT">>().Error("The picker has no option left for an earlier pick.");
    // Marks the option as taken before the next pick looks for a free one. The events raised here
    // aren't awaited.
    model_.RevealSelected(*index, picks[round]);
    Raise(BasicPickerEvent::RecoverSelect, *index, picks[round]);
  }
}

Task<> BasicPickerController::CoStartStage() {
  const int stage = progress_.CurrentStage();
  co_await events_.DoEvent(BasicBonusGameEvent::StageIntro);
  // Auto-play may have begun, or even moved on to another stage, while the stage intro was
  // playing; taps then stay off.
  if (!isAutoPlaying_ && progress_.CurrentStage() == stage) SetTakesPicks(true);
}

void BasicPickerController::SelectPickerOption(int index) {
  if (!takesPicks_ || !flow_.IsTurn()) return;
  // Comes before the index is checked, since with auto-play it doesn't matter which option was
  // tapped.
  if (game_.IsAutoPlayRounds()) return AutoPlayAllRounds();
  if (!model_.IsValidUnrevealedPickerOptionModelIndex(index)) return;
  // Closed before the server is asked, so a second tap can't start another advance meanwhile.
  SetTakesPicks(false);
  tasks_.Start(flow_.CoGuard(CoSelect(index)));
}

Task<> BasicPickerController::CoSelect(int index) {
  // Nothing is counted or shown until the server has accepted the pick.
  if (!co_await flow_.CoAdvance(index)) co_return;
  progress_.AdvanceRound();
  // The round has just been counted, so the last cumulative choice is the one for this pick.
  co_await CoPresent(index, choices_.GetCumulative().back());
  if (game_.RoundsRemaining() > 0) co_return SetTakesPicks(true);

  co_await events_.DoEvent(BasicBonusGameEvent::StageOutro);
  progress_.AdvanceStage();
  co_await CoNextStageOrEnd();
}

void BasicPickerController::AutoPlayAllRounds() {
  const bool isDue = !game_.IsBonusGameComplete() && game_.CurrentStage().isAutoPlayRounds;
  // The flag is tested and set in one step, so repeated calls start a single run. It stays
  // untouched when auto-play isn't due.
  if (!isDue || std::exchange(isAutoPlaying_, true)) return;
  SetTakesPicks(false);
  tasks_.Start(flow_.CoGuard(CoAutoPlay()));
}

Task<> BasicPickerController::CoAutoPlay() {
  co_await Until([this] { return flow_.IsTurn(); });
  int index = 0;
  // The index is both the round and the option: three rounds reveal options 0, 1 and 2, and leave
  // 3 for the advance below. The remaining rounds are asked for anew each time.
  for (; game_.RoundsRemaining() > 0; ++index) {
    progress_.AdvanceRound();
    co_await CoPresent(index, choices_.GetCurrent(index));
  }
  co_await events_.DoEvent(BasicBonusGameEvent::StageOutro);
  progress_.AdvanceStage();
  // Unlike a single pick, the rounds are shown first and the server is told once, at the end.
  if (!co_await flow_.CoAdvance(index)) co_return;
  // Cleared before the next stage starts, as `CoStartStage` would otherwise keep taps off.
  isAutoPlaying_ = false;
  co_await CoNextStageOrEnd();
}

Task<> BasicPickerController::CoPresent(int index, BonusGameChoice choice) {
  if (choice.award.type == AwardType::Rounds) co_await events_.DoEvent(BasicPickerEvent::ExtraPick);
  model_.RevealSelected(index, choice);
  co_await Raise(BasicPickerEvent::Select, index, choice);
  co_await flow_.CoCelebrate(choice);
}

Task<> BasicPickerController::CoNextStageOrEnd() {
  if (game_.IsBonusGameComplete()) co_return co_await flow_.CoEndGame();
  // The model is set up for the new stage before the view builds its options, and the host hears
  // of the controls only once they exist.
  model_.Init();
  co_await view_.CoBuildOptions();
  services_.Get<IBonusGameHost>().OnControlsBuilt();
  co_await CoStartStage();
}

Task<> BasicPickerController::CoRevealAllRemaining() {
  const BonusGameChoices::List missed = choices_.GetUnselectedForCurrentStage();
  const int interval = model_.GetStageConfig().revealAllOption.interval;
  auto choice = missed.begin();
  for (const std::string& name : model_.GetPickerOptionNamesInRevealOrder()) {
    const GameObject* object = services_.Get<sequencer::ViewLookup>().GetView(name);
    if (!object) services_.Get<Named<Logger, "OMBRANT">>().Error("Please avoid removing the Picker GameObjects!");
    // An object that is missing or isn't an option becomes -1, which the model rejects below.
    const int index = object ? view_.FindOption(*object).value_or(-1) : -1;
    // Skipping an option doesn't use up a missed choice; the next free option gets it.
    if (choice == missed.end() || !model_.IsValidUnrevealedPickerOptionModelIndex(index)) continue;

    if (interval > 0) co_await Seconds(interval / 1000.0);
    progress_.Reveal();
    model_.RevealUnselected(index, *choice);
    // The iterator moves on only after the current choice has been passed. The event isn't
    // awaited, so the interval alone sets the pace.
    Raise(BasicPickerEvent::Reveal, index, *choice++);
  }
  co_await NextFrame();
}

TaskHandle BasicPickerController::Raise(BasicPickerEvent event, int index, const BonusGameChoice& choice) {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->target = view_.GetPickerOptionName(index);
  params->choiceKey = services_.Get<ChoiceKeyMap>().GetChoiceKey(choice.choiceId);
  // The view gets the award before the event is raised, so it is already known there when the
  // event's actions run.
  view_.RevealAward(choice);
  return events_.DoEvent(event, params);
}

void BasicPickerController::SetTakesPicks(bool takesPicks) {
  // The flag guards `SelectPickerOption`, the view guards the options themselves; setting both
  // here keeps them in step.
  takesPicks_ = takesPicks;
  view_.SetPickerOptionsInteractive(takesPicks);
}

}  // namespace velkor::bonus
