/*
 * Builds the objects of one tutorial step around its target: a dark overlay, an optional effect,
 * an optional callout and masks. Things placed by screen position hang on a set of anchors, so
 * these are built before the callout and the masks. Objects registered through Own are shown and
 * hidden by Update and destroyed with the shroud. The overlay starts transparent; CoFade brings it
 * in or out, and CoCloseCallout plays the callout's closing animation.
 */
#include "onboarding/tutorial/shroud.h"

#include "base/log/log.h"
#include "engine/animation/animator.h"
#include "engine/animation/tween.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "ui/viewport/nine_point_anchor.h"

namespace velkor::onboarding {
namespace {

// A missing layer quietly means Dialog; a name that matches nothing means the same but is logged.
RenderLayer LayerOf(const TutorialEventMappingConfig& step) {
  if (!step.shroudLayer) return RenderLayer::Dialog;
  const std::optional<RenderLayer> layer = ParseEnum<RenderLayer>(*step.shroudLayer);
  if (!layer) Logger::Get("TUTORIAL").Error("The shroud layer '{}' matches no defined layer.", *step.shroudLayer);
  return layer.value_or(RenderLayer::Dialog);
}

// The name must match exactly; anything else ends up at the lower right.
AnchorLocation AnchorOf(std::string_view name) {
  for (const AnchorLocation location : EnumValues<AnchorLocation>()) {
    if (EnumName(location) == name) return location;
  }
  return AnchorLocation::LowerRight;
}

void Arrange(GameObject& object, const ShroudDataConfig& config, bool useParentLayer) {
  // Only the parent's rotation in the screen's plane is undone: a card may be in the middle of a flip.
  object.SetLocalRotation(config.rotation - Vector3{0, 0, object.Parent()->Rotation().z});
  // The x scale serves for all three axes, so these objects keep their proportions.
  object.SetLocalScale({config.scale.x, config.scale.x, config.scale.x});
  if (useParentLayer) object.SetLayerRecursively(object.Parent()->Layer());
}

}  // namespace

Shroud::Shroud(const Template& prefab, const ShroudData& data) {
  const TutorialEventMappingConfig& step = data.step;
  // The target must exist and have a parent, which holds the overlay and the anchors.
  GameObject& target = *data.target;
  BuildOverlay(prefab, step, target);
  if (step.effect && data.effectPrefab)
    Arrange(AddToTarget(*data.effectPrefab, target, step.effect->position), *step.effect, step.useParentLayer);
  BuildAnchors(*target.Parent());
  if (step.dialog && data.dialogPrefab) {
    callout_ = step.dialog->anchor ? AddToScreen(*data.dialogPrefab, *step.dialog->anchor, step.dialog->position)
                                   : AddToTarget(*data.dialogPrefab, target, step.dialog->position);
    Arrange(*callout_, *step.dialog, step.useParentLayer);
  }
  for (size_t i = 0; i < data.maskPrefabs.size(); ++i) {
    // A null prefab is skipped, but its index still counts: prefab i belongs to maskTargets[i], so
    // that list must be at least as long.
    if (!data.maskPrefabs[i]) continue;
    const TutorialMaskTargetConfig& config = step.maskTargets[i];
    GameObject& mask = AddToScreen(*data.maskPrefabs[i], config.anchor, config.offset);
    mask.SetLocalScale(config.scale);
    mask.SetName(config.id);
  }
}

void Shroud::BuildOverlay(const Template& prefab, const TutorialEventMappingConfig& step, GameObject& target) {
  // The overlay is the target's sibling, not its child, so the target's own scale and rotation
  // don't affect it.
  GameObject& overlay = Own(target.GetScene().Instantiate(prefab, target.Parent()));
  overlay.SetLocalScale({step.scale.x, step.scale.y, 1});
  overlay.SetPosition(target.Position() + step.offset);
  overlay.SetLayerRecursively(LayerOf(step));
  circle_ = overlay.Require<SpriteRenderer>("circle");
  Color clear = circle_->GetColor();
  // Starts invisible, so that the first fade has no flash before it.
  clear.a = 0;
  circle_->SetColor(clear);

  const std::vector<SpriteRenderer*> sprites = overlay.GetComponentsInChildren<SpriteRenderer>(true);
  // The prefab's first sprite supplies what the step leaves out. Layer and order are read before
  // the loop, which then gives all sprites the same values.
  const SortingLayer layer =
      ParseEnum<SortingLayer>(step.shroudSortingLayer).value_or(sprites.front()->GetSortingLayer());
  const int order = step.shroudOrderInLayer.value_or(sprites.front()->SortingOrder());
  for (SpriteRenderer* sprite : sprites) {
    sprite->SetSortingLayer(layer);
    sprite->SetSortingOrder(order);
  }
}

/// They keep the screen's centre and scale, wherever the parent is.
void Shroud::BuildAnchors(GameObject& parent) {
  // Created without a parent and placed first, then attached, so that the position is set in world
  // space.
  GameObject& object = Own(parent.GetScene().Create("TutorialAnchors", nullptr, parent.GetServices()));
  object.SetPosition({0, 0, parent.Position().z});
  object.SetParent(&parent);
  anchors_ = object.AddComponent<ui::CameraNinePointAnchor>();
  anchors_->CreateAnchors();
}

// Needs BuildAnchors to have run. The result isn't passed to Own; it depends on the anchors'
// object, which is.
GameObject& Shroud::AddToScreen(const Template& prefab, std::string_view anchor, Vector3 offset) {
  return anchors_->AnchorPrefab(prefab, AnchorOf(anchor), offset);
}

GameObject& Shroud::AddToTarget(const Template& prefab, GameObject& target, Vector3 position) {
  GameObject& object = Own(target.GetScene().Instantiate(prefab, &target));
  // Relative to the target, so the object moves along with it.
  object.SetLocalPosition(position);
  return object;
}

GameObject& Shroud::Own(GameObject& object) {
  objects_.emplace_back(object);
  // The reference is checked because the object may be gone already, for example an effect that
  // was destroyed together with its target.
  ownedObjects_ += Subscription([owned = Ref(object)] {
    if (owned) owned->Destroy();
  });
  return object;
}

void Shroud::Update(bool isVisible) const {
  // Puts the anchors back to the screen's centre in case the parent has moved, keeping their
  // depth.
  if (anchors_) anchors_->Object().SetPosition({0, 0, anchors_->Object().Position().z});
  for (const Ref<GameObject>& object : objects_) {
    if (object) object->SetActive(isVisible);
  }
}

Task<> Shroud::CoFade(float alpha, double seconds) {
  if (!circle_) co_return;
  Color color = circle_->GetColor();
  color.a = alpha;
  // Unscaled time lets the fade finish while the game is paused.
  co_await Tween(circle_->Object(), seconds, Ease::Linear).ColorTo(*circle_, color).Unscaled();
}

Task<> Shroud::CoCloseCallout() {
  constexpr double kLongestClose = 3;  // game time may be paused
  const Ref<Animator> animator = callout_ ? callout_->GetComponent<Animator>() : nullptr;
  // A callout without a closing animation needs no wait.
  if (!animator || !animator->HasState("Close")) co_return;
  animator->Play("Close");
  const FrameClock& clock = animator->GetScene().Clock();
  const double deadline = clock.RealTime() + kLongestClose;
  co_await Until([&] {
    // The animator is tested first on each pass, since it can be destroyed during the wait.
    // Otherwise the wait ends when the animation is off, has left the state or is 95% through, or
    // at the deadline: started at real time 10, it gives up at 13.
    return !animator || !animator->IsEnabled() || !animator->IsInState("Close") ||
           animator->NormalizedTime() >= 0.95f || clock.RealTime() >= deadline;
  });
}

}  // namespace velkor::onboarding
