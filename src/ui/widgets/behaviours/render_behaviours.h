#pragma once

#include "engine/draw/renderer.h"
#include "engine/scene/component.h"

#include <string>
#include <utility>
#include <vector>

namespace velkor::ui {

/// Shifts the sorting order of all renderers at and below its object.
class RendererSortOrder final : public Component {
 public:
  /// The offset counts from the orders that they had when this was created.
  void SetSortingOrder(int offset);
  void OnCreated() override;

 private:
  std::vector<std::pair<Ref<Renderer>, int>> orders_;
};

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

/// Shows exactly one of its object's children.
class SwappableGameObject final : public Component {
 public:
  void SwapTo(const std::string& childName);

 private:
  friend void Describe(Fields& f, SwappableGameObject& swappable);
};

/// Makes the particle system on its object ignore the time scale.
class UnpausableEffect final : public Component {
 public:
  static void MakeUnpausable(GameObject& object) { object.GetOrAddComponent<UnpausableEffect>(); }
  void OnCreated() override;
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
