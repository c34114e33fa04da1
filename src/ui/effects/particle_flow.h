#pragma once

#include "engine/scene/component.h"

#include <functional>
#include <string>

namespace velkor::ui {

/// Steers the particles of its object's `ParticleSystem` towards a target, in the screen's plane. A particle that
/// reaches the target dies there.
class ParticleFlow final : public Component {
 public:
  /// The particles follow the object with that tag, or fly to the position while there is none. `onHit` runs when the
  /// first one arrives.
  void SetTarget(Vector3 position, std::string tag, std::function<void()> onHit);

  void OnEnabled() override;
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, ParticleFlow& flow);

  float drift_ = 100;  // speed added towards the target in a sixtieth of a second
  float drag_ = 0;     // share of the speed lost in a second; keeps particles from circling the target
  float targetRadius_ = 10;
  Vector3 targetPosition_;
  std::string targetTag_;
  Ref<GameObject> target_;
  std::function<void()> onHit_;
  bool isHit_ = false;
};

}  // namespace velkor::ui
