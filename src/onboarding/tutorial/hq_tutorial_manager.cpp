/*
 * Runs the tutorials for screens, boosters, collections and the saga, and keeps the interface lock
 * that a survey step can ask for. Screen changes and calls from the game decide which event to
 * run, mostly after a first-time key has been taken; the names in its steps come back through
 * GetTutorialGameObject. The survey's state decides whether a shroud may be closed and whether the
 * lock outlasts it. A new screen or low funds ends the lock whatever the survey says.
 */
#include "onboarding/tutorial/hq_tutorial_manager.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "engine/scene/game_object.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "games/slots/machine/spin_button_controller.h"
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/basic_slots_signals.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/matches_preset.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/interruptions.h"
#include "ui/view_locker_manager.h"

namespace velkor::onboarding {
namespace {

constexpr std::string_view kGachaEvent = "ShroudGachaRollButton", kJourneyEvent = "ShowDialogJourneyWelcome";

// An event without a key of its own gets a prefix: "ShroudX" becomes "FIRST_TIME_ShroudX".
// CheckTutorialStates and DoShowDialogJourneyWelcome both go through here, so they share the
// journey's key.
std::string GetHQPrefsKey(std::string_view eventName) {
  if (eventName == "ShroudSpinButton") return "firstTimeInGameSpin";
  if (eventName == kGachaEvent) return "firstTimeInGachaGame";
  if (eventName == "ShroudFirstCollectionBook") return "firstTimeInCollectionsLobby";
  if (eventName == kJourneyEvent) return "firstTimeInJourney";
  return fmt::format("FIRST_TIME_{}", eventName);
}

}  // namespace

// The listeners and tasks use this object. Their handles are members, and tasks_ is declared last,
// so its coroutines are stopped before the other members go.
HQTutorialManager::HQTutorialManager(Dependencies services)
    : TutorialManager(services),
      services_(services),
      screenLoading_(services.Get<EventManager>().subViewLoadSignal.AddListener([this] {
        // The listener belongs to the slot being left; CheckTutorialStates adds a new one if the
        // next screen is a slot.
        inputSpin_.End();
        Unlock();
      })),
      lowFunds_(services.Get<player::PlayerProgressManager>().LowFundsSignal().AddListener([this](bool) {
        // Goes past the survey check in DeactivateShroud: a player without chips can't make the
        // spin the step waits for.
        shrouds_.Deactivate();
        Unlock();
      })),
      tasks_(services.Get<CoroutineRunner>()) {}

// Screens.

void HQTutorialManager::CheckTutorialStates(const sequencer::EventAction& screen) {
  // At level one the games lobby shows just this, and the screen's own events aren't looked at, so
  // their keys stay unused.
  if (IsGamesLobby(services_.Get<sequencer::PresetEventActionLoader>(), screen) && PlayerIsLevelOne())
    return IsPlayerNew() ? DoSurveyDialog() : Run("ShroudHomeGameCard");
  for (const std::string& name : GetEventsOf(screen)) {
    // Taken before the gacha check, so that a player who already knows it uses up the key as well.
    const bool isFirstTime = TakeFirstTime(GetHQPrefsKey(name));
    if (name == kGachaEvent && KnowsGacha()) return;
    if (isFirstTime) Run(name);
  }
  if (auto* slot = targets_.Find<slots::BasicSlotsSignals>())
    inputSpin_ = slot->inputSpinSignal.AddListener([this] { secondSpinShouldDisplay_ = false; });
}

/// The level that unlocks the capsule draw. If it is open from the start, a level doesn't tell who knows it.
int HQTutorialManager::GachaLevel() const {
  const auto* gacha = FindIf(services_.Get<player::UnlockablesManager>().GetUnlockables().metaFeatures,
                             [](const player::UnlockableItemInfo& feature) { return feature.key == "Gacha"; });
  // Zero means that the feature isn't listed.
  return gacha ? gacha->levelMin : 0;
}

/// A signed-in player beyond its unlock level has met it on another device.
bool HQTutorialManager::KnowsGacha() const {
  // With an unlock level of 5, a signed-in player at level 6 knows it and one at level 5 doesn't.
  // With 1, the answer is no for everybody.
  return GachaLevel() != 1 && progress_.CurrentLevel() > GachaLevel() && IsSignedIn();
}

void HQTutorialManager::DoSurveyDialog() {
  // The flag is set before the event runs, so a second call in this run does nothing, even if no
  // dialog came up.
  if (!std::exchange(survey_.isDialogDone, true)) Run("TutorialSurveyDialog");
}

void HQTutorialManager::OnMissingEvent(std::string_view tutorialEventId) {
  log_.Error("missing tutorial event in TutorialMeta {}", tutorialEventId);
  // Without a shroud there is nothing for the player to complete, so a lock must not wait for one.
  OnShroudFailed();
}

GameObject* HQTutorialManager::GetTutorialGameObject(std::string_view targetId, const TutorialContext& context) {
  if (targetId == "SecondSpinButton") return secondSpinShouldDisplay_ ? targets_.SpinButton() : nullptr;
  if (targetId == "SpinButton") return targets_.SpinButton();
  if (targetId == "HomeGameCard") return targets_.GameCard(survey_.slotGameId);
  if (targetId == "FirstCollectionBookButton") return targets_.FirstCard();
  if (targetId == "SagaWidget") {
    // Only switches the hint on, in a slot; elsewhere the earlier value stays.
    secondSpinShouldDisplay_ |= targets_.IsSlots();
    return targets_.InSlot(context.sagaTasksButton.Get());
  }
  if (targetId == "BoosterHighlightButton") return targets_.InSlot(context.boosterHighlightButton.Get());
  if (targetId == "BoosterTriggerButton") return targets_.InSlot(context.boosterTriggerButton.Get());
  if (targetId == "GachaRollButton") return targets_.GachaDrawButton();
  if (targetId == "BetPlusButton") return targets_.InSlot(targets_.BetPlusButton());
  if (targetId == "MaxBetButton" || targetId == "AutoSpinButton") return targets_.InSlot(targets_.UnlockedItem());
  if (targetId == "Collectible6") return targets_.LastCollectibleHolder();
  log_.Warn("Config TargetId [{}] not found for Game Object", targetId);
  return nullptr;
}

// The interface lock.

void HQTutorialManager::LockInterface(float lockSpinButtonDuration) {
  isLockInterface_ = true;
  // A lock that is still held from an earlier step is kept, not taken again.
  if (!viewLock_) viewLock_ = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::SlotTutorial);
  // The earlier countdown has to stop first, or it would switch the button in the middle of the
  // new one.
  lockingSpinButton_.Stop();
  lockingSpinButton_ = tasks_.Start(CoLockSpinButton(lockSpinButtonDuration));
}

