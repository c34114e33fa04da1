#pragma once

#include "meta/forward.h"
#include "meta/menu/slide_out_panel.h"
#include "ui/hud/i_main_menu.h"

#include <functional>
#include <string_view>

namespace velkor::meta {

/// The menu behind the HUD's menu button. Its entries are buttons below "Slider/anchor/ui": "DailyGift", "Coupon",
/// "Share", "Settings", "Help", "Inbox" and "Support". The template may have any of them; one whose feature is missing
/// is hidden.
class MainMenu final : public SlideOutPanel, public ui::IMainMenu {
 public:
  void Inject(ConfigManager& config, ui::RaycastManager& raycasts, ui::Interruptions& interruptions,
              ui::HudActions& actions, ui::SoundManager& sounds, const ui::ClientConfigLoader& documents,
              Resources& resources, ui::ViewLockerManager& locker, const IDailyGift& dailyGift);

  void SetMenuButton(GameObject& button) override;
  void OnPopMenu() override { Toggle(); }
  void Reset() override { Close(); }

  void OnCreated() override;

 private:
  GameObject* Content() const override { return Object().Find("Slider"); }
  void OnOpening() override;
  GameObject* FindEntry(std::string_view name) const;
  void OnTap(std::string_view entry, std::function<void()> handler);
  void OnInboxButtonPressed();

  ui::HudActions* actions_ = nullptr;
  ui::SoundManager* sounds_ = nullptr;
  const ui::ClientConfigLoader* documents_ = nullptr;
  Resources* resources_ = nullptr;
  const IDailyGift* dailyGift_ = nullptr;
  Ref<ui::Tooltip> tooltip_;
};

}  // namespace velkor::meta
