/*
 * Leads taps either to the action router or to a dialog from an asset bundle. Presets are first
 * looked up as actions, so both forms of Start and DisplayStore end in the same router call.
 * Dialogs bypass the router and go to the dialog factory with a priority of their own.
 */
#include "ui/hud/hud_actions.h"

#include "analytics/events/event_action_context.h"
#include "analytics/i_event_tracker.h"
#include "framework/config_manager.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/level_up_education_dialog.h"

namespace velkor::ui {

using sequencer::EventAction;
using sequencer::EventActionPreset;

HudActions::HudActions(sequencer::IActionRouter& router, const sequencer::PresetEventActionLoader& presets,
                       ILegacyDialogFactory& dialogs, ConfigManager& config, analytics::IEventTracker& tracker,
                       const player::PlayerProgressManager& player)
    : router_(router), presets_(presets), dialogs_(dialogs), config_(config), tracker_(tracker), player_(player) {}

bool HudActions::IsAvailable(EventActionPreset preset) const {
  // The order matters: the action is looked up only once the preset is known to exist.
  return presets_.HasPreset(preset) && IsAvailable(presets_.GetActionFromPreset(preset));
}

bool HudActions::IsAvailable(const EventAction& action) const { return router_.CanStart(action); }

void HudActions::Start(EventActionPreset preset, std::string origin) {
  EventAction action = presets_.GetActionFromPreset(preset);
  // An empty origin leaves the action as the preset configured it.
  Start(origin.empty() ? action : action.WithStringTriggerOrigin(std::move(origin)));
}

void HudActions::Start(const EventAction& action) { router_.StartAction(action); }

void HudActions::DisplayStore(std::string eventTriggeringAgent) {
  EventAction action = presets_.GetActionFromPreset(EventActionPreset::MainPurchaseDialog);
  // The details travel with the action as its triggering context, so that what caused the store to
  // open is known wherever the action is handled.
  analytics::AWSBIEventDetails details;
  details.eventTriggeringAgent = std::move(eventTriggeringAgent);
  action.triggeringContext = std::make_shared<analytics::EventActionContext>(std::move(details));
  Start(action);
}

void HudActions::BuyButtonPressed() {
  DisplayStore("Btn-Buy-A");
  tracker_.TrackingBuyButton();
}

bool HudActions::HasRewardsEducationDialog() const { return config_.Config().edition.hasRewardsEducationDialog; }

void HudActions::OpenRewardsEducationDialog() {
  // Checked here too, so that a caller that didn't ask first opens nothing in an edition without
  // this dialog.
  if (!HasRewardsEducationDialog()) return;
  dialogs_.ShowDialogInAssetBundle(DialogPriority::REWARDS,
                                   config_.Config().bundleRootPath + "/_rewards/_dialogs/share",
                                   "prefabs/RewardEducationDialog");
}

void HudActions::OpenVIPLevelEducationDialog() {
  // The player's figures are read when the callback gets the dialog, not at the tap.
  dialogs_.ShowDialogInAssetBundle(
      DialogPriority::REWARDS, MainDialogBundle(config_.Config()), "LevelUpEducationDialog", [this](Dialog& dialog) {
        auto* education = dialog.GetComponent<LevelUpEducationDialog>();
        // A prefab without the component is left with the content it has.
        if (!education) return;
        const Decimal total = player_.GetLevelInfo().levelIndexPointTotal;
        // Rounded down, so a level never looks complete too early: 1199 of 1200 points give 99,
        // which leaves 1 percent to go, and 450 of 1200 give 37, which leaves 63. A level without
        // a point total counts as done and leaves 0.
        const Decimal percentDone = total > 0 ? (player_.LevelIndexPointBalance() * 100 / total).Floor() : 100;
        education->SetNextLevelNumber(player_.CurrentLevel() + 1);
        // Points beyond the total would give more than 100 percent; the cap keeps the rest from
        // going negative.
        education->SetExperienceToNextLevel(100 - std::min<Decimal>(percentDone, 100));
        education->SetAwards(player_.GetLevelInfo());  // of completing the present one
      });
}

void HudActions::OpenTicketsEducationDialog() {
  dialogs_.ShowDialogInAssetBundle(DialogPriority::REWARDS, MainDialogBundle(config_.Config()),
                                   "TicketEducationDialog");
}

void HudActions::OpenSettingsDialog() {
  dialogs_.ShowDialogInAssetBundle(DialogPriority::SETTINGS, MainDialogBundle(config_.Config()), "SettingsDialog");
}

void HudActions::OpenHelpDialog() {
  // The prefab's name comes from the edition's configuration, unlike the fixed names above.
  dialogs_.ShowDialogInAssetBundle(DialogPriority::WARNING, MainDialogBundle(config_.Config()),
                                   config_.Config().edition.helpDialog);
}

}  // namespace velkor::ui