Task<> HQTutorialManager::CoLockSpinButton(float seconds) {
  if (auto* button = targets_.Find<slots::SpinButtonController>()) button->TutorialEnableSpinButton(true);
  co_await RealSeconds(seconds);
  // Looked up again after the wait, as the screen with the button may be gone by then.
  if (auto* button = targets_.Find<slots::SpinButtonController>()) button->TutorialEnableSpinButton(false);
}

void HQTutorialManager::DeactivateShroud() {
  const bool isWaitedFor = services_.Get<ui::Interruptions>().IsWaitingForPlayer();
  // Keeps the shroud only if it locks the interface, the survey is in progress and the game isn't
  // waiting for the player. If one of these fails, it closes.
  if (!isLockInterface_ || !survey_.IsInProgress() || isWaitedFor) ForceDeactiveShroud();
}

void HQTutorialManager::ForceDeactiveShroud() {
  shrouds_.Deactivate();
  // Only the shroud's claim ends here. During the survey viewLock_ stays, so the screen remains
  // locked between two steps.
  isLockInterface_ = false;
  if (!survey_.IsInProgress()) Unlock();
}

void HQTutorialManager::OnShroudFailed() {
  // The lock survives only while an active shroud asks for it and the survey is in progress.
  if (!isLockInterface_ || !shrouds_.IsActive() || !survey_.IsInProgress()) Unlock();
}

/// The end of the screen's lock also frees the spin button.
void HQTutorialManager::Unlock() {
  isLockInterface_ = false;
  lockingSpinButton_.Stop();
  viewLock_.End();
}

