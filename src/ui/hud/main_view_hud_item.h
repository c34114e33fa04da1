#pragma once

#include "ui/forward.h"
#include "ui/hud/i_main_view.h"
#include "ui/viewport/hud_item.h"

#include <functional>
#include <string>

namespace velkor::ui {

/// An item of the HUD that all screens share. It bounces in, and its button is disabled while the screen is locked.
class MainViewHudItem final : public HUDItem {
 public:
  void Inject(ConfigManager& config, ViewLockerManager& locker);
  /// `parent` is the id of the item that this one moves with, or empty.
  void SetUp(std::string id, std::string parent, MainViewHudItemType type);
  const std::string& Id() const { return id_; }
  const std::string& Parent() const { return parent_; }
  MainViewHudItemType ItemType() const { return type_; }

  /// Its own; of the back button, the one in its child. Null when it has none.
  BaseButton* Button() const;
  void OnTap(std::function<void()> handler);
  /// Off while the feature that a tap leads to is missing.
  void SetTappable(bool isTappable);

  void Show() override;

 private:
  void UpdateButton();

  ViewLockerManager* locker_ = nullptr;
  std::string id_, parent_;
  MainViewHudItemType type_ = MainViewHudItemType::GENERIC;
  bool isTappable_ = true;
};

}  // namespace velkor::ui
