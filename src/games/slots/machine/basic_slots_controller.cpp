#include "games/slots/machine/basic_slots_controller.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/game_manager.h"
#include "games/core/basic_slots_bet_tier_state.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/game_state_loader.h"
#include "games/core/game_reloader.h"
#include "games/core/game_transfer_resolver.h"
#include "games/core/i_bet_model.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/features/slots_game_features_controller.h"
#include "games/slots/machine/auto_play_controller.h"
#include "games/slots/machine/basic_slots_bi_logger.h"
#include "games/slots/machine/basic_slots_view.h"
#include "games/slots/machine/bet_bar/new_popsicle.h"
#include "games/slots/machine/free_spins_controller.h"
#include "games/slots/machine/pay_table.h"
#include "games/slots/machine/slot_bonus_games.h"
#include "games/slots/machine/slot_events_controller.h"
#include "games/slots/machine/slot_options.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/machine/spin_flow.h"
#include "games/slots/model/basic_slots_event.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/bets/initial_bet_calculator.h"
#include "games/slots/model/bets/slots_chip_spender.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "games/slots/reels/stopping/spin_timer.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "meta/level_up/i_level_up_controller.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/view_locker_manager.h"

namespace velkor::slots {

using games::GameEvent;

BasicSlotsController::BasicSlotsController(Dependencies services, BasicSlotsModel& model,
                                           FreeSpinsModel& freeSpinsModel, TumbleStateModel& tumbles, SpinFlow& flow,
                                           FreeSpinsController& freeSpins, AutoPlayController& autoPlay,
                                           SpinButtonController& spinButton, IProgressiveSlotsController& jackpots,
                                           ui::ISlotsTutorialManager& tutorial, sequencer::IEventExecutor& events,
                                           CoroutineRunner& runner)
    : services_(services),
      model_(model),
      freeSpinsModel_(freeSpinsModel),
      tumbles_(tumbles),
      flow_(flow),
      freeSpins_(freeSpins),
      autoPlay_(autoPlay),
      spinButton_(spinButton),
      jackpots_(jackpots),
      tutorial_(tutorial),
      events_(events),
      tasks_(runner) {}

// The life cycle.

Task<> BasicSlotsController::CoInit() {
  co_await spinButton_.CoInit();
  ListenToInput();
  ListenToApplication();
  freeSpins_.HandleRecoveryState();
  co_await CoChooseFirstBet();
  tumbles_.UpdateState();
  tumbles_.SetIsTumbleRecovery(tumbles_.IsTumbling());

  auto& slotEvents = services_.Get<SlotEventsController>();
  co_await slotEvents.CoDoInitEvents();
  autoPlay_.Restore();
  services_.Get<SlotHooks>().controllerInitialized.Dispatch();
  slotEvents.Init();
  services_.Get<ISlamStopController>().Init();
  services_.Get<SpinTimer>().Init();
  if (IsLocal()) co_return;
  co_await jackpots_.Init();
  co_await services_.Get<IQuestSlotsController>().Init();
}

void BasicSlotsController::ListenToInput() {
  auto& signals = services_.Get<BasicSlotsSignals>();
  subscriptions_ += signals.inputSpinSignal.AddListener([this] { OnSpinButtonPressed(); });
  subscriptions_ += signals.inputSwipeSignal.AddListener([this] { TrySpin(); });
  subscriptions_ += signals.inputShowPayTableSignal.AddListener([this] { ShowPayTable(services_); });
  subscriptions_ += signals.inputAutoSpinsSignal.AddListener([this] {
    autoPlay_.Toggle();
    if (autoPlay_.PlaysAutomatically() && model_.CanSpin() && !routine_.IsRunning()) TrySpin();
  });
  subscriptions_ +=
      signals.spinStateChangedSignal.AddListener([this](SpinState, SpinState state) { OnSpinStateChanged(state); });
}

void BasicSlotsController::ListenToApplication() {
  auto& bets = services_.Get<games::IBetModel>();
  auto& shared = services_.Get<SharedSlotSignals>();
  auto& events = services_.Get<EventManager>();
  subscriptions_ += shared.betChangedSignal.AddListener([this](int, int) { spinButton_.OnBetTierChanged(); });
  subscriptions_ += services_.Get<games::BasicSlotsBetTierState>().updateBetTierSignal.AddListener(
      [&bets](Decimal wager) { bets.SetClosestBetTier(wager); });
  subscriptions_ += events.reduceBetSignal.AddListener([&bets] { bets.SetBetToChipMax(); });
  subscriptions_ += events.pendingLevelUnlock.AddListener([this](int) {
    if (model_.CurrentSpinState() == SpinState::WaitingForInput) {
      services_.Get<meta::ILevelUpController>().DoPendingLevelUp();
    }
  });
  subscriptions_ += services_.Get<games::ResumeSignal>().AddListener([this] { ResumeAfterSubGame(); });
}

Task<> BasicSlotsController::CoChooseFirstBet() {
  auto& bets = services_.Get<games::IBetModel>();
  if (NextSpinIsFree() && bets.SetClosestBetTier(freeSpinsModel_.CurrentState().requiredWagers)) co_return;
  bets.SetBetlineIndex(co_await services_.Get<InitialBetCalculator>().CoGetInitialBetIndex());
}

Task<> BasicSlotsController::CoIntro() {
  // The routine may go on spinning long after the intro is over.
  Answer<> entered;
  StartRoutine(CoEnter(entered.Giver()));
  co_await entered;
}

void BasicSlotsController::SaveSession() {
  const bool isPaused = model_.CurrentSpinState() == SpinState::Pause;
  if (isPaused) autoPlay_.Save();
  // The offline slot has bets of its own, for other chips.
  if (!IsLocal()) {
    services_.Get<games::BasicSlotsBetTierState>().lastBetTier = services_.Get<games::IBetModel>().CurrentBetIndex();
  }
  autoPlay_.SetManual();
  tasks_.StopAll();
  flow_.Cancel();
  if (!isPaused) model_.SetCurrentSpinState(SpinState::Exit);
}

Task<> BasicSlotsController::CoOutro() {
  services_.Get<meta::ILevelUpController>().ClearPendingLevelUp();
  co_await jackpots_.Outro();
  co_await events_.DoEvent(GameEvent::Outro);
}

void BasicSlotsController::Destroy() {
  subscriptions_.Clear();
  tasks_.StopAll();
  flow_.Cancel();
  autoPlay_.SetManual();
  SetUiLocked(false);
  services_.Get<BasicSlotsView>().CleanUp();
  spinButton_.CleanUp();
  jackpots_.CleanUp();
  services_.Get<IQuestSlotsController>().CleanUp();
  services_.Get<SlotEventsController>().CleanUp();
}

void BasicSlotsController::SetManualPlayMode() { autoPlay_.SetManual(); }

void BasicSlotsController::SetUiLocked(bool isLocked) {
  if (!isLocked) return uiLock_.End();
  if (!uiLock_) uiLock_ = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::SlotGame);
}

