/*
 * Plays a clip by adding up frame time in `Move`, sending the events passed on the way and then
 * showing the frame. `time_` is the position and `sentUntil_` how far events have been sent;
 * `SetTime` sets both together.
 */
#include "engine/animation/timeline.h"

#include "engine/templates/fields.h"

#include <algorithm>

namespace velkor {

void Timeline::SetClip(Shared<AnimationClip> clip) {
  clip_ = std::move(clip);
  // The binding belongs to the former clip; `Evaluate` makes a new one when it is needed.
  bound_ = {};
  Stop();
}

void Timeline::Play() {
  if (clip_ && !clip_->isLooping && time_ >= clip_->length) SetTime(0);
  state_ = State::Playing;
}

void Timeline::Stop() {
  state_ = State::Stopped;
  SetTime(0);
}

void Timeline::Pause() {
  if (state_ == State::Playing) state_ = State::Paused;
}

void Timeline::Resume() {
  if (state_ == State::Paused) state_ = State::Playing;
}

void Timeline::SetTime(double seconds) {
  time_ = std::max(seconds, 0.0);
  sentUntil_ = time_ > 0 ? time_ : -1;  // events at the very beginning are still to come
}

void Timeline::Evaluate() {
  if (!clip_) return;
  if (!bound_) bound_ = Shared(new BoundClip(clip_, Object()));
  // This copy keeps the binding alive should applying it lead to `SetClip`, which drops `bound_`.
  const Shared<BoundClip> bound = bound_;
  bound->Apply(clip_->PlaceAt(time_));
}

void Timeline::OnEnabled() {
  StartMoving(GetScene());
  if (playsWhenEnabled_ && state_ == State::Stopped) Play();
}

void Timeline::OnDisabled() {
  StopMoving();
  // If only the component is disabled, position and state remain and playing goes on from there.
  if (playsWhenEnabled_ && !Object().IsActiveInHierarchy()) Stop();
}

void Timeline::Move(float seconds) {
  if (!IsPlaying() || !clip_) return;
  time_ += seconds;
  // `sentUntil_` moves on before any listener runs, so a listener's own `SetTime` is not
  // overwritten. From the beginning, a step of 0.02 covers -1 to 0.02 and so includes an event at
  // 0.
  SendEvents(clip_, Object(), std::exchange(sentUntil_, time_), time_,
             [this, clip = clip_] { return IsPlaying() && IsActiveAndEnabled() && clip == clip_; });
  if (!IsActiveAndEnabled()) return;
  if (IsPlaying() && !clip_->isLooping && time_ >= clip_->length) {
    // A clip of 2 seconds that has reached 2.01 shows its frame at 2 and stops; the next `Play`
    // then begins anew.
    time_ = clip_->length;
    state_ = State::Stopped;
  }
  Evaluate();
}

void Describe(Fields& f, Timeline& timeline) {
  f("Clip", timeline.clip_)("PlayWhenEnabled", timeline.playsWhenEnabled_)("Unscaled", timeline.isUnscaled_);
}

}  // namespace velkor
