/*
 * Builds HUD items from templates or existing objects, gives them hidden and visible positions,
 * and registers them with the sub view. Initialize comes first, since the add methods use its sub
 * view and layout. They go through Place for the object, its tap handler and its HUDItem, and
 * ShowSideBar then drives both lists together.
 */
#include "ui/hud/meta_sidebar_controller.h"

#include "engine/templates/templates.h"
#include "ui/hud/i_main_view.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::ui {
namespace {

constexpr float kSideHidingX = 150, kSideVisibleX = -140, kSideZ = -150;
constexpr Vector3 kTopHiding{0, 400, -10}, kTopVisible{0, -227, -10};

}  // namespace

void MetaSidebarController::Initialize(ISubViewController& subView, float startingY, float spacing) {
  subView_ = &subView;
  startY_ = startingY;
  spacing_ = spacing;
  sideItems_.clear();
  topItems_.clear();
}

GameObject& MetaSidebarController::AddSideItem(Item item, std::string itemName, Pressed pressed) {
  // The count is read before the new item joins the list, so the third item gets row 2: with the
  // default layout, y = -355 - 300 * 2 = -955.
  GameObject& object =
      AddSideItemToIndex(item, static_cast<int>(sideItems_.size()), std::move(itemName), std::move(pressed));
  sideItems_.back()->Hide();
  return object;
}

GameObject& MetaSidebarController::AddSideItemToIndex(Item item, int index, std::string itemName, Pressed pressed) {
  const float y = startY_ - spacing_ * static_cast<float>(index);
  const Vector3 hiding{kSideHidingX, y, kSideZ};
  HUDItem& placed = Place(item, std::move(itemName), std::move(pressed), AnchorLocation::UpperRight, hiding);
  // Showing and hiding share one point, so an item enters from where it left; only x differs in
  // the visible position.
  placed.SetPositions({.showing = hiding, .hiding = hiding, .visible = {kSideVisibleX, y, kSideZ}});
  subView_->AddSubViewHudItem(placed);
  return sideItems_.emplace_back(placed)->Object();
}

GameObject& MetaSidebarController::AddTopItem(Item item, std::string itemName, Pressed pressed, Vector3 visiblePos) {
  HUDItem& placed = Place(item, std::move(itemName), std::move(pressed), AnchorLocation::UpperCenter, kTopHiding);
  placed.Object().SetActive(true);
  placed.SetPositions(
      {.showing = kTopHiding, .hiding = kTopHiding, .visible = visiblePos == Vector3() ? kTopVisible : visiblePos});
  placed.Hide();
  subView_->AddSubViewHudItem(placed);
  return topItems_.emplace_back(placed)->Object();
}

HUDItem& MetaSidebarController::Place(Item item, std::string itemName, Pressed pressed, AnchorLocation anchor,
                                      Vector3 offset) {
  GameObject* object = nullptr;
  if (const auto* prefab = std::get_if<const Template*>(&item)) {
    // With the game's services, and for no longer than the game lasts.
    object = &hud_->AnchorGameObject(GetScene().Instantiate(**prefab, &Object()), anchor);
    // The Ref turns null if the object goes earlier, so the end of the subscription destroys only
    // what still exists. Objects passed in directly get no such subscription.
    Keep(Subscription([instance = Ref(object)] {
      if (instance) instance->Destroy();
    }));
  } else {
    object = std::get<GameObject*>(item);
  }
  object->SetLocalPosition(offset);
  object->SetName(std::move(itemName));
  // Without a BaseButton or a handler nothing is connected, but the item is still placed.
  if (auto* button = object->GetComponent<BaseButton>(); button && pressed) {
    Keep(button->ButtonPressedEvent().AddListener(std::move(pressed)));
  }
  return object->GetOrAddComponent<HUDItem>();
}

void MetaSidebarController::ShowSideBar(bool show) {
  for (const auto* items : {&sideItems_, &topItems_}) {
    for (const Ref<HUDItem>& item : *items) {
      // An item may have been destroyed since it was added; its entry stays in the list as a null
      // Ref.
      if (!item) continue;
      if (show) {
        item->Show();
      } else {
        item->Hide();
      }
    }
  }
}

}  // namespace velkor::ui