void BasicSlotsController::OnSpinStateChanged(SpinState state) {
  using enum SpinState;
  if (state != Exit) SetUiLocked(state != WaitingForInput);
  if (state == Spinning) services_.Get<EventManager>().wagerStartSignal.Dispatch();
}

// Spins.

void BasicSlotsController::OnSpinButtonPressed() {
  switch (model_.CurrentSpinState()) {
    case SpinState::WaitingForInput:
      return TrySpin();
    case SpinState::Spinning:
      if (autoPlay_.PlaysAutomatically() && !NextSpinIsFree()) autoPlay_.Cancel();
      return flow_.SlamStop();
    case SpinState::WinCelebration:
      return flow_.SkipWinCelebration();
    default:
      return;
  }
}

void BasicSlotsController::TrySpin() {
  if (routine_.IsRunning() || !model_.CanSpin()) return services_.Get<BasicSlotsSignals>().trySpinFailSignal.Dispatch();
  StartRoutine([]() -> Task<Next> { co_return Next::Spin; }());
}

TaskHandle BasicSlotsController::StartRoutine(Task<Next> first) {
  return routine_ = tasks_.Start(CoRoutine(routine_, std::move(first)));
}

Task<> BasicSlotsController::CoRoutine(TaskHandle previous, Task<Next> first) {
  co_await previous;
  try {
    for (Next next = co_await std::move(first); next != Next::Nothing; next = co_await CoSpinFinished()) {
      if (next == Next::Spin && !TryToPay()) co_return FailSpin();
      if (!co_await (next == Next::Spin ? flow_.CoSpin(false) : flow_.CoTumble())) co_return;
      co_await CoStartWonBonusGame();
    }
  } catch (const std::exception& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "The slot can't go on.");
    flow_.Cancel();
    SetUiLocked(false);
    services_.Get<games::GameReloader>().Reload();
  }
}

