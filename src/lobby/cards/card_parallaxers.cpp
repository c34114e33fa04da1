/*
 * Shifts the named layers of a card sideways to give it depth: they follow a drag, return to rest
 * or jiggle. Each layer remembers its rest position and one tween, and every movement stops that
 * tween first so that two never pull at the same object. The two `Initialize` methods differ in
 * where the layers come from, fixed parts or configured views, and must run before there is
 * anything to move.
 */
#include "lobby/cards/card_parallaxers.h"

#include "framework/config_manager.h"
#include "sequencer/params/action_params.h"
#include "ui/effects/motion/tween_effects.h"

namespace velkor::lobby {

namespace {

constexpr float kJiggleDuration = 0.333f, kCardJiggleOffset = 20, kItemJiggleOffset = 30;

// A direction of 0 counts as positive.
Vector3 JiggleOffset(float direction, float distance) { return {direction < 0 ? -distance : distance, 0}; }

}  // namespace

void LayerParallaxer::SetLayer(const std::string& name, GameObject& object, float maxOffset, float parallaxFactor) {
  // The present position becomes the rest position, so call this while the object is in place. A
  // name that is already used is replaced.
  layers_[name] = {object, object.LocalPosition(), maxOffset, parallaxFactor};
}

void LayerParallaxer::DoParallax(Vector2 dragOffset) {
  for (auto& [name, layer] : layers_) {
    // The object may be gone by now, and a factor of 0 would divide by zero.
    if (!layer.object || layer.parallaxFactor == 0) continue;
    layer.tween.Stop();
    // Layers move against the drag, up to `maxOffset`. With a factor of 300 and a maximum of 40, a
    // drag of -150 gives a share of 0.5 and a shift of 20; from -300 on it stays at 40.
    const float share = std::clamp(-dragOffset.x / layer.parallaxFactor, -1.f, 1.f);
    // Measured from rest rather than from the present position, so repeated calls during a drag
    // don't add up.
    layer.object->SetLocalPosition(layer.rest + Vector3(share * layer.maxOffset, 0));
  }
}

void LayerParallaxer::UndoParallax(float duration) {
  for (auto& [name, layer] : layers_) {
    if (!layer.object) continue;
    layer.tween.Stop();
    // Without a positive duration the layer snaps back at once.
    if (duration > 0) {
      layer.tween = Tween(*layer.object, duration).MoveTo(layer.rest).Start();
    } else {
      layer.object->SetLocalPosition(layer.rest);
    }
  }
}

void LayerParallaxer::JiggleLayers(float direction, float durationFactor, float duration) {
  // The factor scales the distance too: 0.5 gives an offset of 15.
  const Vector3 offset = JiggleOffset(direction, durationFactor * kItemJiggleOffset);
  for (auto& [name, layer] : layers_) {
    if (!layer.object) continue;
    layer.tween.Stop();
    Vector3 target = layer.object->LocalPosition();
    // Aims at the resting x, since a drag or an interrupted jiggle may have left the layer
    // displaced; the other coordinates stay as they are.
    target.x = layer.rest.x;
    layer.tween = ui::TweenEffects::JiggleTransform(*layer.object, target, offset, duration, Ease::ExpoIn, 0.03f);
  }
}

void GameCardParallaxer::Initialize(GameObject* foreground, GameObject* logo, GameObject* extras) {
  for (const auto& [name, object] : {std::pair{"foreground", foreground}, {"logo", logo}, {"extras", extras}}) {
    // Parts that the card lacks are passed as null and get no layer.
    if (object) SetLayer(name, *object, 40, 300);
  }
}

void GameCardParallaxer::DoJiggleParallax(float direction, float durationFactor) {
  const float duration = config_->Config().MasterAnimationTuner(durationFactor * kJiggleDuration);
  const Vector3 offset = JiggleOffset(direction, durationFactor * kCardJiggleOffset);
  // Completed rather than stopped: the card has no stored rest position, so the next line would
  // otherwise take a position from the middle of a jiggle as its target.
  jiggle_.Complete();
  jiggle_ = ui::TweenEffects::JiggleTransform(Object(), Object().LocalPosition(), offset, duration, Ease::ExpoIn, 0);
  // The layers get the tuned duration as well, so they keep time with the card.
  JiggleLayers(direction, durationFactor, duration);
}

void QuorrinParallaxer::Initialize(std::span<const ParallaxConfig> configs) {
  for (const ParallaxConfig& config : configs) {
    // The view item both finds the object and names its layer, so a later entry for the same item
    // replaces the earlier one.
    GameObject& view = sequencer::TargetGameObject(views_, config.viewItem).Get();
    SetLayer(config.viewItem, view, config.maxOffset, config.parallaxFactor);
  }
}

void QuorrinParallaxer::DoJiggleParallax(float direction, float durationFactor) {
  JiggleLayers(direction, durationFactor, durationFactor * kJiggleDuration);
}

}  // namespace velkor::lobby
