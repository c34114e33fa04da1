/*
 * Records each renderer's order at creation and adds the offset to that, so repeated calls don't
 * add up; renderers gone since are skipped.
 */
#include "ui/widgets/renderer_sort_order.h"

namespace velkor::ui {

void RendererSortOrder::OnCreated() {
  for (Renderer* renderer : Object().GetComponentsInChildren<Renderer>(true)) {
    orders_.emplace_back(renderer, renderer->SortingOrder());
  }
}

void RendererSortOrder::SetSortingOrder(int offset) {
  for (const auto& [renderer, order] : orders_) {
    if (renderer) renderer->SetSortingOrder(order + offset);
  }
}

}  // namespace velkor::ui
