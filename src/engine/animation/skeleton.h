#pragma once

#include "base/containers/ordered_map.h"
#include "engine/draw/sprite.h"
#include "engine/scene/component.h"

#include <string>
#include <string_view>

namespace velkor {

/// A skeletal character. Its bones are the objects below it: an `Animator` moves them, sprites hang on them. Each of
/// its skins gives sprites to the same parts, by path.
class Skeleton final : public Component {
 public:
  /// The object of that name below; null when there is none.
  GameObject* FindBone(std::string_view name) const { return Object().FindDeep(name); }

  const std::string& Skin() const { return skin_; }
  /// An unknown one changes nothing and answers false.
  bool SetSkin(std::string_view name);

  void OnCreated() override { SetSkin(std::string(skin_)); }

 private:
  friend void Describe(Fields& f, Skeleton& skeleton);
  using Sprites = OrderedMap<std::string, Shared<Sprite>>;

  std::string skin_;
  OrderedMap<std::string, Sprites> skins_;
};

/// Keeps its object where a bone is.
class BoneFollower final : public Component {
 public:
  /// Without depth the object keeps its own distance from the viewer.
  void Follow(Skeleton& skeleton, std::string bone, bool withRotation = true, bool withDepth = true);

  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, BoneFollower& follower);

  Ref<Skeleton> skeleton_;
  std::string name_;
  bool withRotation_ = true, withDepth_ = true;
  Ref<GameObject> bone_;
};

}  // namespace velkor
