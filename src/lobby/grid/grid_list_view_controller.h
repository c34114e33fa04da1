#pragma once

#include "lobby/cards/list_view_element.h"
#include "lobby/forward.h"
#include "lobby/grid/grid_layout.h"

#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace velkor::lobby {

/// The lobby's cells, placed by one scroll offset. Every cell keeps its card; those off the screen are inactive, so a
/// long list costs no more a frame than a short one.
class GridListViewController {
 public:
  using Elements = std::span<const Ref<ListViewElement>>;

  INJECT(GridListViewController(ui::CameraManager& cameras)) : cameras_(cameras) {}

  void Setup(GameObject& parent, GridLayout layout);
  /// Replaces all cells, and ends when each card is built or has failed.
  Task<> CoBuild(ListItems cells);
  GameObject& Parent() const { return *parent_; }
  const GridLayout& Layout() const { return layout_; }
  const std::vector<ListItemData>& Cells() const { return *cells_; }

  /// Call it every frame. In a portrait window the list shrinks, so that it shows the same columns as in landscape; a
  /// wide one shows as many more as fit.
  void FitToScreen();
  float ListScale() const { return parent_->LocalScale().x; }

  float ScrollOffset() const { return offset_; }
  void SetScrollOffset(float offset);
  ReadOnlySignal<>& Scrolled() { return scrolled_; }
  /// Between these two, cards take no input.
  void ScrollStarted() { SetScrolling(true); }
  void ScrollFinished() { SetScrolling(false); }

  Elements GetAllElements() const { return elements_; }
  Elements GetVisibleElements(bool includePadding) const;
  /// The first cell of those and the one after the last.
  std::pair<int, int> VisibleCells(bool includePadding) const;
  /// Moves one cell sideways from its place, for animations.
  void SetSlide(int cell, float distance);

 private:
  void SetScrolling(bool isScrolling);
  void Place(int cell) const;

  ui::CameraManager& cameras_;
  Ref<GameObject> parent_;
  GridLayout layout_;
  int leastColumns_ = 1;  // in view
  ListItems cells_ = std::make_shared<std::vector<ListItemData>>();
  std::vector<Ref<ListViewElement>> elements_;
  std::vector<float> slides_;
  std::pair<int, int> activeCells_;
  Vector2 screenSize_;
  float offset_ = 0;
  bool isScrolling_ = false;
  Signal<> scrolled_;
};

}  // namespace velkor::lobby
