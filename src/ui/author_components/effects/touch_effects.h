#pragma once

#include "engine/input/pointers.h"
#include "engine/scene/component.h"

#include <array>

namespace velkor::ui {

/// Base of the effects that the player drags. After the release the motion eases from the fling into an idle speed.
/// The object needs a collider.
class TouchEffect : public Component, public PressTarget, public DragTarget {
 public:
  void OnCreated() override { previous_ = current_ = Measure({}, {}); }
  void OnUpdate() override;
  void OnPress(const Pointer& pointer) override;
  void OnRelease(const Pointer&) override { isPressed_ = false; }
  void OnBeginDrag(const Pointer&) override { isDragging_ = true; }
  void OnDrag(const Pointer& pointer) override { pointer_ = pointer.world; }
  void OnEndDrag(const Pointer&) override { isDragging_ = false; }

 protected:
  friend void Describe(Fields& f, TouchEffect& effect);

  /// The motion that the pointer's movement asks for.
  virtual Vector3 MotionOf(Vector3 movement) const = 0;
  /// The value whose change between two drag frames is the fling. `from` and `to` are the pointer's world points.
  virtual Vector3 Measure(Vector3 from, Vector3 to) const = 0;
  virtual Vector3 Difference(Vector3 from, Vector3 to) const { return to - from; }
  virtual void Move(Vector3 motion) = 0;
  Vector3 OnEnabledAxes(Vector3 motion) const;

  bool worldSpace_ = false;
  std::array<bool, 3> isAxisEnabled_{};
  Vector3 idleSpeed_;
  float touchSpeed_ = 0, dampenDuration_ = 2.35f;

 private:
  bool isPressed_ = false, isDragging_ = false;
  Vector3 pointer_, lastPointer_;
  Vector3 previous_, current_, fling_;
  float sinceRelease_ = 0;
};

/// Lets the player spin its object. Speeds are degrees a second.
class EffectsObjectTouchRotation final : public TouchEffect {
 public:
  EffectsObjectTouchRotation();

 private:
  Vector3 MotionOf(Vector3 movement) const override;
  Vector3 Measure(Vector3 from, Vector3 to) const override;
  Vector3 Difference(Vector3 from, Vector3 to) const override;
  void Move(Vector3 motion) override;
};

/// Lets the player drag its object within a box.
class EffectsObjectTouchTranslation final : public TouchEffect {
 public:
  EffectsObjectTouchTranslation();

 private:
  friend void Describe(Fields& f, EffectsObjectTouchTranslation& effect);
  Vector3 MotionOf(Vector3 movement) const override { return OnEnabledAxes(movement.XY()); }
  Vector3 Measure(Vector3 from, Vector3 to) const override;
  void Move(Vector3 motion) override;
  Vector3 Position() const { return worldSpace_ ? Object().Position() : Object().LocalPosition(); }

  Vector2 lowerLimit_{-200, -200}, upperLimit_{200, 200};
};

}  // namespace velkor::ui
