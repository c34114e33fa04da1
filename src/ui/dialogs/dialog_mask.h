#pragma once

#include "engine/draw/clip_rectangle.h"
#include "engine/scene/component.h"

namespace velkor::ui {

/// Hides what a dialog's scrolling content draws outside a window. The window is what this component's object draws.
class DialogMask final : public Component {
 public:
  struct Insets {
    float left = 0, right = 0, top = 0, bottom = 0;
  };
  /// Clips `content` and everything below it, until this component is destroyed.
  void Create(GameObject& content, Insets insets, Vector2 offset = {});

  void OnDestroyed() override;

 private:
  Ref<ClipRectangle> mask_;
};

}  // namespace velkor::ui
