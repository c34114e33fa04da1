#pragma once

#include "engine/animation/spline.h"
#include "engine/animation/tween.h"
#include "engine/scene/game_object.h"

#include <array>
#include <cstddef>
#include <utility>

namespace velkor::ui::BezierCurve {

/// The point at `t`, which is not clamped, of a curve of any degree: `At(std::array{start, control, end}, 0.5f)`.
template <class Point, size_t kCount>
constexpr Point At(std::array<Point, kCount> points, float t) {
  for (size_t left = kCount - 1; left > 0; --left) {
    for (size_t i = 0; i < left; ++i) points[i] = Lerp(points[i], points[i + 1], t);
  }
  return points[0];
}

/// Moves the target along a cubic curve in world space, from where it is when the task starts.
inline Task<> CoBezierAnimation(Ref<GameObject> target, double duration, Vector3 endPos, Vector3 control1,
                                Vector3 control2, EaseCurve easing = Ease::Linear) {
  if (!target) co_return;
  if (duration > 0) {
    Spline path({target->Position(), control1, control2, endPos});
    co_await Tween(*target, duration, std::move(easing)).MoveAlong(std::move(path), Space::World);
  }
  if (target) target->SetPosition(endPos);
}

}  // namespace velkor::ui::BezierCurve
