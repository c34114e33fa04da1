/*
 * Builds chains of movements and fades on the engine's `Tween`. The two private builders return
 * tweens that haven't started, so that their callers can first take them off game time and then
 * start or await them.
 */
#include "ui/effects/motion/tween_effects.h"

namespace velkor::ui {

namespace TweenEffects {
namespace {

// With a target of 100 and an offset of 10 the object goes to 110, then 80, then 100. The two
// swings share `bounceDuration` equally.
Tween MakeBounce(GameObject& object, Vector3 target, const Bounce& bounce) {
  Tween tween(object, bounce.moveDuration, bounce.moveEase);
  tween.MoveTo(target + bounce.offset);
  tween.Then(bounce.bounceDuration / 2, bounce.bounceOutEase).MoveTo(target - 2 * bounce.offset);
  return tween.Then(bounce.bounceDuration / 2, bounce.bounceInEase).MoveTo(target);
}

Tween MakeFade(SpriteRenderer& sprite, float alpha, float duration, Ease ease) {
  // The tween may outlive the sprite, hence the `Ref`. `AlphaTo` reads the colour at each step, so
  // a change of red, green or blue during the fade survives.
  const auto set = [faded = Ref(sprite)](float now) {
    if (faded) AlphaTo(*faded, now);
  };
  return Tween(sprite.Object(), duration, ease).Value<float>(sprite.GetColor().a, alpha, set);
}

}  // namespace

Tween BounceTransform(GameObject& object, Vector3 target, const Bounce& bounce) {
  return MakeBounce(object, target, bounce).Start();
}

Tween BounceTransformRealTime(GameObject& object, Vector3 target, const Bounce& bounce) {
  return MakeBounce(object, target, bounce).Unscaled().Start();
}

// The first leg starts from the current position, the others are placed around the target. From 0
// with a target of 100 and an offset of 20, the stops are 20, 95, 102 and 100. `duration` is that
// of the first leg alone: 1.2 seconds make legs of 1.2, 0.6, 0.4 and 0.3, so 2.5 in all after the
// delay.
Tween JiggleTransform(GameObject& object, Vector3 target, Vector3 offset, float duration, Ease ease, float delay) {
  Tween tween(object, duration, ease);
  tween.Delay(delay).MoveTo(object.LocalPosition() + offset);
  tween.Then(duration / 2, ease).MoveTo(target - offset / 4);
  tween.Then(duration / 3, ease).MoveTo(target + offset / 10);
  return tween.Then(duration / 4, ease).MoveTo(target).Start();
}

Tween SpriteRendererAlphaTween(SpriteRenderer& sprite, float endAlpha, float duration, Ease ease) {
  if (duration > 0) return MakeFade(sprite, endAlpha, duration, ease).Start();
  AlphaTo(sprite, endAlpha);
  return {};
}

void AlphaTo(SpriteRenderer& sprite, float alpha) {
  Color color = sprite.GetColor();
  color.a = alpha;
  sprite.SetColor(color);
}

Task<> CoAlphaTweenTo(Ref<SpriteRenderer> sprite, float alpha, float duration) {
  // Ends at once if the sprite is gone by the time the task runs.
  if (sprite) co_await MakeFade(*sprite, alpha, duration, Ease::Linear).Unscaled();
}

}  // namespace TweenEffects

}  // namespace velkor::ui
