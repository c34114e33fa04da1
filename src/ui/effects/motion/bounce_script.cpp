/*
 * Runs one bounce at a time on the component's object. `Bounce` drops calls that come too soon and
 * stops the running task before it starts the next, so the old task's `restore` puts back layer,
 * scale and position before the new one reads them as its resting state.
 */
#include "ui/effects/motion/bounce_script.h"

#include "engine/scene/scene.h"

namespace velkor::ui {
namespace {

constexpr double kMinimumInterval = 0.5, kScaleSeconds = 0.2;

}  // namespace

void BounceScript::Bounce(RenderLayer newLayer, float scale, Vector3 offset, float shownTime) {
  const double now = GetScene().Clock().Time();
  // A dropped call leaves `lastStart_` alone: with calls at 0, 0.3 and 0.6 seconds, the third one
  // bounces.
  if (lastStart_ && now - *lastStart_ <= kMinimumInterval) return;
  lastStart_ = now;
  bouncing_.Stop();
  bouncing_ = StartTask(CoBounce(newLayer, scale, offset, shownTime));
}

Task<> BounceScript::CoBounce(RenderLayer newLayer, float scale, Vector3 offset, float shownTime) {
  const Vector3 restingScale = Object().LocalScale();
  // Also when the bounce is cut short.
  const Subscription restore([object = Ref(Object()), layer = Object().Layer(), restingScale, offset] {
    if (!object) return;
    object->SetLayerRecursively(layer);
    object->SetLocalScale(restingScale);
    // Takes the offset away instead of writing back a saved position, which keeps any other
    // movement made meanwhile.
    object->SetLocalPosition(object->LocalPosition() - offset);
  });
  Object().SetLayerRecursively(newLayer);
  Object().SetLocalPosition(Object().LocalPosition() + offset);
  co_await Tween(Object(), kScaleSeconds, Ease::Linear)
      .ScaleTo(restingScale * scale)
      .Then(kScaleSeconds, Ease::Linear)
      .ScaleTo(restingScale);
  co_await Seconds(shownTime);
}

}  // namespace velkor::ui
