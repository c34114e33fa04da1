#pragma once

#include "engine/animation/tween.h"
#include "sequencer/forward.h"
#include "sequencer/playback/sequence_action.h"

#include <cstdint>
#include <vector>

namespace velkor::sequencer {

/// What a tween changes of its target.
enum class TweenedValue : uint8_t { Position, Rotation, Scale, Color, Text };

/// Base of actions that change values over a duration. When interrupted or skipped, they apply the final values.
class TweenAction : public SequenceAction {
 public:
  ~TweenAction() override;

  bool IsInstant() const override { return seconds_ <= 0; }
  void ExecuteInstant() override;
  Task<> CoExecute() override;

  int GetDurationRemainingMS() const override;
  Task<> CoInterrupt(TaskHandle execution) override;
  bool CanFastForwardInstant() const override { return true; }
  void FastForwardInstant() override;

 protected:
  TweenAction(const CoroutineRunner& runner, float durationMS) : runner_(runner), seconds_(durationMS / 1000) {}

  /// Called once, when it begins.
  virtual void AddTweens() = 0;
  /// First completes those tweens of the value that return it to where it was, or this one would start from the way.
  Tween& AddTween(GameObject& target, TweenedValue value, EaseCurve ease = Ease::Linear);
  /// For a value that ends as it is now.
  Tween& AddReturningTween(GameObject& target, TweenedValue value, EaseCurve ease = Ease::Linear);
  /// Brings all that were added to their end.
  void Complete();
  double TotalSeconds() const { return seconds_; }
  void SetTotalSeconds(double seconds) { seconds_ = seconds; }

 private:
  void Advance(double seconds);

  const CoroutineRunner& runner_;
  double seconds_, elapsed_ = 0;
  std::vector<Tween> tweens_;
};

}  // namespace velkor::sequencer
