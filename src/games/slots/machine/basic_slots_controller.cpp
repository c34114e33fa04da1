/*
 * Runs a slot from opening to closing and hands the playing of spins to the spin loop. CoInit
 * prepares the parts and their subscriptions, CoIntro starts the first routine, and Resume or
 * ResumeAfterSubGame starts another after a pause. A routine ends by telling the loop what comes
 * next, which is nothing when a bonus game takes over. SaveSession stores the session and stops
 * what is running, and Destroy takes the parts down.
 */
#include "games/slots/machine/basic_slots_controller.h"

#include "base/async/answer.h"
#include "games/core/context/game_signals.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/machine/basic_slots_view.h"
#include "games/slots/machine/bonus_game_transitions.h"
#include "games/slots/machine/pay_table.h"
#include "games/slots/machine/slot_bet_controller.h"
#include "games/slots/machine/slot_events_controller.h"
#include "games/slots/machine/slot_level_ups.h"
#include "games/slots/machine/spin/auto_play_controller.h"
#include "games/slots/machine/spin/free_spins_controller.h"
#include "games/slots/machine/spin/spin_flow.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slot_options.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "sequencer/playback/event_executor.h"

namespace velkor::slots {

using games::GameEvent;

BasicSlotsController::BasicSlotsController(Dependencies services, BasicSlotsModel& model, TumbleStateModel& tumbles,
                                           AutoPlayController& autoPlay, SpinButtonController& spinButton,
                                           SlotBetController& bets, SlotLevelUps& levelUps,
                                           BonusGameTransitions& bonusGames, SpinLoop& spins,
                                           IProgressiveSlotsController& jackpots, sequencer::IEventExecutor& events,
                                           CoroutineRunner& runner)
    : services_(services),
      model_(model),
      tumbles_(tumbles),
      autoPlay_(autoPlay),
      spinButton_(spinButton),
      bets_(bets),
      levelUps_(levelUps),
      bonusGames_(bonusGames),
      spins_(spins),
      jackpots_(jackpots),
      events_(events),
      tasks_(runner) {}

Task<> BasicSlotsController::CoInit() {
  co_await spinButton_.CoInit();
  spins_.Init();
  bets_.Init();
  levelUps_.Init();
  subscriptions_ += services_.Get<BasicSlotsSignals>().inputShowPayTableSignal.AddListener(
      [this] { services_.Get<PayTableDialog>().Show(); });
  subscriptions_ += services_.Get<games::ResumeSignal>().AddListener([this] { ResumeAfterSubGame(); });
  // Recovered free spins are dealt with before the first bet is chosen.
  services_.Get<FreeSpinsController>().HandleRecoveryState();
  co_await bets_.CoChooseFirstBet();
  // Subscribed only after the first bet has been chosen, so that this choice doesn't replay the
  // features' intro before the slot is ready.
  subscriptions_ += services_.Get<SharedSlotSignals>().betChangedSignal.AddListener([this](int previous, int current) {
    if (previous != current) ShowWhatTheBetKeeps();
  });
  tumbles_.UpdateState();
  // A cascade that is under way at this point was left over from an earlier session. The flag
  // needs the state that UpdateState has just refreshed.
  tumbles_.SetIsTumbleRecovery(tumbles_.IsTumbling());

  auto& slotEvents = services_.Get<SlotEventsController>();
  co_await slotEvents.CoDoInitEvents();
  autoPlay_.Restore();
  services_.Get<SlotHooks>().controllerInitialized.Dispatch();
  slotEvents.Init();
  services_.Get<SpinFlow>().Init();
  // A local slot has no jackpots or quests to set up.
  if (services_.Get<SlotOptions>().isLocal) co_return;
  co_await jackpots_.Init();
  co_await services_.Get<IQuestSlotsController>().Init();
}

// Shows the state that belongs to the new bet by running the features' intro again. It does
// nothing if neither the counters nor the sticky symbols depend on the bet.
void BasicSlotsController::ShowWhatTheBetKeeps() {
  const LatestSlotsSpin& spin = services_.Get<LatestSpinSource>().Get();
  if (spin.velkorCounterStatesByBet.IsEmpty() && !spin.stickySymbolState.betMultiplier) return;  // all bets share it
  // A win may highlight a sticky symbol that goes, or the one that another will cover.
  services_.Get<WinningCombinationsController>().ClearShownCombination();
  services_.Get<SlotsGameFeaturesController>().Intro();
}

Task<> BasicSlotsController::CoIntro() {
  // The routine may go on spinning long after the intro is over.
  Answer<> entered;
  spins_.StartRoutine(CoEnter(entered.Giver()));
  co_await entered;
}

// Has to call entered before each return, or CoIntro would wait forever. A pending bonus game is
// started before the features and jackpots have their intro, but both still get it.
Task<SpinLoop::Next> BasicSlotsController::CoEnter(std::function<void()> entered) {
  bonusGames_.ShowWin();
  co_await events_.DoEvent(GameEvent::Intro);
  services_.Get<BasicSlotsBILogger>().LogLoadComplete();
  const bool hasBonusGame = co_await bonusGames_.CoStartPending();
  co_await services_.Get<SlotsGameFeaturesController>().Intro();
  co_await jackpots_.Intro();
  entered();
  // The bonus game plays on from here, and ResumeAfterSubGame starts a new routine afterwards.
  if (hasBonusGame) co_return SpinLoop::Next::Nothing;
  co_return co_await spins_.CoContinueAfterIntro();
}

void BasicSlotsController::SaveSession() {
  // Read once at the top, since stopping the loop below might change the state.
  const bool isPaused = model_.CurrentSpinState() == SpinState::Pause;
  // Saved before SetManual, which would otherwise overwrite the automatic plays that are to be
  // restored.
  if (isPaused) autoPlay_.Save();
  bets_.Save();
  autoPlay_.SetManual();
  tasks_.StopAll();
  spins_.Stop();
  // A paused slot keeps its Pause state.
  if (!isPaused) model_.SetCurrentSpinState(SpinState::Exit);
}

Task<> BasicSlotsController::CoOutro() {
  co_await jackpots_.Outro();
  co_await events_.DoEvent(GameEvent::Outro);
}

void BasicSlotsController::Destroy() {
  // Goes first, because the listeners hold this controller and must not be called while its parts
  // are being cleaned up.
  subscriptions_.Clear();
  bets_.CleanUp();
  levelUps_.CleanUp();
  tasks_.StopAll();
  spins_.CleanUp();
  services_.Get<BasicSlotsView>().CleanUp();
  spinButton_.CleanUp();
  // Also runs for a local slot, where CoInit skipped the jackpots and quests, so both have to
  // accept a CleanUp without an Init.
  jackpots_.CleanUp();
  services_.Get<IQuestSlotsController>().CleanUp();
  services_.Get<SlotEventsController>().CleanUp();
}

void BasicSlotsController::SetManualPlayMode() { autoPlay_.SetManual(); }

// Runs in the controller's own scope, not in the spin loop, so SaveSession and Destroy stop it
// through tasks_.
TaskHandle BasicSlotsController::Pause() { return tasks_.Start(bonusGames_.CoPause()); }

TaskHandle BasicSlotsController::Resume() { return spins_.StartRoutine(CoResume(false)); }

void BasicSlotsController::ResumeAfterSubGame() { spins_.StartRoutine(CoResume(true)); }

Task<SpinLoop::Next> BasicSlotsController::CoResume(bool reloadsState) {
  co_await bonusGames_.CoResume(reloadsState);
  // Follows the bonus game's resume, which may have reloaded the state that this reads.
  tumbles_.UpdateState();
  if (co_await bonusGames_.CoStartPending()) co_return SpinLoop::Next::Nothing;
  co_return co_await spins_.CoContinueAfterBonusGame();
}

}  // namespace velkor::slots
