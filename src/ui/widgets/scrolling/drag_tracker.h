#pragma once

#include "engine/math.h"
#include "engine/scene/ref.h"
#include "ui/forward.h"

#include <cstdint>
#include <vector>

namespace velkor::ui {

/// Follows the finger that drags a scrolling widget, in world units. Once the finger has moved far enough, buttons
/// under it lose their press.
class DragTracker {
 public:
  enum class Phase : uint8_t { Held, Lifted, Lost };

  /// True if a single finger has come down on the collider in this frame and the input gate lets it through.
  bool Begin(WidgetDependencies& services, BoxCollider& collider);
  /// Starts to follow that finger.
  void Begin(WidgetDependencies& services, Scene& scene, const Touch& touch);
  /// Call once a frame after `Begin`. The finger is lost when it is cancelled or input is switched off.
  Phase Update();

  Vector2 Position() const { return position_; }
  Vector2 ScreenPosition() const { return screenPosition_; }
  /// From where the finger came down.
  Vector2 Offset() const { return position_ - start_; }
  /// Whether the finger has moved too far for a tap.
  bool HasMoved() const { return hasMoved_; }
  /// Units a second, averaged over a fixed time so that the frame rate doesn't matter.
  Vector2 Velocity() const;

 private:
  struct Sample {
    double time;
    Vector2 position;
  };
  void Follow(const Touch& touch);

  WidgetDependencies* services_ = nullptr;
  Scene* scene_ = nullptr;
  int finger_ = 0;
  Vector2 start_, position_, screenPosition_;
  bool hasMoved_ = false;
  std::vector<Sample> samples_;
};

/// The share of the remaining distance that an exponential approach at `rate` covers in `seconds`.
float ApproachShare(float rate, float seconds);

}  // namespace velkor::ui
