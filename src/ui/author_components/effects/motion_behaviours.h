#pragma once

#include "base/color.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <cstdint>
#include <string>

namespace velkor::ui {

/// Moves its object from where it started to a world position, waits, jumps back and repeats.
class RepeatingMotion final : public Component {
 public:
  void OnFirstFrame() override { startPosition_ = Object().Position(); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, RepeatingMotion& motion);
  Vector3 endPosition_, startPosition_;
  bool x_ = false, y_ = false, z_ = false;  // the axes that move
  float moveRate_ = 0, repeatDelay_ = 0;    // seconds
  float elapsed_ = 0;
  bool isWaiting_ = false;
};

/// Turns its object at a constant speed, in real time.
class AutoRotate final : public Component {
 public:
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, AutoRotate& rotate);
  Vector3 speed_;  // degrees a second
};

/// Turns its object to random orientations, with pauses, while it drifts along its own up axis. In real time.
class RotationRandomizer final : public Component {
 public:
  void OnEnabled() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, RotationRandomizer& randomizer);
  float startDelay_ = 0, minDuration_ = 1, maxDuration_ = 3, minDelay_ = 0, maxDelay_ = 0, movementSpeed_ = 0;
  Vector3 minRotation_{0, 0, -360}, maxRotation_{0, 0, 360};

  bool isTurning_ = false;
  float elapsed_ = 0, duration_ = 0;  // of the turn or of the pause
  Quaternion start_, goal_;
};

/// Shrinks its object once, on a screen that is more than 5 % narrower than the landscape design. Only a portrait
/// screen is: the others show the whole design.
class AutoScaleComponent final : public Component {
 public:
  void Inject(CameraManager& cameras) { cameras_ = &cameras; }
  /// The screen's width as a share of the design's.
  float CalculateRatio() const;
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, AutoScaleComponent& scale);
  Vector3 offsetToPivot_, postOffset_;
  bool needScalePosition_ = true;
  CameraManager* cameras_ = nullptr;
};

/// On a camera's object: glides to its target, or follows it within bounds.
class SmoothFollowProjectile final : public Component {
 public:
  /// Glides to another target. A button sends its own path with "SendSourceObject".
  void RegisterObjectToFollow(const std::string& path);
  void BeginFollowing() { state_ = State::FollowCurrentTarget; }

  void OnFirstFrame() override { Object().SetLocalPosition({min_, -10}); }
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, SmoothFollowProjectile& follow);
  enum class State : uint8_t { Idle, FollowCurrentTarget, TransitionToNextTarget };

  Vector2 min_{3, 3}, max_{3, 3};
  State state_ = State::TransitionToNextTarget;
  Ref<GameObject> target_;
  Vector2 velocity_;
};

/// Turns its object to a target: its forward axis gradually, or its back axis at once.
class SmoothLookAt final : public Component {
 public:
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, SmoothLookAt& look);
  Ref<GameObject> target_;
  float damping_ = 16;
  bool smooth_ = true;
};

/// On a shadow's sprite: follows an object, and blends into the distant look as that rises. The contact look and the
/// starting height are those of the first frame.
class EffectsObjectDistanceShadow final : public Component {
 public:
  void OnFirstFrame() override;
  void OnLateUpdate() override;

 private:
  friend void Describe(Fields& f, EffectsObjectDistanceShadow& shadow);
  Ref<GameObject> caster_;
  float distanceBetween_ = 200;  // the rise at which the distant look is reached
  Vector3 distantScale_{1, 1, 1};
  Color distantColor_;

  Vector3 casterStart_, casterPosition_;
  Vector3 contactPosition_, contactScale_;
  Color contactColor_;
};

}  // namespace velkor::ui
