#pragma once

#include "engine/forward.h"

#include <limits>

namespace velkor {

/// A component that can keep touches from beginning on its object and all below it.
class TouchBlocker {
 public:
  virtual ~TouchBlocker() = default;
  virtual bool BlocksTouches() const = 0;
};

/// Decides which touches count, for every kind of control: `scene.System<InputGate>()`.
class InputGate {
 public:
  bool IsOpen() const { return isOpen_; }
  /// While it is closed nothing is pressed or dragged anywhere.
  void SetOpen(bool isOpen) { isOpen_ = isOpen; }
  /// Touches reach no farther than this z of the world.
  void SetDepthLimit(float depth) { depthLimit_ = depth; }

  bool Reaches(float depth) const { return depth <= depthLimit_; }
  /// Whether a new touch counts that hits the object at that depth.
  bool MayBegin(const GameObject& object, float depth) const;

 private:
  bool isOpen_ = true;
  float depthLimit_ = std::numeric_limits<float>::infinity();
};

}  // namespace velkor
