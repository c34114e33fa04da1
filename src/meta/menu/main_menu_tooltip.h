#pragma once

#include "meta/forward.h"
#include "meta/menu/slide_out_panel.h"

namespace velkor::meta {

/// A panel that a button of its template toggles with the message "OnPopTooltip". Any touch closes it.
class MainMenuTooltip final : public SlideOutPanel {
 public:
  MainMenuTooltip();
  void Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions,
              ui::ViewLockerManager& locker);

  void OnPopTooltip() { Toggle(); }
  using SlideOutPanel::ForceOpenState;

  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, MainMenuTooltip& tooltip);
  GameObject* Content() const override { return &Object(); }

  ui::ViewLockerManager* locker_ = nullptr;
  Ref<ui::BaseButton> vipClubButton_;  // disabled while the screen is locked
};

}  // namespace velkor::meta
