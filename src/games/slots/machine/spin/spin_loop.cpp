/*
 * Turns the player's input into spins and, after each result, chooses between a tumble, another
 * spin and a wait for input. A routine loops over these choices: it waits for the player if need
 * be, pays for a spin, plays it through `SpinFlow`, starts won bonus games, then updates the
 * models and chooses again. Each choice also sets the spin state, by which button presses are
 * interpreted and the UI is locked. `Next::Nothing` ends the routine, so that input can start a
 * new one.
 */
#include "games/slots/machine/spin/spin_loop.h"

#include "base/log/log.h"
#include "framework/event_manager.h"
#include "games/core/game_reloader.h"
#include "games/core/i_bet_model.h"
#include "games/slots/machine/bonus_game_transitions.h"
#include "games/slots/machine/slot_level_ups.h"
#include "games/slots/machine/spin/auto_play_controller.h"
#include "games/slots/machine/spin/free_spins_controller.h"
#include "games/slots/machine/spin/spin_celebration.h"
#include "games/slots/machine/spin/spin_flow.h"
#include "games/slots/machine/spin/spin_payment.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_slots_spin_result_cache.h"
#include "games/slots/model/playfield_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/strips/pre_transform_symbol_model.h"
#include "games/slots/wins/winning_combinations_controller.h"
#include "ui/dialogs/dialog_signals.h"
#include "ui/dialogs/interruptions.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/view_locker_manager.h"

namespace velkor::slots {
namespace {

/// Or to stop automatic play, after whatever has covered the slot.
constexpr double kSecondsToLeave = 2.5;

}  // namespace

SpinLoop::SpinLoop(Dependencies services, BasicSlotsModel& model, FreeSpinsModel& freeSpinsModel,
                   TumbleStateModel& tumbles, SpinFlow& flow, FreeSpinsController& freeSpins,
                   AutoPlayController& autoPlay, SpinButtonController& spinButton, SlotLevelUps& levelUps,
                   ui::ISlotsTutorialManager& tutorial, CoroutineRunner& runner)
    : services_(services),
      model_(model),
      freeSpinsModel_(freeSpinsModel),
      tumbles_(tumbles),
      flow_(flow),
      freeSpins_(freeSpins),
      autoPlay_(autoPlay),
      spinButton_(spinButton),
      levelUps_(levelUps),
      tutorial_(tutorial),
      runner_(runner),
      tasks_(runner) {}

void SpinLoop::Init() {
  auto& signals = services_.Get<BasicSlotsSignals>();
  subscriptions_ += signals.inputSpinSignal.AddListener([this] { OnSpinButtonPressed(); });
  subscriptions_ += signals.inputSwipeSignal.AddListener([this] { TrySpin(); });
  subscriptions_ += signals.inputAutoSpinsSignal.AddListener([this] {
    autoPlay_.Toggle();
    // Switched on during a routine, automatic play needs no start here: `ChooseNext` finds it on
    // after the current result.
    if (autoPlay_.PlaysAutomatically() && model_.CanSpin() && !routine_.IsRunning()) TrySpin();
  });
  subscriptions_ += services_.Get<ui::DialogSignals>().dialogOpened.AddListener(
      [this](const ui::IActiveDialog&) { wasCovered_ = true; });
  subscriptions_ +=
      signals.spinStateChangedSignal.AddListener([this](SpinState, SpinState state) { OnSpinStateChanged(state); });
}

void SpinLoop::Stop() {
  // The routine ends first, so it can't book another win after `Cancel` has given back the claim.
  tasks_.StopAll();
  flow_.Cancel();
}

void SpinLoop::CleanUp() {
  subscriptions_.Clear();
  Stop();
  autoPlay_.SetManual();
  // With the listeners gone, no change of state lifts the lock any more.
  SetUiLocked(false);
}

void SpinLoop::SetUiLocked(bool isLocked) {
  if (!isLocked) return uiLock_.End();
  // Repeated calls keep a single lock, so one `End` is enough.
  if (!uiLock_) uiLock_ = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::SlotGame);
}

void SpinLoop::OnSpinStateChanged(SpinState state) {
  using enum SpinState;
  if (state != Exit) SetUiLocked(state != WaitingForInput);
  if (state == Spinning) services_.Get<EventManager>().wagerStartSignal.Dispatch();
}

