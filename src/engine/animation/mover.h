#pragma once

#include "base/async/subscription.h"
#include "engine/forward.h"
#include "engine/scene/active_list.h"

#include <cstdint>

namespace velkor {

class Movers;

/// Base of the components that move things in the animation step of a frame.
class Mover {
 public:
  /// Whether it goes on while game time is paused.
  bool IsUnscaled() const { return isUnscaled_; }
  void SetUnscaled(bool isUnscaled) { isUnscaled_ = isUnscaled; }

 protected:
  ~Mover() = default;
  /// Called from the next animation step on, at first with no time gone by.
  void StartMoving(Scene& scene);
  void StopMoving();
  virtual void Move(float seconds) = 0;

  bool isUnscaled_ = false;

 private:
  friend class Movers;
  ListPlace place_;
  Movers* movers_ = nullptr;
  uint64_t startFrame_ = 0;
};

/// Those of a scene that are enabled.
class Movers {
 public:
  explicit Movers(Scene& scene);

 private:
  friend class Mover;
  void MoveAll();

  const FrameClock& clock_;
  ActiveList<Mover> all_;
  Subscription frames_;
};

}  // namespace velkor
