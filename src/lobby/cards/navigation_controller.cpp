/*
 * Wires the four lobby buttons to their destinations and tells the card's element whether each
 * feature is unlocked. NavigationWidgetButtonCreate must run first, since it stores the buttons
 * and makes the subscriptions that drive the rest. A change in the unlocks leads to SetState, a
 * press to OnFeaturePressed or OnInboxPressed, and the view locker's signals to SetEnabled. The
 * unlock state is read again at each press, so it doesn't depend on what was last raised.
 */
#include "lobby/cards/navigation_controller.h"

#include "engine/templates/templates.h"
#include "player/unlockables_manager.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/client_config_loader.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::lobby {

namespace {

using sequencer::EventParams;

// The features' keys in the unlocks and in the game manifest.
constexpr std::string_view kGacha = "Gacha", kSaga = "Saga", kCollections = "Collections";

}  // namespace

void ElementLobbyNavigationController::NavigationWidgetButtonCreate(Buttons buttons) {
  buttons_ = buttons;
  // Assigned rather than added, so the listeners of an earlier set of buttons are replaced. The
  // ones below are then added to this fresh set.
  subscriptions_ = card_.WatchUnlocks([this] { SetState(); });

  const auto connect = [this](const Ref<ui::BaseButton>& button, auto onPressed) {
    // A widget may lack some of the four buttons, and those are skipped.
    if (button) subscriptions_ += button->ButtonPressedEvent().AddListener(onPressed);
  };
  connect(buttons.saga, [this] { OnFeaturePressed(kSaga); });
  connect(buttons.gacha, [this] { OnFeaturePressed(kGacha); });
  connect(buttons.inbox, [this] { OnInboxPressed(); });
  connect(buttons.collections, [this] { OnFeaturePressed(kCollections); });

  auto& locker = services_.Get<ui::ViewLockerManager>();
  subscriptions_ += locker.LockViewSignal().AddListener([this] { SetEnabled(false); });
  subscriptions_ += locker.UnlockViewSignal().AddListener([this] { SetEnabled(true); });
  // WatchUnlocks reports changes; this call raises the state that holds now.
  SetState();
}

void ElementLobbyNavigationController::SetEnabled(bool isEnabled) const {
  for (const auto& button : {buttons_.saga, buttons_.gacha, buttons_.inbox, buttons_.collections}) {
    if (button) button->SetButtonEnabled(isEnabled);
  }
}

void ElementLobbyNavigationController::SetState() {
  for (const std::string_view name : {kGacha, kSaga, kCollections}) {
    const bool isUnlocked = card_.IsUnlocked(name);
    card_.Raise(isUnlocked ? "WidgetButtonReady" : "WidgetButtonLocked", [&](EventParams& params) {
      params.gameName = name;
      // The level is set only for a locked feature, so a ready one leaves the parameter at its
      // default.
      if (!isUnlocked) params.unlockLevel = card_.GetUnlockLevel(name);
    });
  }
}

void ElementLobbyNavigationController::OnFeaturePressed(std::string_view name) {
  if (!card_.IsUnlocked(name)) {
    return card_.Raise("WidgetButtonLockPressed", [&](EventParams& params) {
      params.gameName = name;
      params.unlockLevel = card_.GetUnlockLevel(name, player::UnlockablesManager::kNeverUnlocked);
    });
  }
  const auto feature = services_.Get<sequencer::GameManifestModel>().GetFromGameName(name);
  // The network is asked for last, so a feature without an action ends here without involving
  // RequireNetwork.
  if (!feature || !feature->eventAction || !card_.RequireNetwork()) return;
  const auto action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*feature->eventAction);
  // Only the capsule draw opens with its action unchanged; the saga and the collections carry
  // "mainlobby" as the trigger's origin.
  card_.Open(name == kGacha ? action : action.WithStringTriggerOrigin("mainlobby"));
}

void ElementLobbyNavigationController::OnInboxPressed() {
  if (!services_.Get<ui::ClientConfigLoader>().ClientMetaConfig().inboxEnabled) return ToggleInboxTooltip();
  if (!card_.RequireNetwork()) return;
  const auto inbox =
      services_.Get<sequencer::PresetEventActionLoader>().GetActionFromPreset(sequencer::EventActionPreset::Inbox);
  services_.Get<sequencer::IActionRouter>().StartAction(inbox.WithStringTriggerOrigin("LobbyNavigation"));
}

void ElementLobbyNavigationController::ToggleInboxTooltip() {
  // The tooltip is created at the first press as a child of the inbox button, then kept and
  // toggled. The button exists here, because only its own press leads to this method.
  if (!tooltip_) {
    const Shared<Template> original = services_.Get<Resources>().Load<Template>("Prefabs/Widgets/InboxTooltip");
    if (!original) return;
    GameObject& button = buttons_.inbox->Object();
    tooltip_ = button.GetScene().Instantiate(*original, &button).GetComponent<ui::Tooltip>();
    if (!tooltip_) return;
  }
  if (tooltip_->IsShowing()) return tooltip_->Hide();
  tooltip_->Object().SetLocalPosition({-47, 40, -10});
  tooltip_->SetUpArrow(false);
  tooltip_->QuickShow(1);
}

}  // namespace velkor::lobby