void SpinLoop::OnSpinButtonPressed() {
  auto& interruptions = services_.Get<ui::Interruptions>();
  // Asked before the panels close, since closing them may change the answer.
  const bool saysContinue = interruptions.IsWaitingForPlayer();
  if (!saysContinue && model_.CurrentSpinState() == SpinState::WaitingForInput) return TrySpin();
  interruptions.ClosePanels();
  if (saysContinue) {
    goesOnAt_ = kAtOnce;
    return;
  }
  switch (model_.CurrentSpinState()) {
    case SpinState::Spinning:
      // A press during a paid automatic spin stops the reels and automatic play. During a free
      // spin it stops just the reels, and automatic play goes on afterwards.
      if (autoPlay_.PlaysAutomatically() && !NextSpinIsFree()) autoPlay_.Cancel();
      return flow_.SlamStop();
    case SpinState::WinCelebration:
      return services_.Get<SpinCelebration>().Skip();
    case SpinState::WaitingForAutoSpin:
      return autoPlay_.Cancel();
    default:
      return;
  }
}

void SpinLoop::TrySpin() {
  services_.Get<ui::Interruptions>().ClosePanels();
  if (routine_.IsRunning() || !model_.CanSpin()) return services_.Get<BasicSlotsSignals>().trySpinFailSignal.Dispatch();
  // The lambda captures nothing, so its coroutine can outlive it.
  StartRoutine([]() -> Task<Next> { co_return Next::Spin; }());
}

void SpinLoop::FailSpin() {
  services_.Get<SpinCelebration>().Finish();  // of the free spin before
  services_.Get<BasicSlotsSignals>().trySpinFailSignal.Dispatch();
  // In manual play the cycling began when the last result led to `Next::Nothing`. Automatic play
  // had chosen a spin instead, so it starts here, and the mode has to be read before `SetManual`
  // changes it.
  if (autoPlay_.PlaysAutomatically())
    services_.Get<WinningCombinationsController>().CycleWinningCombinationsForLastSpin();
  model_.SetCurrentSpinState(SpinState::WaitingForInput);
  autoPlay_.SetManual();
}

TaskHandle SpinLoop::StartRoutine(Task<Next> first) {
  // The argument is still the old handle, as the assignment happens last. The new routine awaits
  // it, so the two don't overlap.
  return routine_ = tasks_.Start(CoRoutine(routine_, std::move(first)));
}

Task<> SpinLoop::CoRoutine(TaskHandle previous, Task<Next> first) {
  co_await previous;
  try {
    for (Next next = co_await std::move(first); next != Next::Nothing; next = co_await CoSpinFinished()) {
      // Automatic play was stopped during the wait and nothing has been paid yet. Choosing again
      // sets the state to `WaitingForInput`, so the returned step isn't needed.
      if (!co_await CoWaitForPlayer()) co_return static_cast<void>(ContinueAfterResult());
      if (next == Next::Spin && !services_.Get<SpinPayment>().TryToPay()) co_return FailSpin();
      if (!co_await (next == Next::Spin ? flow_.CoSpin(false) : flow_.CoTumble())) co_return;
      co_await services_.Get<BonusGameTransitions>().CoStartWon();
    }
  } catch (const std::exception& error) {
    services_.Get<Named<Logger, "OMBRANT">>().Error(error, "The slot can't go on.");
    flow_.Cancel();
    SetUiLocked(false);
    services_.Get<games::GameReloader>().Reload();
  }
}

Task<bool> SpinLoop::CoWaitForPlayer() {
  auto& interruptions = services_.Get<ui::Interruptions>();
  if (model_.CurrentSpinState() == SpinState::WaitingForFreeSpin) co_await interruptions.CoWaitForFreeScreen();
  if (model_.CurrentSpinState() != SpinState::WaitingForAutoSpin) {
    wasCovered_ = false;
    co_return true;
  }
  const Subscription waiting = interruptions.WaitForPlayer();
  // On an uncovered slot the spin begins at once. If a dialog keeps the player busy until 10, each
  // frame moves the time on and the spin begins at 12.5. "Continue" sets it to 0, so the first
  // free frame goes on.
  for (goesOnAt_ = runner_.Time(); autoPlay_.PlaysAutomatically(); co_await NextFrame()) {
    const bool isFree = interruptions.IsPlayerFree();
    // Whoever has tapped "Continue" wants no such moment, unless another dialog follows.
    if (std::exchange(wasCovered_, false) || (!isFree && goesOnAt_ != kAtOnce))
      goesOnAt_ = runner_.Time() + kSecondsToLeave;
    if (isFree && runner_.Time() >= goesOnAt_) break;
    SetUiLocked(false);
  }
  // Also right when automatic play was stopped, because the choice of `WaitingForInput` that
  // follows unlocks again.
  SetUiLocked(true);
  co_return autoPlay_.PlaysAutomatically();
}

