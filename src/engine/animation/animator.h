#pragma once

#include "base/async/signal.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/mover.h"

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// Animates its object, and those below it, with the states of an `AnimatorController`. It begins anew when its object
/// is activated; switched off itself, it only pauses.
class Animator final : public Component, public Mover {
 public:
  const Shared<AnimatorController>& Controller() const { return controller_; }
  void SetController(Shared<AnimatorController> controller);

  // Parameters that the controller doesn't have are ignored. What is set while the object is inactive counts when it is
  // activated.
  void SetBool(std::string_view name, bool value) { Set(name, AnimatorController::ParameterKind::Bool, value); }
  void SetInteger(std::string_view name, int value) { SetFloat(name, static_cast<float>(value)); }
  void SetFloat(std::string_view name, float value) { Set(name, AnimatorController::ParameterKind::Number, value); }
  /// Stays set until a transition has used it.
  void SetTrigger(std::string_view name) { Set(name, AnimatorController::ParameterKind::Trigger, 1); }
  void ResetTrigger(std::string_view name) { Set(name, AnimatorController::ParameterKind::Trigger, 0); }
  /// 0 or 1 for a bool or a trigger; 0 for one that there isn't.
  float GetParameter(std::string_view name) const;

  float Speed() const { return speed_; }
  void SetSpeed(float speed) { speed_ = speed; }

  /// Whether it is showing a state: it has a controller, and its object is active.
  bool IsInitialized() const { return state_.has_value(); }
  /// Empty before that.
  std::string_view StateName() const;
  /// By its name, or by a path that ends with it.
  bool IsInState(std::string_view name) const;
  bool HasState(std::string_view name) const;
  /// How often the state's clip has run: 0.5 is half of it, 2 the end of its second time.
  float NormalizedTime() const;
  /// Of the state's clip, in seconds.
  float StateLength() const;
  /// Goes to a state at once. An unknown one is ignored.
  void Play(std::string_view state);
  /// Looks for the animated objects anew, and begins with the first state.
  void Rebind();

  /// By name.
  ReadOnlySignal<std::string>& StateEntered() { return stateEntered_; }
  ReadOnlySignal<std::string>& StateLeft() { return stateLeft_; }

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Animator& animator);
  using Transition = AnimatorController::Transition;

  void Set(std::string_view name, AnimatorController::ParameterKind kind, float value);
  void ResetParameters();
  void Move(float seconds) override;
  void FollowTransitions();
  const Transition* FindTransition() const;
  bool IsOpen(const Transition& transition) const;
  void Enter(size_t state, float blend);
  void ApplyClip();
  const AnimatorController::State& State() const { return controller_->states[*state_]; }

  Shared<AnimatorController> controller_;
  float speed_ = 1;

  std::vector<float> parameters_;  // empty until one is set
  std::optional<size_t> state_;
  std::vector<Shared<BoundClip>> clips_;  // by state, bound when first shown
  double time_ = 0, sentUntil_ = 0;       // in the state, in seconds of its clip
  float blend_ = 0, sinceEntered_ = 0;    // seconds
  uint32_t entries_ = 0;                  // counts the states that were entered
  bool isAtRest_ = false;                 // nothing changes any more in this state
  Signal<std::string> stateEntered_, stateLeft_;
};

}  // namespace velkor
