#pragma once

#include "engine/animation/tween.h"
#include "engine/scene/component.h"

#include <optional>

namespace velkor::ui {

/// Makes its object swell and shrink back, in front of its surroundings.
class BounceScript final : public Component {
 public:
  /// The object is on `newLayer` and shifted by `offset` until `shownTime` seconds after the bounce. Ignored within
  /// half a second of the previous one.
  void Bounce(RenderLayer newLayer, float scale, Vector3 offset, float shownTime);

 private:
  Task<> CoBounce(RenderLayer newLayer, float scale, Vector3 offset, float shownTime);

  std::optional<double> lastStart_;
  TaskHandle bouncing_;
};

}  // namespace velkor::ui
