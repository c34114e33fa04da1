/*
 * Merges the phase of the spin, free spins, jackpots, locks and open dialogs into what a single
 * button shows. The colour follows `state_` and the label follows `mode_`; the two change
 * independently, through `ChangeState` and `ChangeMode`, which also push the result to the button.
 * `isEnabled_` is pushed along with the colour, while `waitsForPlayer_` overrides both the enabled
 * flag and the label. `CoInit` finds the button and attaches the listeners; after that, calls for
 * the phases and incoming signals drive the same few setters. `CleanUp` ends the tasks and
 * listeners, which hold `this`.
 */
#include "games/slots/machine/spin_button_controller.h"

#include "base/exceptions.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/animation/particle_system.h"
#include "engine/scene/scene.h"
#include "engine/templates/templates.h"
#include "games/core/i_bet_model.h"
#include "games/core/require_view.h"
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/slot_hooks.h"
#include "games/slots/model/slots_locking_model.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "games/slots/reels/stopping/slam_stop_controller.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_sequencer.h"
#include "ui/dialogs/interruptions.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/spin_button.h"

namespace velkor::slots {

namespace {

// Passed to the button for a label without a number of its own.
constexpr int kNoAmount = -1;

std::string KeyOr(const std::string& configured, std::string byDefault) {
  return configured.empty() ? std::move(byDefault) : configured;
}

/// Particles stop emitting and fade out; other animations disappear.
void SwitchAnimation(const Ref<GameObject>& animation, bool isOn) {
  // Both animations are optional, and the idle one is also missing while its bundle loads.
  if (!animation) return;
  const auto particles = animation->GetComponentsInChildren<ParticleSystem>();
  if (particles.empty()) animation->SetActive(isOn);
  for (ParticleSystem* system : particles) system->Settings().isEmitting = isOn;
}

}  // namespace

SpinButtonController::SpinButtonController(Dependencies services, const ISource<BasicSlotsConfig>& config,
                                           const FreeSpinsModel& freeSpins, const TumbleStateModel& tumbles,
                                           const AutomaticPlaysModel& autoPlay, ISlamStopController& slamStop,
                                           IProgressiveSlotsController& jackpots, CoroutineRunner& runner)
    : services_(services),
      config_(config),
      freeSpins_(freeSpins),
      tumbles_(tumbles),
      autoPlay_(autoPlay),
      slamStop_(slamStop),
      jackpots_(jackpots),
      tasks_(runner) {}

// Looks the document up on each call and keeps no pointer to it. What it returns belongs to the
// document.
const SpinButtonConfig& SpinButtonController::Config() const {
  const auto& config = config_.Get().spinButton;
  if (!config) throw ConfigException("The slot's document has no \"SpinButton\".");
  return *config;
}

// Listeners are attached before the wait for the jackpot animation, so that locks and presses
// during the wait are not missed.
Task<> SpinButtonController::CoInit() {
  const auto& views = services_.Get<sequencer::ViewLookup>();
  button_ = games::RequireComponent<ui::SpinButton>(views, Config().gameObjectName);
  ListenToButton();
  ListenToLocks();
  // Started without waiting for it, so a slow bundle doesn't hold up the rest of the set-up.
  if (Config().idlePrefab) tasks_.Start(CoLoadIdleAnimation());
  // Without a reply `progressiveColor_` stays empty, and `GetColor` falls back to the default
  // colour even while a jackpot is active.
  if (const auto animation = co_await jackpots_.CoGetButtonAnimation()) {
    progressiveColor_ = animation->color;
    progressiveAnimation_ = animation->object;
    if (progressiveAnimation_ && button_) {
      progressiveAnimation_->SetParent(&button_->Object(), false);
      progressiveAnimation_->SetLocalPosition(animation->offset);
    }
  }
  isEnabled_ = true;
  UpdateStateByBetTier();
  ChangeMode(Mode::Normal);
}

void SpinButtonController::CleanUp() {
  tasks_.StopAll();
  subscriptions_.Clear();
}

GameObject* SpinButtonController::GetSpinButtonGameObject() const { return button_ ? &button_->Object() : nullptr; }

void SpinButtonController::ListenToButton() {
  // A sequence lives inside the document, so it is handed over with a share of that document,
  // which keeps it alive while the sequencer uses it. Sequences are optional; an absent one plays
  // nothing.
  const auto play = [this](std::string_view event, const std::optional<sequencer::EventSequence>& sequence) {
    if (!sequence) return;
    services_.Get<sequencer::EventSequencer>().DoEvent(
        event, {config_.Share(), &*sequence},
        services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams());
  };
  subscriptions_ += button_->ButtonDownEvent().AddListener([this, play] { play("SpinButtonDown", Config().onDown); });
  subscriptions_ += button_->ButtonUpEvent().AddListener([this, play] { play("SpinButtonUp", Config().onUp); });
  // The sequence is started before the input signal goes out. The signal doesn't depend on it, so
  // a slot without an `onPress` sequence still spins.
  subscriptions_ += button_->ButtonPressedEvent().AddListener([this, play] {
    play("SpinButtonPressed", Config().onPress);
    services_.Get<BasicSlotsSignals>().inputSpinSignal.Dispatch();
  });
}

// The two locks are remembered separately, and releasing one enables the button only if the other
// is off. With both held, unlocking the view clears `isViewLocked_` but the button stays disabled;
// unlocking the slots then enables it.
void SpinButtonController::ListenToLocks() {
  auto& locker = services_.Get<ui::ViewLockerManager>();
  // The whole list of holders is compared: `SlotGame` alone is let through, but `SlotGame`
  // together with another holder locks the button.
  subscriptions_ += locker.LockViewSignal().AddListener([this, &locker] {
    // The slot's own lock leaves the button usable, for stopping the reels and skipping.
    if (locker.Holders() != std::vector{ui::LockerResponsible::SlotGame}) SetViewLocked(true);
  });
  subscriptions_ += locker.UnlockViewSignal().AddListener([this] { SetViewLocked(false); });

  auto& interruptions = services_.Get<ui::Interruptions>();
  subscriptions_ += interruptions.WaitingSignal().AddListener(
      [this, &interruptions] { SetWaitsForPlayer(interruptions.IsWaitingForPlayer()); });

  auto& slots = services_.Get<SlotsLockingModel>();
  subscriptions_ += slots.LockSlotsSignal().AddListener([this] {
    isSlotsLocked_ = true;
    SetEnabled(false);
  });
  subscriptions_ += slots.UnlockSlotsSignal().AddListener([this] {
    isSlotsLocked_ = false;
    SetEnabled(!isViewLocked_);
  });
}

Task<> SpinButtonController::CoLoadIdleAnimation() {
  auto& bundles = services_.Get<config::IAssetBundleLoader>();
  const Shared<Template> prefab = co_await bundles.GetAssetFromBundle<Template>(*Config().idlePrefab);
  // Checked after the wait, because the button may have gone while the bundle was loading.
  if (!prefab || !button_) co_return;
  idleAnimation_ = button_->GetScene().Instantiate(*prefab, &button_->Object());
  idleAnimation_->SetLocalPosition(Config().idleOffset);
  // `SetIsIdle` may have been called during loading, when there was nothing to switch. Applying
  // the remembered flag again brings the new animation into line.
  SetIsIdle(isIdle_);
}

// The spin about to start still counts as remaining here, so one is taken off for the label. With
// 5 remaining the button shows 4; with 1 remaining it gets 0, which selects the label for the last
// spin.
void SpinButtonController::PreSpinStart() {
  const FreeSpinState& current = freeSpins_.CurrentState();
  if (current.NextSpinIsFree()) return ShowFreeSpins(current.freeSpinId, current.freeSpinsRemaining - 1);
  ChangeMode(autoPlay_.PlaysAutomatically() ? Mode::AutoSpinStop : Mode::Stop);
}

// The button stays off between the end of the reels and `WinCelebration`, which turns it on again
// as "Skip". If a tumble follows, the label changes to "Skip" already here.
void SpinButtonController::PreWinCelebration() {
  SetEnabled(false);
  if (tumbles_.IsNextTumbling()) ChangeMode(Mode::Skip);
}

void SpinButtonController::WinCelebration() {
  SetEnabled(true);
  ChangeMode(Mode::Skip);
}

void SpinButtonController::PostWinCelebration() {
  // The spin may end in this very frame. A finger that went down on "Skip" then starts the next one.
  isEnabled_ = false;
  // Pushes whatever `isEnabled_` has become by the end of the frame: true if `SpinFinished` has
  // run by then, otherwise normally still false. The line above changes just the flag, so the
  // button isn't switched off by it at once.
  tasks_.Start(CoShowStateAtEndOfFrame());
  // The label stays on "Skip", since the tumble has a celebration of its own.
  if (tumbles_.IsNextTumbling()) return;
  if (!freeSpins_.NewStates() || freeSpins_.NewStates()->empty()) return ShowPaidMode();
  // A new set and a retrigger are shown by their own celebrations.
  const FreeSpinState &staged = freeSpins_.NewState(), &current = freeSpins_.CurrentState();
  // With 4 spins in the current state and 3 staged under the same id, the 3 is shown at once. With
  // 9 staged it is a retrigger: the button goes back to the count it already had, and the 9 waits
  // for `FreeSpinStarted`.
  if (!staged.IsFinished() && staged.freeSpinId == current.freeSpinId &&
      staged.freeSpinsRemaining <= current.freeSpinsRemaining) {
    ShowFreeSpins(staged.freeSpinId, staged.freeSpinsRemaining);
  } else if (state_ == State::FreeSpin) {
    ChangeMode(Mode::FreeSpin);  // there is nothing left to skip
  }
}

Task<> SpinButtonController::CoShowStateAtEndOfFrame() {
  co_await EndOfFrame();
  ChangeState(state_);
}

// If the next spin is free, the label keeps the count set earlier; resetting it here would show
// the bet between two free spins.
void SpinButtonController::SpinFinished() {
  SetEnabled(true);
  if (!freeSpins_.CurrentState().NextSpinIsFree()) ShowPaidMode();
}

/// The game goes on when the player has closed what is open. Until then a press does just that.
void SpinButtonController::SetWaitsForPlayer(bool waits) {
  // A repeated signal with the same value does nothing. On a change both colour and label are
  // pushed again, as both depend on this flag. `state_` and `mode_` keep their values, so the
  // former look returns when the wait is over.
  if (waits == std::exchange(waitsForPlayer_, waits)) return;
  ChangeState(state_);
  ChangeMode(mode_);
}

void SpinButtonController::FreeSpinStarted() {
  ShowFreeSpins(freeSpins_.CurrentState().freeSpinId, freeSpins_.CurrentState().freeSpinsRemainingView);
}

// `ShowPaidMode` changes the label alone, so the free spin colour has to be replaced first by the
// normal or jackpot one.
void SpinButtonController::FreeSpinEnded() {
  UpdateStateByBetTier();
  tumbles_.IsNextTumbling() ? ChangeMode(Mode::Skip) : ShowPaidMode();
}

void SpinButtonController::OnSpinModeChanged() {
  // During a spin, a celebration or free spins the label goes on saying what a press does.
  if (mode_ == Mode::Normal || mode_ == Mode::AutoSpin) ShowPaidMode();
}

void SpinButtonController::OnBetTierChanged() {
  // `UpdateStateByBetTier` would overwrite `State::FreeSpin` and with it the colour of the running
  // set.
  if (freeSpins_.CurrentState().NextSpinIsFree()) return;
  UpdateStateByBetTier();
  if (mode_ == Mode::Normal) ChangeMode(mode_);  // this label may show the bet
}

// The idle animation gives way to an active jackpot. The flag is stored even when nothing is
// shown, for `CoLoadIdleAnimation` to apply later.
void SpinButtonController::SetIsIdle(bool isIdle) {
  isIdle_ = isIdle;
  SwitchAnimation(idleAnimation_, isIdle && !jackpots_.IsAnyProgressivePoolActive());
}

void SpinButtonController::SetViewLocked(bool isLocked) {
  isViewLocked_ = isLocked;
  SetEnabled(!isViewLocked_ && !isSlotsLocked_);
}

void SpinButtonController::SetEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  ChangeState(state_);
}

