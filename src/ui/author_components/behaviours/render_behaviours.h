#pragma once

#include "engine/scene/component.h"

#include <string>

namespace velkor::ui {

/// Swells its object to an absolute scale and back, in 2 / "PulseSpeed" seconds.
class PulseScale final : public Component {
 public:
  void Pulse();
  void SetContinuous(bool isContinuous) { isContinuous_ = isContinuous; }
  /// Restores the scale; `destroy` also removes this component.
  void StopPulse(bool destroy);

  void OnCreated() override;
  void OnUpdate() override;

 private:
  friend void Describe(Fields& f, PulseScale& pulse);

  float targetScale_ = 1.2f, speed_ = 0.5f;
  bool pulsesOnAwake_ = false, isContinuous_ = false;
  Vector3 startScale_;
  bool isPulsing_ = false;
  float time_ = 0;
};

/// Plays animations and particles while game time is stopped.
class UnpausableAnimation final : public Component {
 public:
  void PlayAnimation(const std::string& state);
  /// Starts the active particle systems at and below its object.
  void AppendToChildren();

 private:
  friend void Describe(Fields& f, UnpausableAnimation& animation);
};

/// Slides a hint up into place with a bounce, and optionally away again.
class HintTextScript final : public Component {
 public:
  void StartAnimation(bool goAway);

 private:
  friend void Describe(Fields& f, HintTextScript& hint);
  float offset_ = 0;
};

}  // namespace velkor::ui
