/*
 * Drives the two animators of one die, its body and its face, and picks the sprite on the face.
 * SetContent binds the parts and must run after Inject and before the other calls, which use what
 * it has bound. Triggers and the "Result" parameter go to both animators, so that body and face
 * stay in step.
 */
#include "games/casual/dice/roller_view.h"

#include "base/log/log.h"
#include "base/random.h"
#include "engine/animation/skeleton.h"
#include "engine/templates/fields.h"
#include "ui/widgets/renderer_sort_order.h"

#include <cmath>

namespace velkor::casual {

namespace {
constexpr int kDirections = 8;
constexpr int kNoResult = -1;
}  // namespace

void Describe(Fields& f, SpriteAtlas& atlas) { f("Sprites", atlas.sprites_); }

Shared<Sprite> SpriteAtlas::Find(std::string_view name) const {
  const Shared<Sprite>* sprite = sprites_.Find(name);
  return sprite ? *sprite : Shared<Sprite>();
}

void RollerView::Inject(Random& random, Named<Logger, "OMBRANT"> log) {
  random_ = &random;
  log_ = &static_cast<Logger&>(log);
}

void RollerView::SetContent(GameObject& face, int directionCount) {
  body_ = Object().Require<Animator>();
  face_ = face.Require<Animator>();
  sprite_ = face.Require<SpriteRenderer>("LD_VFX_Dice");
  atlas_ = face.Require<SpriteAtlas>();
  directionCount_ = directionCount;
  // Needs random_, so Inject must have run.
  body_->SetFloat("Random", static_cast<float>(random_->Between(0, 1)));
  SetResultParameter(kNoResult);
  face.AddComponent<BoneFollower>().Follow(Object().Require<Skeleton>(), "DicePosition", true, false);
  Object().AddComponent<ui::RendererSortOrder>();
}

void RollerView::SetFace(std::string_view face) {
  // The upper bound is one less than the count, but at least 1: a count of 7 asks for 1 to 6, a
  // count of 0 for 1 to 1.
  const int direction = random_->Between(1, std::max(1, directionCount_ - 1));
  if (direction > kDirections) {
    log_->Error("Face = {}, it must be between 1 and 6", face);
    return log_->Error("Face Direction = {}, it must be between 1 and 8", direction);
  }
  // Face "3" in direction 5 gives "LD_VFX_DiceFrames_SS_3_5".
  const std::string name = fmt::format("LD_VFX_DiceFrames_SS_{}_{}", face, direction);
  Shared<Sprite> sprite = atlas_->Find(name);
  if (!sprite) return log_->Error("Sprite = {} is not found!", name);
  sprite_->SetSprite(std::move(sprite));
}

void RollerView::RollStart() {
  // Set before the trigger, so that the start already sees it.
  face_->SetBool("Mirror", random_->Between(0, 1) == 1);
  Trigger("Start");
}

void RollerView::Reset() {
  SetResultParameter(kNoResult);
  Trigger("Reset");
}

void RollerView::Trigger(std::string_view name) {
  body_->SetTrigger(name);
  face_->SetTrigger(name);
}

void RollerView::SetResultParameter(int result) {
  // -1 stands for no result yet, beside the 0 and 1 of SetResult.
  body_->SetInteger("Result", result);
  face_->SetInteger("Result", result);
}

void RollerView::OnUpdate() {
  // The sign turns height into order: y = 30 gives -30 and y = -12.6 gives 13, so the lower die
  // has the higher order.
  if (auto* order = GetComponent<ui::RendererSortOrder>())
    order->SetSortingOrder(static_cast<int>(-std::lround(Object().Position().y)));
}

}  // namespace velkor::casual
