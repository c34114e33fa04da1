/*
 * Picks the tutorials for an opened screen and finds the objects they point at.
 * CheckTutorialStates takes the screen's events, lets through those whose first-time key is still
 * unused and runs them; GetTutorialGameObject then turns a target name into an object. A separate
 * listener offers the benefits dialog when the loyalty animation has finished.
 */
#include "onboarding/tutorial/dm_tutorial_manager.h"

#include "base/log/log.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "player/player_progress_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::onboarding {
namespace {

// Some events have keys of their own; others get a prefix, so "MaxBet" becomes
// "FIRST_TIME_MaxBet". A changed key makes the tutorial count as new again.
std::string GetDMPrefsKey(const std::string& eventName) {
  if (eventName == "BasicDice") return "firstTimeInDiceGame";
  if (eventName == "ShroudHomeGameCard") return "firstTimeInMainLobby";
  if (eventName == "ShroudGameCard") return "firstTimeInGamesLobby";
  return "FIRST_TIME_" + eventName;
}

}  // namespace

DMTutorialManager::DMTutorialManager(Dependencies services)
    : TutorialManager(services),
      services_(services),
      loyaltyFlyComplete_(
          services.Get<EventManager>().loyaltyDooberFlyCompleteSignal.AddListener([this] { OnLoyaltyFlyComplete(); })) {
}

void DMTutorialManager::ShowSecondSpinTutorialIfNeeded() {
  if (TakeSpinHint()) Run(kSpinHintEvent);
}

// Returns null for an unknown name, and for a known one whose object can't be found.
GameObject* DMTutorialManager::GetTutorialGameObject(std::string_view targetId, const TutorialContext&) {
  if (targetId == "SpinButton") return targets_.InSlot(targets_.SpinButton());
  if (targetId == "HomeGameCard" || targetId == "GameCard") return targets_.FirstCard();
  if (targetId == "DiceRollButton") return targets_.DiceRollButton();
  if (targetId == "MaxBetButton" || targetId == "AutoSpinButton") return targets_.InSlot(targets_.UnlockedItem());
  log_.Error("Config TargetId [{}] not found for Game Object", targetId);
  return nullptr;
}

void DMTutorialManager::CheckTutorialStates(const sequencer::EventAction& screen) {
  // Leaves before TakeFirstTime, so players above level one don't use up the lobby keys.
  if ((screen.systemType == "Home" || screen.systemType == "Games") && !PlayerIsLevelOne()) return;
  for (const std::string& name : GetEventsOf(screen)) {
    if (!TakeFirstTime(GetDMPrefsKey(name))) continue;
    log_.Debug("Tutorial: {}", name);
    Run(name);
  }
}

/// The first one uses up the offer, at whatever level.
void DMTutorialManager::OnLoyaltyFlyComplete() {
  // TakeFirstTime has to stand first: behind the other conditions, it would be skipped for low
  // levels and signed-in players. At level 3 the offer is used up unseen; at level 4 a guest gets
  // the dialog.
  if (!TakeFirstTime("firstTimeInSessionFacebookSync") || progress_.CurrentLevel() <= 3 || IsSignedIn()) return;
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::Unasked(ui::DialogPriority::NONE), ui::MainDialogBundle(services_.Get<ConfigManager>().Config()),
      std::string(kBenefitsDialog), {}, [] {});
}

}  // namespace velkor::onboarding