bool BasicSlotsController::TryToPay() {
  if (!IsLocal() && !services_.Get<network::NetworkManager>().IsReachable()) {
    services_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog([] {}, {});
    return false;
  }
  if (!autoPlay_.PlaysAutomatically()) tutorial_.DeactivateShroud();  // otherwise it closes by itself
  return services_.Get<ISlotsChipSpender>().TryToSpendChips();
}

void BasicSlotsController::FailSpin() {
  services_.Get<BasicSlotsSignals>().trySpinFailSignal.Dispatch();
  if (autoPlay_.PlaysAutomatically())
    services_.Get<WinningCombinationsController>().CycleWinningCombinationsForLastSpin();
  model_.SetCurrentSpinState(SpinState::WaitingForInput);
  autoPlay_.SetManual();
}

Task<BasicSlotsController::Next> BasicSlotsController::CoEnter(std::function<void()> entered) {
  ShowBonusGameWin();
  co_await events_.DoEvent(GameEvent::Intro);
  services_.Get<BasicSlotsBILogger>().LogLoadComplete();
  const bool hasBonusGame = co_await CoStartPendingBonusGame();
  co_await services_.Get<SlotsGameFeaturesController>().Intro();
  co_await jackpots_.Intro();
  entered();
  if (hasBonusGame) co_return Next::Nothing;

  co_await freeSpins_.CoRecover();
  if (!tumbles_.IsTumbling()) co_await CoPendingLevelUp();
  const Next next = ChooseNext();
  if (next == Next::Nothing) ShowTutorialIfNeeded();
  co_return next;
}

Task<BasicSlotsController::Next> BasicSlotsController::CoSpinFinished() {
  if (model_.CurrentSpinState() == SpinState::Pause) co_return Next::Nothing;
  services_.Get<SlotHooks>().updateAccumulatedFreeSpin.Dispatch();
  freeSpinsModel_.UpdateState();
  tumbles_.UpdateState();
  services_.Get<LatestSlotsSpinResultCache>().UpdateLastVelkorCounterStates();
  services_.Get<PreTransformSymbolModel>().ClearReelStripTransformCaches();
  co_await freeSpins_.CoTransitionIfNeeded();
  co_await CoBetweenPaidSpins(tutorial_.HasTutorial());
  services_.Get<PlayfieldSwitcher>().SwitchToDefault();

  // Spins without any delay must not follow each other within one frame.
  co_await NextFrame();
  if (!tumbles_.IsTumbling()) spinButton_.SpinFinished();
  co_return ContinueAfterResult();
}

Task<> BasicSlotsController::CoBetweenPaidSpins(bool hasTutorial) {
  if (tumbles_.IsTumbling() || NextSpinIsFree()) co_return;
  co_await CoPendingLevelUp();
  if (!hasTutorial && !autoPlay_.PlaysAutomatically()) tutorial_.ShowSecondSpinTutorialIfNeeded();
}

BasicSlotsController::Next BasicSlotsController::ContinueAfterResult() {
  const Next next = ChooseNext();
  if (next != Next::Nothing) return next;
  ShowTutorialIfNeeded();
  services_.Get<WinningCombinationsController>().CycleWinningCombinationsForLastSpin();
  return next;
}

BasicSlotsController::Next BasicSlotsController::ChooseNext() {
  if (tumbles_.IsTumbling()) {
    model_.SetCurrentSpinState(SpinState::PostWinCelebration);
    return Next::Tumble;
  }
  const SpinState state = NextSpinIsFree()                 ? SpinState::WaitingForFreeSpin
                          : autoPlay_.PlaysAutomatically() ? SpinState::WaitingForAutoSpin
                                                           : SpinState::WaitingForInput;
  model_.SetCurrentSpinState(state);
  return state == SpinState::WaitingForInput ? Next::Nothing : Next::Spin;
}

