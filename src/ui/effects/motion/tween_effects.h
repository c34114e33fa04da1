#pragma once

#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"

namespace velkor::ui {

/// Stock movements. Positions are local; each function returns the tween that it started.
namespace TweenEffects {

struct Bounce {
  Vector3 offset;
  float moveDuration = 0, bounceDuration = 0;
  Ease moveEase = Ease::Linear, bounceOutEase = Ease::Linear, bounceInEase = Ease::Linear;
};

/// Moves past the target by the offset, swings back twice as far, and settles.
Tween BounceTransform(GameObject& object, Vector3 target, const Bounce& bounce);
/// The same, also while game time is stopped.
Tween BounceTransformRealTime(GameObject& object, Vector3 target, const Bounce& bounce);
/// Moves by the offset, then settles on the target in ever smaller swings.
Tween JiggleTransform(GameObject& object, Vector3 target, Vector3 offset, float duration, Ease ease, float delay);
/// Without a duration the alpha is set at once and the returned tween has ended.
Tween SpriteRendererAlphaTween(SpriteRenderer& sprite, float endAlpha, float duration, Ease ease);

void AlphaTo(SpriteRenderer& sprite, float alpha);
/// A linear fade that ignores the time scale.
Task<> CoAlphaTweenTo(Ref<SpriteRenderer> sprite, float alpha, float duration);

}  // namespace TweenEffects

}  // namespace velkor::ui