// Slots and boosters.

void HQTutorialManager::ShowSecondSpinTutorialIfNeeded() {
  // TakeSpinHint comes last, so the hint isn't used up while the survey's slot is open or the
  // intro isn't done. A finished survey step still counts as the survey here.
  if (!(survey_.isOn && survey_.isInGame) && IsTutorialSlotIntroDone() && TakeSpinHint()) Run(kSpinHintEvent);
}

void HQTutorialManager::DoSlotsBoosterTutorial(ui::IBoosterTutorialTargets& boosters) {
  Run("ShroudBoosterButton", {.boosterHighlightButton = boosters.GetBoosterHighlightTutorialGameObject(),
                              .boosterTriggerButton = boosters.GetBoosterTriggerTutorialGameObject()});
}

void HQTutorialManager::DoSlotsBoosterTriggerTutorial(ui::IBoosterTutorialTargets&) {
  tasks_.Start(CoBoosterTrigger());
}

Task<> HQTutorialManager::CoBoosterTrigger() {
  constexpr double kQuietSeconds = 2.5, kCheckInterval = 0.2;
  const auto& runner = services_.Get<CoroutineRunner>();
  // Checks every 0.2 seconds until 2.5 have passed, so the 13th check, at about 2.6 seconds, is
  // the last.
  for (const double due = runner.Time() + kQuietSeconds; runner.Time() < due;) {
    co_await Seconds(kCheckInterval);
    // Fetched anew on each pass, since the player may have left the slot during the wait.
    const auto* slot = targets_.Find<slots::BasicSlotsModel>();
    if (!slot || !slot->IsIdle() || services_.Get<ui::IDialogQueueManager>().CurrentDialog())
      co_return log_.Info("Spin or open dialogs after triggering BoosterTriggerTutorial, skip this tutorial.");
  }
  Run("ShroudBoosterActivateSpinButton");
}

void HQTutorialManager::DoSlotsBoosterExpiredTutorial(ui::IBoosterTutorialTargets&) {
  // Leaves the key unused. A gacha that unlocks at level 1 is open to everybody and so doesn't
  // hold the tutorial back.
  if (GachaLevel() != 1 && services_.Get<player::UnlockablesManager>().IsOptionalFeatureUnlock("Gacha")) return;
  if (TakeFirstTime("firstTimeBoosterExpired")) Run("ShroudBoosterExpired");
}

void HQTutorialManager::DoBoosterInventoryButtonShroud(GameObject& button) {
  Run("ShroudBoosterInventoryButton", {.forceShroudObject = button});
}

// Collections and the saga.

void HQTutorialManager::DoFinishFirstCollectibleShroud() {
  if (TakeFirstTime("firstTimeFinishFirstCollection", 1)) Run("ShroudFinishFirstCollection");
}

void HQTutorialManager::DoSagaTutorial(GameObject& tasksButton) {
  if (TakeFirstTime(EnumName(PlayerPrefsKey::firstTimeSagaChallengeTutorial), 1))
    Run("ShroudSagaWidget", {.sagaTasksButton = tasksButton});
}

void HQTutorialManager::DoSagaChallengeWildTutorial(GameObject& tasksButton) {
  if (TakeFirstTime(EnumName(PlayerPrefsKey::firstTimeInChallengeWild), 1))
    Run("ShroudSagaChallengeWildWidget", {.sagaTasksButton = tasksButton});
}

void HQTutorialManager::DoSagaChallengeViewMapShroud(GameObject& button) {
  constexpr int kFirstChallengeEnded = 2, kMapPointedOut = 3;
  Run("ShroudSagaChallengeViewMap", {.forceShroudObject = button});
  // Moves the index from 2 to 3 only; at other values the button is shown and the index stays.
  if (prefs_.GetInt(PlayerPrefsKey::saga_challenge_FTUE_Index) == kFirstChallengeEnded)
    prefs_.SetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, kMapPointedOut);
}

void HQTutorialManager::DoShowDialogJourneyWelcome() {
  if (TakeFirstTime(GetHQPrefsKey(kJourneyEvent))) Run(kJourneyEvent);
}

}  // namespace velkor::onboarding
