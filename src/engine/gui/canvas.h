#pragma once

#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"

#include <cstdint>

namespace velkor {

/// Draws all below it that is on anchored rectangles as one: in the order of the tree, at the canvas's place in the
/// drawing order. What hangs below an object without a rectangle sorts on its own, and so does another canvas.
class Canvas final : public Renderer {
 public:
  /// Whether its own rectangle follows the screen's size.
  bool FillsScreen() const { return fillsScreen_; }
  void SetFillsScreen(bool fills) { fillsScreen_ = fills; }

  Bounds LocalBounds() const override;
  void Draw(DrawList&, Paint&) override {}

  void OnCreated() override { OnLateUpdate(); }
  void OnLateUpdate() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Canvas& canvas);
  void Sort(const GameObject& object, Canvas* canvas);

  bool fillsScreen_ = false;
  Screen screen_{0, 0};
  uint32_t treeVersion_ = 0;
  uint32_t lastPlace_ = 0;
};

}  // namespace velkor
