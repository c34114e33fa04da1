/*
 * Creates one element per cell and keeps only those near the screen active. Setup must come before
 * CoBuild, which fills the cells, elements and slides as parallel lists under one index. After
 * that each change of offset or screen size passes through SetScrollOffset, which shows, hides and
 * places elements and then signals the scroll.
 */
#include "lobby/grid/grid_list_view_controller.h"

#include "engine/scene/scene.h"
#include "ui/viewport/camera_manager.h"

namespace velkor::lobby {

void GridListViewController::Setup(GameObject& parent, GridLayout layout) {
  parent_ = parent;
  layout_ = layout;
  // Kept apart from the layout, whose own count FitToScreen overwrites for wide screens.
  leastColumns_ = layout.visibleColumns;
}

Task<> GridListViewController::CoBuild(ListItems cells) {
  for (const Ref<ListViewElement>& old : std::exchange(elements_, {})) {
    if (old) old->Object().Destroy();
  }
  cells_ = std::move(cells);
  layout_.cellCount = static_cast<int>(cells_->size());
  slides_.assign(cells_->size(), 0);
  // The old range refers to elements just replaced, so it must not be used to hide any of the new
  // ones.
  activeCells_ = {};
  for (int cell = 0; cell < layout_.cellCount; ++cell) {
    GameObject& object = parent_->GetScene().Create(fmt::format("ListItem{}", cell), parent_.Get());
    object.SetActive(false);
    auto& element = object.AddComponent<ListViewElement>();
    elements_.emplace_back(element);
    // Cells built during a scroll start disabled, like those already there, until ScrollFinished.
    element.SetCardEnabled(!isScrolling_);
    element.Setup(cell, cells_);
  }
  // An element that no longer exists counts as done, so the wait can't hang on it.
  co_await Until([this] {
    return std::ranges::all_of(elements_, [](const auto& element) { return !element || element->IsBuilt(); });
  });
  SetScrollOffset(layout_.HighScrollBound());
}

void GridListViewController::FitToScreen() {
  const Vector2 screen = cameras_.MainCamera().VisibleSize();
  // This runs every frame, so everything below is done only when the size changes.
  if (std::exchange(screenSize_, screen) == screen) return;
  // A 1080 by 1920 portrait view gives 0.5625; landscape and square views keep 1.
  const float scale = screen.x > 0 && screen.x < screen.y ? screen.x / screen.y : 1;
  parent_->SetLocalScale({scale, scale, 1});
  constexpr float kDesignWidth = 1920;
  const auto columnsIn = [this](float width) { return static_cast<int>(width / layout_.itemSize.x); };
  // Dividing by the scale gives the width in list units. With items 300 wide, a width of 2400
  // holds 8 columns against 6 in the design width, so 2 are added. A narrower screen never goes
  // below the configured count.
  layout_.visibleColumns = leastColumns_ + std::max(columnsIn(screen.x / scale) - columnsIn(kDesignWidth), 0);
  // The low bound depends on the visible columns, so the old offset may now lie outside the range.
  SetScrollOffset(layout_.Bound(offset_));
}

void GridListViewController::SetScrollOffset(float offset) {
  offset_ = offset;
  // One more column than the screen can show, for what is scrolling in.
  const float screenColumns = cameras_.MainCamera().VisibleSize().x / ListScale() / layout_.itemSize.x;
  // Half of the columns that fit beyond the visible ones, for each side. If 6.4 fit and 5 are
  // visible, 0.7 rounds up to 1.
  const int beyond = static_cast<int>(std::ceil((screenColumns - static_cast<float>(layout_.visibleColumns)) / 2));
  const auto [first, end] = layout_.VisibleCells(offset, std::max(beyond, layout_.padding) + 1);
  const auto [oldFirst, oldEnd] = std::exchange(activeCells_, {first, end});
  // Both ranges exclude their end. Only elements that leave the active range are hidden here.
  for (int cell = oldFirst; cell < oldEnd; ++cell) {
    if ((cell < first || cell >= end) && elements_[cell]) elements_[cell]->SetShown(false);
  }
  for (int cell = first; cell < end; ++cell) {
    Place(cell);
    if (elements_[cell]) elements_[cell]->SetShown(true);
  }
  scrolled_.Dispatch();
}

void GridListViewController::Place(int cell) const {
  // The slide is added to the grid position, so scrolling during an animation doesn't cancel it.
  const Vector3 position = layout_.CellPosition(cell, offset_) + Vector3(slides_[cell], 0);
  if (elements_[cell]) elements_[cell]->Object().SetLocalPosition(position);
}

void GridListViewController::SetSlide(int cell, float distance) {
  slides_.at(cell) = distance;
  Place(cell);
}

void GridListViewController::SetScrolling(bool isScrolling) {
  isScrolling_ = isScrolling;
  for (const Ref<ListViewElement>& element : elements_) {
    if (element) element->SetCardEnabled(!isScrolling);
  }
}

std::pair<int, int> GridListViewController::VisibleCells(bool includePadding) const {
  return layout_.VisibleCells(offset_, includePadding ? layout_.padding : 0);
}

GridListViewController::Elements GridListViewController::GetVisibleElements(bool includePadding) const {
  const auto [first, end] = VisibleCells(includePadding);
  return GetAllElements().subspan(first, end - first);
}

}  // namespace velkor::lobby
