/*
 * Connects the menu's template entries to HUD actions and shows or hides them by availability.
 * Injection supplies the services, creation attaches the tap handlers, and each opening checks
 * again which entries to show. Entries are looked up by name and may be absent. The inbox entry
 * has its own path: it opens the inbox or, where that is disabled, toggles a tooltip that is
 * loaded on first need.
 */
#include "meta/menu/main_menu.h"

#include "config/client_meta_config.h"
#include "engine/templates/templates.h"
#include "meta/menu/menu_alerts.h"
#include "ui/client_config_loader.h"
#include "ui/hud/hud_actions.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/text/tooltip.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventActionPreset;
using sequencer::EventActionSystem;

namespace {

constexpr Vector3 kTooltipPosition{-12, -229, -10};

EventAction MakeAction(EventActionSystem system, std::string systemType = {}) {
  EventAction action;
  action.system = system;
  action.systemType = std::move(systemType);
  return action;
}

// The tap handler and the check in OnOpening both use this action, so an entry's visibility is
// decided by the very action it starts.
EventAction CouponAction() { return MakeAction(EventActionSystem::Coupon); }
EventAction ShareAction() { return MakeAction(EventActionSystem::Social, "NativeShare"); }

}  // namespace

// The handlers and OnOpening use these pointers without a null check, so injection has to come
// before the menu is used.
void MainMenu::Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions,
                      ui::HudActions& actions, ui::SoundManager& sounds, const ui::ClientConfigLoader& documents,
                      Resources& resources, ui::ViewLockerManager& locker, const IDailyGift& dailyGift) {
  SlideOutPanel::Inject(config, raycasts, interruptions);
  actions_ = &actions;
  sounds_ = &sounds;
  documents_ = &documents;
  resources_ = &resources;
  dailyGift_ = &dailyGift;
  // Its button is disabled then, so the player couldn't close it there.
  Keep(locker.LockViewSignal().AddListener([this] { Close(); }));
}

void MainMenu::OnCreated() {
  SlideOutPanel::OnCreated();
  AddInside(Object());
  if (Content()) Content()->SetActive(false);

  OnTap("Coupon", [this] {
    Close();
    actions_->Start(CouponAction());
  });
  // Unlike most entries, this one leaves the menu open.
  OnTap("Share", [this] {
    actions_->Start(ShareAction());
    sounds_->PlaySoundEffect({"main", ui::SoundList::SFX_share_button_click});
  });
  OnTap("Settings", [this] {
    Close();
    actions_->OpenSettingsDialog();
  });
  OnTap("Help", [this] {
    Close();
    actions_->OpenHelpDialog();
  });
  OnTap("DailyGift", [this] {
    Close();
    actions_->Start(sequencer::EventAction(sequencer::EventActionSystem::Pellaq, "OpenPellaqDialog"));
  });
  OnTap("Inbox", [this] { OnInboxButtonPressed(); });
  OnTap("Support", [this] { actions_->Start(EventActionPreset::OpenFaqUrl); });
}

void MainMenu::SetMenuButton(GameObject& button) {
  AddInside(button);
  // Alerts are an optional component; without it the button works but its badge isn't updated from
  // here.
  if (auto* alerts = GetComponent<MenuAlerts>()) {
    alerts->StartAlertUpdateLogic(button.Find("AlertBadge"), FindEntry("DailyGift"), FindEntry("Inbox"));
  }
}

// Availability is read at every opening, so a feature that becomes available later appears the
// next time. "Settings" and "Help" aren't in the list and stay as the template has them.
void MainMenu::OnOpening() {
  const std::pair<std::string_view, bool> entries[] = {
      {"DailyGift", dailyGift_->IsOffered()},
      {"Coupon", actions_->IsAvailable(CouponAction())},
      {"Share", actions_->IsAvailable(ShareAction())},
      {"Inbox", actions_->IsAvailable(EventActionPreset::Inbox)},
      {"Support", actions_->IsAvailable(EventActionPreset::OpenFaqUrl)}};
  for (const auto& [name, isAvailable] : entries) {
    if (GameObject* entry = FindEntry(name)) entry->SetActive(isAvailable);
  }
}

// "Coupon", for example, becomes "Slider/anchor/ui/Coupon". The result is null if the template
// lacks the entry.
GameObject* MainMenu::FindEntry(std::string_view name) const {
  return Object().Find(fmt::format("Slider/anchor/ui/{}", name));
}

// An entry that is absent or has no button is skipped, so OnCreated can name them all. Keep holds
// the subscription for the menu.
void MainMenu::OnTap(std::string_view entry, std::function<void()> handler) {
  const GameObject* object = FindEntry(entry);
  if (auto* button = object ? object->GetComponent<ui::BaseButton>() : nullptr) {
    Keep(button->ButtonPressedEvent().AddListener(std::move(handler)));
  }
}

void MainMenu::OnInboxButtonPressed() {
  if (documents_->ClientMetaConfig().inboxEnabled) {
    actions_->Start(EventActionPreset::Inbox, "MainMenu");
    return Close();  // only now, or what has waited for it would open first
  }

  // With the inbox disabled, the first tap loads the tooltip and shows it, a tap while it shows
  // hides it, and a later tap reuses the same object.
  if (!tooltip_) {
    const Shared<Template> prefab = resources_->Load<Template>("Prefabs/Widgets/InboxTooltip");
    if (prefab) tooltip_ = GetScene().Instantiate(*prefab, FindEntry("Inbox")).GetComponent<ui::Tooltip>();
    // The reference stays empty after a failed load, so the next tap tries again.
    if (!tooltip_) return;
  } else if (tooltip_->IsShowing()) {
    return tooltip_->Hide(true);
  }
  tooltip_->Object().SetLocalPosition(kTooltipPosition);
  tooltip_->SetUpArrow(true);
  tooltip_->QuickShow(1);
}

}  // namespace velkor::meta
