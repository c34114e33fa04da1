#pragma once

#include "base/containers/ordered_map.h"
#include "engine/animation/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "games/forward.h"

#include <string>
#include <string_view>

namespace velkor::casual {

/// Sprites by name, for a die's faces.
class SpriteAtlas final : public Component {
 public:
  /// Null when there is none.
  Shared<Sprite> Find(std::string_view name) const;

 private:
  friend void Describe(Fields& f, SpriteAtlas& atlas);

  OrderedMap<std::string, Shared<Sprite>> sprites_;
};

/// One die, on its body. The face follows the body's bone "DicePosition"; both have an animator.
class RollerView final : public Component {
 public:
  void Inject(Random& random, Named<Logger, "OMBRANT"> log);
  /// Throws when a template lacks a part.
  void SetContent(GameObject& face, int directionCount);

  /// In a random direction. A face without a sprite is logged, and the old one stays.
  void SetFace(std::string_view face);
  void RollStart();
  void SetProgress(int percent) { body_->SetFloat("Progress", static_cast<float>(percent)); }
  void RollStop() { Trigger("Stop"); }
  void SetResult(bool isSelected) { SetResultParameter(isSelected ? 1 : 0); }
  void Reset();

  /// A die that is lower on the screen is drawn in front.
  void OnUpdate() override;

 private:
  void Trigger(std::string_view name);
  void SetResultParameter(int result);

  Random* random_ = nullptr;
  Logger* log_ = nullptr;
  Ref<Animator> body_, face_;
  Ref<SpriteRenderer> sprite_;
  Ref<SpriteAtlas> atlas_;
  int directionCount_ = 0;
};

}  // namespace velkor::casual
