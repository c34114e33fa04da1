/*
 * Clips content to the window's rendered bounds less the insets, converted through world space
 * into the content's own space.
 */
#include "ui/dialogs/dialog_mask.h"

#include "ui/rendered_bounds.h"

namespace velkor::ui {

void DialogMask::Create(GameObject& content, Insets insets, Vector2 offset) {
  const Bounds window = RenderedBounds(Object());
  const Matrix toContent = content.FromWorld() * Object().ToWorld();
  // The offset moves both edges: 0 to 100 with insets of 10 and offset 5 becomes 15 to 95.
  const Vector3 low = toContent.Point(window.low + Vector3(insets.left + offset.x, insets.bottom + offset.y));
  const Vector3 high = toContent.Point(window.high - Vector3(insets.right - offset.x, insets.top - offset.y));
  mask_ = content.GetOrAddComponent<ClipRectangle>();
  mask_->SetArea({low.x, low.y, high.x - low.x, high.y - low.y});
  mask_->SetLastLayer(SortingLayer::Dialog);  // tooltips may stick out
}

void DialogMask::OnDestroyed() {
  if (mask_) mask_->SetEnabled(false);
}

}  // namespace velkor::ui