Task<> BasicSlotsController::CoPendingLevelUp() {
  const TaskHandle levelUp = services_.Get<meta::ILevelUpController>().DoPendingLevelUp();
  if (!levelUp) co_return;
  co_await levelUp;
  co_await services_.Get<ui::IDialogQueueManager>().DrainSuppressionQueue();
}

void BasicSlotsController::ShowTutorialIfNeeded() {
  if (!services_.Get<games::IBetModel>().IsMaxBet()) tutorial_.ShowTutorialIfNeeded();
}

bool BasicSlotsController::IsLocal() const { return services_.Get<SlotOptions>().isLocal; }

bool BasicSlotsController::NextSpinIsFree() const { return freeSpinsModel_.CurrentState().NextSpinIsFree(); }

// Bonus games.

Task<> BasicSlotsController::CoStartWonBonusGame() {
  const auto* bonus = services_.Get<LatestSpinSource>().Events().Find<games::BonusGameSpinEventData>();
  if (!bonus) co_return;
  trigger_ = bonus->trigger;
  bonusId_ = bonus->bonusId;
  services_.Get<PaylinesEventsController>().OnSymbols(BasicSlotsEvent::SymbolWinCelebration, FindBonusSymbols());
  co_await RaiseWithBonusGame(EnumName(BasicSlotsEvent::TransitionToBonusGameStarted));
  services_.Get<WinningCombinationsController>().Clear();
  const sequencer::EventAction action =
      services_.Get<games::GameTransferResolver>().GetGameTransfer(trigger_, bonusId_);
  co_await CoPause();
  services_.Get<sequencer::IActionRouter>().StartAction(action);
}

/// Those that have won the bonus game: a group that has the name of its trigger.
std::vector<Symbol> BasicSlotsController::FindBonusSymbols() const {
  std::vector<Symbol> symbols;
  for (const SymbolCoordinate cell : model_.FindSymbolsByGroup(trigger_))
    symbols.push_back({services_.Get<PlayfieldModel>().GetFinalVisibleSymbolName(cell), {cell}});
  return symbols;
}

Task<bool> BasicSlotsController::CoStartPendingBonusGame() {
  const std::optional<sequencer::EventAction> action = services_.Get<SlotBonusGames>().GetPendingSubGame();
  if (!action) co_return false;
  co_await CoPause();
  co_await services_.Get<games::SubGameLoader>().LoadSubGame(*action);
  co_return true;
}

TaskHandle BasicSlotsController::Pause() { return tasks_.Start(CoPause()); }

Task<> BasicSlotsController::CoPause() {
  jackpots_.Pause();
  co_await RaiseWithBonusGame(EnumName(GameEvent::Pause));
  model_.SetCurrentSpinState(SpinState::Pause);
  spinButton_.Pause();
}

TaskHandle BasicSlotsController::Resume() { return StartRoutine(CoResume(false)); }

void BasicSlotsController::ResumeAfterSubGame() { StartRoutine(CoResume(true)); }

Task<BasicSlotsController::Next> BasicSlotsController::CoResume(bool reloadsState) {
  if (reloadsState && !co_await services_.Get<games::GameStateLoader>().CoLoad()) {
    throw UnexpectedResponseException("Could not reload the state after a bonus game.");
  }
  ShowBonusGameWin();
  model_.Init();
  freeSpinsModel_.UpdateState();
  jackpots_.Resume();
  co_await RaiseWithBonusGame(EnumName(GameEvent::Resume));
  tumbles_.UpdateState();
  if (co_await CoStartPendingBonusGame()) co_return Next::Nothing;

  co_await flow_.CoShowConsequences();
  co_await freeSpins_.CoResume();
  co_await CoBetweenPaidSpins(tutorial_.IsShroudActive());
  spinButton_.Resume();
  services_.Get<PlayfieldSwitcher>().SwitchToDefault();
  co_return ContinueAfterResult();
}

void BasicSlotsController::ShowBonusGameWin() {
  services_.Get<NewPopsicle>().ShowLastWin(std::exchange(services_.Get<GameManager>().lastBonusGameWinnings, 0));
}

TaskHandle BasicSlotsController::RaiseWithBonusGame(std::string_view event) {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->trigger = trigger_;
  params->bonusId = bonusId_;
  return events_.DoEvent(event, params);
}

}  // namespace velkor::slots
