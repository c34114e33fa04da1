/*
 * Dresses a skeleton's parts in the sprites of a named skin, and lets other objects follow its
 * bones. `BoneFollower` looks its bone up by name through the skeleton and then copies the bone's
 * place in `OnLateUpdate`.
 */
#include "engine/animation/skeleton.h"

#include "base/log/log.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/fields.h"

#include <utility>

namespace velkor {

bool Skeleton::SetSkin(std::string_view name) {
  const Sprites* sprites = skins_.Find(name);
  if (!sprites) return false;
  skin_ = name;
  for (const auto& [path, sprite] : *sprites) {
    // A part that is missing or has no renderer costs a warning; the remaining parts still get
    // their sprites, and the skin counts as set.
    const GameObject* part = Object().Find(path);
    auto* renderer = part ? part->GetComponent<SpriteRenderer>() : nullptr;
    if (renderer) {
      renderer->SetSprite(sprite);
    } else {
      Logger::Get("ENGINE").Warn("Skin \"{}\" of {} finds no sprite \"{}\"", name, Object().Path(), path);
    }
  }
  return true;
}

void Describe(Fields& f, Skeleton& skeleton) { f("Skin", skeleton.skin_)("Skins", skeleton.skins_); }

void BoneFollower::Follow(Skeleton& skeleton, std::string bone, bool withRotation, bool withDepth) {
  skeleton_ = skeleton;
  name_ = std::move(bone);
  withRotation_ = withRotation;
  withDepth_ = withDepth;
  // Forgets the former bone; otherwise `OnLateUpdate` would stay with it and never look up the new
  // name.
  bone_ = {};
}

void BoneFollower::OnLateUpdate() {
  // The search is repeated in each late update until a bone is found.
  if (!bone_ && skeleton_) bone_ = skeleton_->FindBone(name_);
  if (!bone_) return;
  Vector3 place = bone_->Position();
  if (!withDepth_) place.z = Object().Position().z;
  Object().SetPosition(place);
  if (withRotation_) Object().SetTurn(bone_->Turn());
}

void Describe(Fields& f, BoneFollower& follower) {
  f("Skeleton", follower.skeleton_)("Bone", follower.name_);
  f("WithRotation", follower.withRotation_)("WithDepth", follower.withDepth_);
}

}  // namespace velkor