// Passing `state_` itself is the way to push a changed `isEnabled_` or `waitsForPlayer_` without
// choosing another colour.
void SpinButtonController::ChangeState(State state) {
  state_ = state;
  if (button_) button_->SetButtonEnabledWithColor(isEnabled_ || waitsForPlayer_, GetColor());
}

void SpinButtonController::ChangeMode(Mode mode) {
  mode_ = mode;
  Decimal amount = kNoAmount;
  if (mode == Mode::Normal) amount = services_.Get<games::IBetModel>().TotalBet();
  // With 3 spins left the button gets the plural key and 3. With none left it gets the key for the
  // last spin and `kNoAmount`.
  if (mode == Mode::FreeSpin && freeSpinsLeft_ > 0) amount = freeSpinsLeft_;
  if (button_) button_->SetUniqueText(GetLabelKey(), amount);
}

// The id and count must be stored before the two calls below: the colour and label look up the
// override by id, and the label also depends on the count.
void SpinButtonController::ShowFreeSpins(const std::string& freeSpinId, int spinsLeft) {
  freeSpinId_ = freeSpinId;
  freeSpinsLeft_ = spinsLeft;
  ChangeState(State::FreeSpin);
  ChangeMode(Mode::FreeSpin);
}

void SpinButtonController::ShowPaidMode() {
  ChangeMode(autoPlay_.PlaysAutomatically() ? Mode::AutoSpin : Mode::Normal);
}

