/*
 * Stacks HUD items in a column whose rows lie 300 apart, and keeps a list of them for showing,
 * hiding and lookup. Both ways of adding an item end in Place, which gives it its positions at
 * height nextY_ and registers it with the sub view. Initialize has to come first, as it sets the
 * row that the others count from.
 */
#include "games/slots/sidebar/game_sidebar_controller.h"

#include "ui/elements/views/view_container.h"
#include "ui/navigation/i_view_controller.h"
#include "ui/widgets/buttons/scaling_button.h"

namespace velkor::slots {

namespace {
constexpr float kHidingX = -150, kHidingZ = -150, kVisibleX = 150, kVisibleZ = -225, kSpacing = 300;
}

void GameSidebarController::Initialize(float startingY) {
  startY_ = nextY_ = startingY;
  sideItems_.clear();
}

GameObject& GameSidebarController::AddSideItem(const GameObject& prefab, std::string itemName, Pressed pressed) {
  GameObject& object = views_.InstantiateAndAnchorPrefab(prefab, AnchorLocation::UpperLeft);
  Place(object, std::move(itemName), std::move(pressed), kHidingZ).Hide();
  // y falls as the column grows: from a start of -355, the second item lies at -655.
  nextY_ -= kSpacing;
  return object;
}

GameObject& GameSidebarController::AddSideItemToIndex(GameObject& target, int index, std::string itemName,
                                                      Pressed pressed, bool isPrefab) {
  GameObject& object = isPrefab ? views_.InstantiateAndAnchorPrefab(target, AnchorLocation::UpperLeft) : target;
  // Counts from the start, not from the last item: with a start of -355, index 2 gives -955.
  nextY_ = startY_ - static_cast<float>(index) * kSpacing;
  return Place(object, std::move(itemName), std::move(pressed), kVisibleZ).Object();
}

ui::HUDItem& GameSidebarController::Place(GameObject& object, std::string itemName, Pressed pressed, float hidingZ) {
  const Vector3 hiding{kHidingX, nextY_, hidingZ};
  object.SetName(std::move(itemName));
  object.SetLocalPosition(hiding);
  auto& item = object.GetOrAddComponent<ui::HUDItem>();
  // Both ends of the slide share nextY_, so the item moves in x and z but keeps its row.
  item.SetPositions({.showing = hiding, .hiding = hiding, .visible = {kVisibleX, nextY_, kVisibleZ}});
  subView_.AddSubViewHudItem(item);
  if (auto* button = object.GetComponent<ui::ScalingButton>(); button && pressed)
    presses_ += button->ButtonPressedEvent().AddListener(std::move(pressed));
  return *sideItems_.emplace_back(item);
}

void GameSidebarController::RemoveSideItem(ui::HUDItem& item) {
  // nextY_ stays as it is, so the gap in the column isn't closed.
  std::erase(sideItems_, Ref(item));
  item.Object().SetLocalPosition({});
  subView_.RemoveSubViewHudItem(item);
  item.Remove();
}

void GameSidebarController::ShowSideBar(bool show) {
  for (const Ref<ui::HUDItem>& item : sideItems_) {
    if (item && show) item->Show();
    if (item && !show) item->Hide();
  }
}

GameObject* GameSidebarController::GetSideItemByName(std::string_view itemName) const {
  for (const Ref<ui::HUDItem>& item : sideItems_) {
    if (item && item->Object().Name() == itemName) return &item->Object();
  }
  return nullptr;
}

}  // namespace velkor::slots
