#include "ui/viewport/portrait_place.h"

#include "engine/draw/drawing.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <utility>

namespace velkor::ui {

void PortraitPlace::OnCreated() {
  landscapePosition_ = Object().LocalPosition();
  landscapeScale_ = Object().LocalScale();
  if (const auto* sprite = GetComponent<SpriteRenderer>()) landscapeSpriteSize_ = sprite->Size();
  OnLateUpdate();
}

void PortraitPlace::OnLateUpdate() {
  const Screen screen = GetScene().System<Drawing>().GetScreen();
  if (screen == std::exchange(screen_, screen)) return;
  const bool isPortrait = screen.height > screen.width;
  // Without a position of its own it leaves the object to its anchors.
  if (position_) Object().SetLocalPosition(isPortrait ? *position_ : landscapePosition_);
  // Without a scale of its own it leaves that to others, such as ShrinkToFit.
  if (const std::optional<Vector3> scale = RestingScale()) Object().SetLocalScale(*scale);
  if (auto* sprite = spriteSize_ ? GetComponent<SpriteRenderer>() : nullptr) {
    sprite->SetSize(isPortrait ? *spriteSize_ : landscapeSpriteSize_);
  }
}

std::optional<Vector3> PortraitPlace::RestingScale() const {
  if (!scale_) return std::nullopt;
  return screen_.height > screen_.width ? landscapeScale_ * *scale_ : landscapeScale_;
}

void Describe(Fields& f, PortraitPlace& place) {
  f("Position", place.position_)("Scale", place.scale_)("SpriteSize", place.spriteSize_);
}

}  // namespace velkor::ui
