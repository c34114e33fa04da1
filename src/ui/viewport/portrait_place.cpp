#include "ui/viewport/portrait_place.h"

#include "engine/draw/drawing.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"

#include <utility>

namespace velkor::ui {

void PortraitPlace::OnCreated() {
  acrossPosition_ = Object().LocalPosition();
  acrossScale_ = Object().LocalScale();
  OnLateUpdate();
}

void PortraitPlace::OnLateUpdate() {
  const Screen screen = GetScene().System<Drawing>().GetScreen();
  if (screen == std::exchange(screen_, screen)) return;
  const bool isPortrait = screen.height > screen.width;
  // Without a position of its own it leaves the object to its anchors.
  if (position_) Object().SetLocalPosition(isPortrait ? *position_ : acrossPosition_);
  Object().SetLocalScale(isPortrait ? acrossScale_ * scale_ : acrossScale_);
}

void Describe(Fields& f, PortraitPlace& place) { f("Position", place.position_)("Scale", place.scale_); }

}  // namespace velkor::ui
