/*
 * Colours each vertex by where it lies between the edges of the mesh's bounds. SetGradient does
 * the painting for creation, refresh and fades alike, and records the colours so that a later fade
 * can start from them.
 */
#include "ui/widgets/gradient_controller.h"

#include "engine/draw/mesh_renderer.h"
#include "engine/templates/fields.h"

namespace velkor::ui {

void Describe(Fields& f, ColorGradient& colors) { f("StartColor", colors.start)("EndColor", colors.end); }

void GradientController::OnCreated() {
  if (isPainted_) return;  // by a parent, which is created first
  current_ = default_;
  if (setsOnAwake_) RefreshGradient();
}

void GradientController::SetGradient(GradientDirection direction, ColorGradient colors, bool overrideDefault) {
  using enum GradientDirection;
  auto* renderer = GetComponent<MeshRenderer>();
  if (!renderer || renderer->GetMesh().vertices.empty()) return;
  if (overrideDefault) default_ = colors;
  current_ = colors;
  isPainted_ = true;

  const Bounds bounds = renderer->LocalBounds();
  const bool isVertical = direction == TopToBottom || direction == BottomToTop;
  // In the other two directions the blend is reversed: with TopToBottom the lowest vertices have t
  // = 0 and get the end colour.
  const bool startsLow = direction == BottomToTop || direction == RightToLeft;
  const float extent = isVertical ? bounds.Size().y : bounds.Size().x;
  Mesh& mesh = renderer->GetMesh();
  mesh.colors.clear();
  for (Vector3 vertex : mesh.vertices) {
    const Vector3 offset = vertex - bounds.low;
    // A mesh without extent in this direction would divide by zero; all of it gets t = 0.
    const float t = extent > 0 ? (isVertical ? offset.y : offset.x) / extent : 0;
    mesh.colors.push_back(startsLow ? Lerp(colors.start, colors.end, t) : Lerp(colors.end, colors.start, t));
  }
}

void GradientController::SwitchToGradient(ColorGradient target, float seconds) {
  // Two fades at once would paint over each other.
  fade_.Stop();
  // The start colours are copied, since each step of the fade overwrites `current_`.
  const auto paint = [this, from = current_, target](float t) {
    const ColorGradient between{Lerp(from.start, target.start, t), Lerp(from.end, target.end, t)};
    SetGradient(direction_, t < 1 ? between : target, false);
  };
  fade_ = Tween(Object(), seconds, Ease::Linear).Value<float>(0, 1, paint).Start();
}

void Describe(Fields& f, GradientController& gradient) {
  f("SetOnAwake", gradient.setsOnAwake_)("Direction", gradient.direction_);
  Describe(f, gradient.default_);
}

}  // namespace velkor::ui