Task<SpinLoop::Next> SpinLoop::CoContinueAfterIntro() {
  // What is left comes before hints. One that asks for a spin would wait for it, and it for the hint.
  if (NextSpinIsFree() || tumbles_.IsTumbling())
    services_.Get<SpinCelebration>().HoldDialogsBack(ui::DialogsHeldBackBy::Player);
  co_await freeSpins_.CoRecover();
  services_.Get<PlayfieldSwitcher>().SwitchToDefault();
  if (!tumbles_.IsTumbling()) co_await CoShowWhatHasWaited();
  co_return Continue();
}

Task<SpinLoop::Next> SpinLoop::CoContinueAfterBonusGame() {
  co_await services_.Get<SpinCelebration>().ShowQuests();
  co_await freeSpins_.CoResume();
  co_await CoBetweenSpins(tutorial_.IsShroudActive());
  spinButton_.Resume();
  services_.Get<PlayfieldSwitcher>().SwitchToDefault();
  co_return ContinueAfterResult();
}

Task<SpinLoop::Next> SpinLoop::CoSpinFinished() {
  // Has to come before `UpdateState`, because the win belongs to the set that was current during
  // the spin.
  freeSpins_.SpinFinished();
  // The routine ends here without a choice, so the state stays `Pause` and the models below aren't
  // updated.
  if (model_.CurrentSpinState() == SpinState::Pause) co_return Next::Nothing;
  services_.Get<SlotHooks>().updateAccumulatedFreeSpin.Dispatch();
  const bool wasFree = NextSpinIsFree();
  freeSpinsModel_.UpdateState();
  tumbles_.UpdateState();
  services_.Get<LatestSlotsSpinResultCache>().UpdateLastVelkorCounterStates();
  services_.Get<PreTransformSymbolModel>().ClearReelStripTransformCaches();
  // Waits when free spins begin, go on or end. Between two paid spins both sides are false and an
  // open panel doesn't matter here.
  if (wasFree || NextSpinIsFree()) co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  co_await freeSpins_.CoTransitionIfNeeded();
  co_await CoBetweenSpins(tutorial_.HasTutorial());
  services_.Get<PlayfieldSwitcher>().SwitchToDefault();
  if (!tumbles_.IsTumbling()) spinButton_.SpinFinished();
  const Next next = ContinueAfterResult();
  // Spins without any delay must not follow each other within one frame.
  if (next != Next::Nothing) co_await NextFrame();
  co_return next;
}

Task<> SpinLoop::CoBetweenSpins(bool hasTutorial) {
  if (tumbles_.IsTumbling()) co_return;
  auto& celebration = services_.Get<SpinCelebration>();
  if (NextSpinIsFree()) co_return co_await celebration.CoLetDialogsOpen(false);
  if (levelUps_.HasPending()) co_await services_.Get<ui::Interruptions>().CoWaitForFreeScreen();
  co_await CoShowWhatHasWaited();
  // Comes after the level-ups and the hook, so dialogs held back for the spin don't open in
  // between.
  celebration.Finish();
  if (!hasTutorial && !autoPlay_.PlaysAutomatically()) tutorial_.ShowSecondSpinTutorialIfNeeded();
}

Task<> SpinLoop::CoShowWhatHasWaited() {
  co_await levelUps_.CoShowPending();
  if (!NextSpinIsFree()) co_await services_.Get<SlotHooks>().beforePaidSpin.Dispatch();
}

SpinLoop::Next SpinLoop::ContinueAfterResult() {
  const Next next = Continue();
  if (next == Next::Nothing) services_.Get<WinningCombinationsController>().CycleWinningCombinationsForLastSpin();
  return next;
}

SpinLoop::Next SpinLoop::Continue() {
  const Next next = ChooseNext();
  if (next == Next::Nothing && services_.Get<games::IBetModel>().CanRaiseBet()) tutorial_.ShowTutorialIfNeeded();
  return next;
}

// The order sets the priority. A cascade is finished first, then free spins are played, and
// automatic play resumes after them: with it on and free spins left, the state is
// `WaitingForFreeSpin`. `WaitingForInput` alone gives `Nothing`.
SpinLoop::Next SpinLoop::ChooseNext() {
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

// `CoSpinFinished` updates the model after the spin, so until then the answer still describes the
// spin that is running.
bool SpinLoop::NextSpinIsFree() const { return freeSpinsModel_.CurrentState().NextSpinIsFree(); }

}  // namespace velkor::slots
