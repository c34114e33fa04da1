#pragma once

#include "engine/animation/animation_clip.h"
#include "engine/animation/mover.h"

#include <cstdint>
#include <utility>

namespace velkor {

/// Plays one clip over its object and those below it, or shows any moment of it. One that plays when it is enabled
/// begins anew whenever its object is activated.
class Timeline final : public Component, public Mover {
 public:
  const Shared<AnimationClip>& Clip() const { return clip_; }
  void SetClip(Shared<AnimationClip> clip);

  /// From its position, or from the beginning when it has run to its end.
  void Play();
  /// And goes back to the beginning, without showing that.
  void Stop();
  void Pause();
  void Resume();
  bool IsPlaying() const { return state_ == State::Playing; }

  /// In seconds.
  double Time() const { return time_; }
  double Duration() const { return clip_ ? clip_->length : 0; }
  /// Shown by the next `Evaluate`, or in the next frame when it is playing.
  void SetTime(double seconds);
  /// Shows the frame at its position.
  void Evaluate();

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  friend void Describe(Fields& f, Timeline& timeline);
  enum class State : uint8_t { Stopped, Paused, Playing };
  void Move(float seconds) override;

  Shared<AnimationClip> clip_;
  bool playsWhenEnabled_ = true;
  State state_ = State::Stopped;
  double time_ = 0, sentUntil_ = -1;
  Shared<BoundClip> bound_;
};

}  // namespace velkor
