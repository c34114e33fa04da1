#pragma once

#include "engine/draw/screen.h"
#include "engine/math.h"
#include "engine/scene/component.h"

#include <optional>

namespace velkor::ui {

/// Gives its object another position, scale or sprite size while the screen is in portrait.
class PortraitPlace final : public Component {
 public:
  void OnCreated() override;
  void OnLateUpdate() override;
  /// Where it rests now, for what animates the object; nothing if it has no scale of its own.
  std::optional<Vector3> RestingScale() const;

 private:
  friend void Describe(Fields& f, PortraitPlace& place);

  std::optional<Vector3> position_;
  std::optional<float> scale_;  // relative to the landscape scale
  std::optional<Vector2> spriteSize_;
  Vector3 landscapePosition_, landscapeScale_;
  Vector2 landscapeSpriteSize_;
  Screen screen_;
};

}  // namespace velkor::ui
