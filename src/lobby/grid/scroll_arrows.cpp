/*
 * Places both arrows anew in each late update and derives their visibility from the list's bounded
 * offset, so no scroll events are needed.
 */
#include "lobby/grid/scroll_arrows.h"

#include "engine/templates/fields.h"
#include "lobby/grid/grid_list_view_controller.h"
#include "ui/viewport/camera_manager.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::lobby {

void ScrollArrows::OnLateUpdate() {
  // Half the visible width in the view's own units: a width of 1920 at a scale of 0.5 gives 1920.
  const float edge = cameras_->MainCamera().VisibleSize().x / 2 / Object().LocalScale().x;
  if (previous_) previous_->SetLocalPosition({margin_ - edge, 0});
  if (next_) next_->SetLocalPosition({edge - margin_, 0});
  const GridLayout& layout = list_->Layout();
  const int index = layout.GetScrollIndexFromOffset(layout.Bound(list_->ScrollOffset()));
  ui::ShowPart(previous_, index > 0);
  ui::ShowPart(next_, index < layout.GetScrollIndexFromOffset(layout.LowScrollBound()));
}

void Describe(Fields& f, ScrollArrows& arrows) {
  f("Previous", arrows.previous_)("Next", arrows.next_)("Margin", arrows.margin_);
}

}  // namespace velkor::lobby
