#pragma once

#include "engine/scene/game_object.h"
#include "games/forward.h"
#include "ui/viewport/hud_item.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::slots {

/// The column of widgets down the left edge of a game. They slide in and out with the game's HUD.
class GameSidebarController {
 public:
  using Pressed = std::function<void()>;

  INJECT(GameSidebarController(ui::ISubViewController& subView, ui::ViewContainer& views))
      : subView_(subView), views_(views) {}

  /// `startingY` is the first row's offset from the upper left corner.
  void Initialize(float startingY);

  /// A hidden copy of the template in the next row.
  GameObject& AddSideItem(const GameObject& prefab, std::string itemName, Pressed pressed = {});
  /// In that row, which becomes the next one, and shown or hidden as it is.
  GameObject& AddSideItemToIndex(GameObject& target, int index, std::string itemName, Pressed pressed, bool isPrefab);
  /// Its object stays, and so do the other items.
  void RemoveSideItem(ui::HUDItem& item);
  void ShowSideBar(bool show);

  // Of the first item that fits; null when none does.
  GameObject* GetSideItemByName(std::string_view itemName) const;
  template <class T>
  T* GetSideItem() const {
    for (const Ref<ui::HUDItem>& item : sideItems_) {
      if (T* found = item ? item->GetComponent<T>() : nullptr) return found;
    }
    return nullptr;
  }

 private:
  ui::HUDItem& Place(GameObject& object, std::string itemName, Pressed pressed, float hidingZ);

  ui::ISubViewController& subView_;
  ui::ViewContainer& views_;
  float startY_ = 0, nextY_ = 0;
  std::vector<Ref<ui::HUDItem>> sideItems_;
  Subscriptions presses_;
};

}  // namespace velkor::slots
