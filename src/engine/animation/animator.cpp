/*
 * Runs a state machine whose states each play one clip. Every `Move` advances the time, sends the
 * clip's events, follows open transitions and then writes the clip's values, in this order.
 * `Enter` is the one way into a state, from `Play`, `Rebind`, `OnEnabled` and transitions alike.
 * Event receivers, signal listeners and hooks can call back into the animator at nearly any step,
 * so `entries_` shows whether another state was entered meanwhile, and `state_` has to be checked
 * again after such calls.
 */
#include "engine/animation/animator.h"

#include "engine/templates/fields.h"

#include <algorithm>
#include <utility>

namespace velkor {

using Controller = AnimatorController;
using ParameterKind = Controller::ParameterKind;

void Animator::SetController(Shared<AnimatorController> controller) {
  controller_ = std::move(controller);
  // States, clips and parameters are all kept by index into the old controller, so none may
  // outlive it. With `state_` empty, `OnEnabled` enters the first state of the new one.
  state_.reset();
  clips_.clear();
  parameters_.clear();
  if (IsActiveAndEnabled()) OnEnabled();
}

void Animator::Set(std::string_view name, ParameterKind kind, float value) {
  const auto index = controller_ ? controller_->FindParameter(name) : std::nullopt;
  // A parameter of another kind is ignored like an unknown one: `SetBool` on a number does
  // nothing.
  if (!index || controller_->parameters[*index].kind != kind) return;
  // Fills in the defaults of the others first. `OnEnabled` resets only an empty list, which is how
  // values set beforehand survive.
  if (parameters_.empty()) ResetParameters();
  parameters_[*index] = value;
}

float Animator::GetParameter(std::string_view name) const {
  const auto index = controller_ ? controller_->FindParameter(name) : std::nullopt;
  if (!index) return 0;
  return parameters_.empty() ? controller_->parameters[*index].value : parameters_[*index];
}

void Animator::ResetParameters() {
  parameters_.clear();
  for (const Controller::Parameter& parameter : controller_->parameters) parameters_.push_back(parameter.value);
}

std::string_view Animator::StateName() const { return state_ ? State().name : std::string_view(); }

namespace {
// "Base.Idle" gives "Idle". Without a dot, `rfind` returns `npos`, which plus 1 wraps to 0 and
// keeps the whole name.
std::string_view WithoutPath(std::string_view state) { return state.substr(state.rfind('.') + 1); }
}  // namespace

bool Animator::IsInState(std::string_view name) const { return state_ && WithoutPath(name) == State().name; }
bool Animator::HasState(std::string_view name) const {
  return controller_ && controller_->FindState(WithoutPath(name));
}

float Animator::StateLength() const { return state_ ? State().clip->length : 0; }

float Animator::NormalizedTime() const {
  const float length = StateLength();
  // A clip without length counts as run once, so a transition with an `after` of 1 opens
  // immediately.
  return length > 0 ? static_cast<float>(time_ / length) : 1;
}

void Animator::Play(std::string_view state) {
  // Without a present state this does nothing, so a call on an inactive object is not made up for
  // later.
  const auto index = state_ ? controller_->FindState(WithoutPath(state)) : std::nullopt;
  if (index) Enter(*index, 0);
}

void Animator::Rebind() {
  clips_.clear();
  parameters_.clear();
  if (!state_) return;
  ResetParameters();
  Enter(0, 0);
}

void Animator::OnEnabled() {
  if (!controller_) return;
  StartMoving(GetScene());
  if (state_) return;  // it was only switched off
  if (parameters_.empty()) ResetParameters();
  Enter(0, 0);
}

void Animator::OnDisabled() {
  StopMoving();
  // If the object is still active, only this component was switched off, and the state is kept for
  // resuming. Otherwise the parameters are dropped too, while the bound clips stay for the next
  // time.
  if (Object().IsActiveInHierarchy() || !state_) return;
  const std::string left = State().name;
  state_.reset();
  parameters_.clear();
  stateLeft_.Dispatch(left);
}

void Animator::Enter(size_t state, float blend) {
  const std::string left(StateName());
  state_ = state;
  time_ = 0;
  // Below 0, so that the first `Move` also sends an event at time 0.
  sentUntil_ = -1;
  sinceEntered_ = 0;
  blend_ = blend;
  isAtRest_ = false;
  clips_.resize(controller_->states.size());
  Shared<BoundClip>& clip = clips_[state];
  if (!clip) clip = Shared(new BoundClip(State().clip, Object()));
  // Has to happen before the new clip is first applied, while the fields still show what the
  // previous state left.
  if (blend > 0) clip->Remember();

  const uint32_t entry = ++entries_;
  if (!left.empty()) stateLeft_.Dispatch(left);
  // A listener of `stateLeft_` may have entered another state, which has then announced itself, or
  // deactivated the object, which leaves no state to name.
  if (entry == entries_ && state_) stateEntered_.Dispatch(State().name);
}

void Animator::Move(float seconds) {
  if (!state_) return;
  const Controller::State& state = State();
  const float speed = speed_ * state.speed * (state.speedBy ? parameters_[*state.speedBy] : 1);
  // The speed affects only the clip's time. The blend below is measured in unscaled `seconds`, so
  // a state at speed 0 still blends in.
  time_ = std::max(0.0, time_ + static_cast<double>(seconds) * speed);
  sinceEntered_ += seconds;
  SendEvents(state.clip, Object(), std::exchange(sentUntil_, time_), time_,
             [this, entry = entries_] { return entry == entries_ && IsActiveAndEnabled(); });
  // After the events, so that one at the very end of a clip is sent before a transition leaves the
  // state.
  FollowTransitions();
  ApplyClip();
}

void Animator::FollowTransitions() {
  // Each state once at most, should they lead round in a circle.
  for (size_t i = 0; state_ && i < controller_->states.size(); ++i) {
    const Transition* transition = FindTransition();
    if (!transition) return;
    for (const Controller::Condition& condition : transition->conditions) {
      if (controller_->parameters[condition.parameter].kind == ParameterKind::Trigger) {
        // Used up before `Enter`, so that a trigger set again by one of its listeners isn't lost.
        parameters_[condition.parameter] = 0;
      }
    }
    Enter(transition->to, transition->blend);
  }
}

const Animator::Transition* Animator::FindTransition() const {
  for (const Transition& transition : controller_->fromAny) {
    // Back to the state itself only by a trigger; other conditions would go on holding.
    const bool isNews = transition.to != *state_ ||
                        std::ranges::any_of(transition.conditions, [this](const Controller::Condition& condition) {
                          return controller_->parameters[condition.parameter].kind == ParameterKind::Trigger;
                        });
    // Transitions from any state come before the state's own, and within each list the first open
    // one wins.
    if (isNews && IsOpen(transition)) return &transition;
  }
  for (const Transition& transition : State().transitions) {
    if (IsOpen(transition)) return &transition;
  }
  return nullptr;
}

bool Animator::IsOpen(const Transition& transition) const {
  if (transition.after && NormalizedTime() < *transition.after) return false;
  return std::ranges::all_of(transition.conditions, [this](const Controller::Condition& condition) {
    return condition.Holds(parameters_[condition.parameter]);
  });
}

void Animator::ApplyClip() {
  if (!state_ || isAtRest_ || !IsActiveAndEnabled()) return;
  const AnimationClip& clip = *State().clip;
  // Set before `Apply`, so that the final values are still written once. Setting it afterwards
  // could overwrite the reset by `Enter`, if a hook enters a state.
  isAtRest_ = sinceEntered_ >= blend_ && !clip.isLooping && time_ >= clip.length;
  // Holds on to the clip in case a hook calls `Rebind` or `SetController`, which clear `clips_`.
  const Shared<BoundClip> bound = clips_[*state_];
  bound->Apply(clip.PlaceAt(time_), blend_ > 0 ? std::min(sinceEntered_ / blend_, 1.0f) : 1);
}

void Describe(Fields& f, Animator& animator) {
  f("Animation", animator.controller_)("Speed", animator.speed_)("Unscaled", animator.isUnscaled_);
}

}  // namespace velkor
