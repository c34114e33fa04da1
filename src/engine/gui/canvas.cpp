/*
 * Numbers the renderers below the canvas in tree order, so that they sort within it. This happens
 * late in the frame, and only after the tree's version has changed; disabling the canvas releases
 * them again.
 */
#include "engine/gui/canvas.h"

#include "engine/draw/drawing.h"
#include "engine/gui/anchored_rectangle.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

namespace velkor {

Bounds Canvas::LocalBounds() const {
  const auto* rectangle = GetComponent<AnchoredRectangle>();
  const Rectangle area = rectangle ? rectangle->Area() : Rectangle();
  return {area.Low(), area.High()};
}

void Canvas::OnLateUpdate() {
  if (fillsScreen_) {
    const Screen screen = GetScene().System<Drawing>().GetScreen();
    auto* rectangle = GetComponent<AnchoredRectangle>();
    if (screen != screen_ && rectangle) rectangle->SetSize(screen.Size());
    screen_ = screen;
  }
  if (treeVersion_ == GetScene().TreeVersion()) return;
  treeVersion_ = GetScene().TreeVersion();
  lastPlace_ = 0;
  Sort(Object(), this);
}

void Canvas::OnDisabled() {
  // Back to the initial value, so that a later OnLateUpdate numbers them anew.
  treeVersion_ = 0;
  Sort(Object(), nullptr);
  Renderer::OnDisabled();
}

void Canvas::Sort(const GameObject& object, Canvas* canvas) {
  for (const auto& component : object.Components()) {
    if (component.get() == this) continue;
    // An object's renderers come before its children's: a parent gets 1, its first child 2, that
    // one's child 3 and the second child 4.
    if (auto* renderer = ComponentAs<Renderer>(*component)) renderer->SortWithin(canvas, ++lastPlace_);
  }
  for (const GameObject* child : object.Children()) {
    // An object that is skipped takes everything below it out of this canvas as well.
    if (child->GetComponent<AnchoredRectangle>() && !child->GetComponent<Canvas>()) Sort(*child, canvas);
  }
}

void Describe(Fields& f, Canvas& canvas) {
  Describe(f, static_cast<Renderer&>(canvas));
  f("FillsScreen", canvas.fillsScreen_);
}

}  // namespace velkor
