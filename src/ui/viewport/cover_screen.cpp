/*
 * Rescales its object whenever the screen differs from the one last seen.
 */
#include "ui/viewport/cover_screen.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <algorithm>

namespace velkor::ui {

void CoverScreen::OnLateUpdate() {
  const Screen screen = GetScene().System<Drawing>().GetScreen();
  if (screen == std::exchange(screen_, screen)) return;
  const Vector2 visible = screen.Size();
  // The larger ratio covers both sides, and art is never shrunk: 2400 over 1920 gives 1.25.
  const float scale = std::max({1.0f, visible.x / size_.x, visible.y / size_.y});
  Object().SetLocalScale({scale, scale, 1});
}

void Describe(Fields& f, CoverScreen& cover) { f("Size", cover.size_); }

}  // namespace velkor::ui