void SpinButtonController::UpdateStateByBetTier() {
  const bool hasJackpot = jackpots_.IsAnyProgressivePoolActive();
  ChangeState(hasJackpot ? State::Jackpot : State::Normal);
  SwitchAnimation(progressiveAnimation_, hasJackpot);
}

// Null when the current set has no override of its own; callers then use the general free spin
// colour and labels.
const SpinModeButtonStateOverride* SpinButtonController::FindOverride() const {
  const auto& overrides = Config().freeSpins;
  const auto found = std::ranges::find(overrides, freeSpinId_, &SpinModeButtonStateOverride::id);
  return found == overrides.end() ? nullptr : &*found;
}

// Being disabled outranks the state, unless the game waits for the player, when the button can be
// pressed and so keeps its active colour.
Color SpinButtonController::GetColor() const {
  if (!isEnabled_ && !waitsForPlayer_) return Config().inactiveColor;
  if (state_ == State::FreeSpin) {
    const SpinModeButtonStateOverride* own = FindOverride();
    return own ? own->activationColor : Config().freeSpinActivationColor;
  }
  return state_ == State::Jackpot && progressiveColor_ ? *progressiveColor_ : Config().defaultActivationColor;
}

std::string SpinButtonController::GetLabelKey() const {
  if (waitsForPlayer_) return "SLOT/SPIN_BUTTON_CONTINUE";
  switch (mode_) {
    case Mode::Normal:
      return KeyOr(Config().normalKey, "SLOT/SPIN_BUTTON_NORMAL");
    case Mode::AutoSpin:
      return KeyOr(Config().autoOnKey, slamStop_.GetSlamStopButtonText());
    case Mode::AutoSpinStop:
      return KeyOr(Config().autoStopKey, slamStop_.GetSlamStopButtonText());
    case Mode::Stop:
      return slamStop_.GetSlamStopButtonText();
    case Mode::Skip:
      return KeyOr(Config().skipKey, "SLOT/SPIN_BUTTON_SKIP");
    case Mode::FreeSpin:
      break;
  }
  const SpinModeButtonStateOverride* own = FindOverride();
  if (freeSpinsLeft_ > 1) return own ? own->pluralKey : "SLOT/SPIN_BUTTON_FREE_SPINS";
  if (freeSpinsLeft_ == 1) return own ? own->singularKey : "SLOT/SPIN_BUTTON_FREE_SPIN";
  return own ? own->lastKey : "SLOT/SPIN_BUTTON_FREE_SPIN_LAST";
}

}  // namespace velkor::slots
