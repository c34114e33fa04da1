/*
 * Slides a panel between two fixed positions and ties its VIP club button to the view locker's
 * state.
 */
#include "meta/menu/main_menu_tooltip.h"

#include "engine/templates/fields.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

// Both positions have x at -697, so the panel moves only vertically, 419 units from 250 to -169.
MainMenuTooltip::MainMenuTooltip() {
  closePosition_ = {-697, 250, 0};
  openPosition_ = {-697, -169, 0};
}

void MainMenuTooltip::Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions,
                             ui::ViewLockerManager& locker) {
  SlideOutPanel::Inject(config, raycasts, interruptions);
  locker_ = &locker;
}

void MainMenuTooltip::OnFirstFrame() {
  // One handler serves both signals, because it asks the locker for its state. The button is
  // optional.
  const auto update = [this] {
    if (vipClubButton_) vipClubButton_->SetButtonEnabled(!locker_->IsLocked());
  };
  Keep(locker_->LockViewSignal().AddListener(update));
  Keep(locker_->UnlockViewSignal().AddListener(update));
}

void Describe(Fields& f, MainMenuTooltip& tooltip) {
  Describe(f, static_cast<SlideOutPanel&>(tooltip));
  f("VipClubButton", tooltip.vipClubButton_).Message("OnPopTooltip", &MainMenuTooltip::OnPopTooltip);
}

}  // namespace velkor::meta
