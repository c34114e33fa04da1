#pragma once

#include "engine/scene/anchor_location.h"
#include "engine/scene/component.h"
#include "ui/forward.h"
#include "ui/viewport/hud_item.h"

#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

namespace velkor::ui {

/// Places the HUD elements of meta features over a game: side items in a column along the right edge, and top items
/// that drop in at the top centre. They slide in and out with the sub view's own HUD items.
class MetaSidebarController final : public Component {
 public:
  /// A template to instantiate at the screen's edge, or an object that stays below its parent.
  using Item = std::variant<const Template*, GameObject*>;
  using Pressed = std::function<void()>;

  void Inject(IMainView& hud) { hud_ = &hud; }
  /// Before any item is added.
  void Initialize(ISubViewController& subView, float startingY = -355, float spacing = 300);

  /// Below the others, and hidden.
  GameObject& AddSideItem(Item item, std::string itemName, Pressed pressed = {});
  /// In that row, and shown or hidden as it is.
  GameObject& AddSideItemToIndex(Item item, int index, std::string itemName, Pressed pressed = {});
  /// Hidden. A zero `visiblePos` stands for the usual place.
  GameObject& AddTopItem(Item item, std::string itemName, Pressed pressed = {}, Vector3 visiblePos = {});
  void ShowSideBar(bool show);

  /// Of the first side item that has such a component; null when none has.
  template <class T>
  T* GetSideItem() const {
    for (const Ref<HUDItem>& item : sideItems_) {
      if (T* found = item ? item->GetComponent<T>() : nullptr) return found;
    }
    return nullptr;
  }

 private:
  HUDItem& Place(Item item, std::string itemName, Pressed pressed, AnchorLocation anchor, Vector3 offset);

  IMainView* hud_ = nullptr;
  ISubViewController* subView_ = nullptr;
  float startY_ = 0, spacing_ = 0;
  std::vector<Ref<HUDItem>> sideItems_, topItems_;
};

}  // namespace velkor::ui
