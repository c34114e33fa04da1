#pragma once

#include "engine/animation/tween.h"
#include "sequencer/playback/sequence_action.h"

#include <utility>
#include <vector>

namespace velkor {
class CoroutineRunner;
}

namespace velkor::sequencer {

/// Base of actions that change values over a duration. When interrupted or skipped, they apply the final values.
class TweenAction : public SequenceAction {
 public:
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
  Tween& AddTween(GameObject& target, EaseCurve ease = Ease::Linear) {
    return tweens_.emplace_back(target, seconds_, std::move(ease));
  }
  double TotalSeconds() const { return seconds_; }
  void SetTotalSeconds(double seconds) { seconds_ = seconds; }

 private:
  void Advance(double seconds);
  void Complete();

  const CoroutineRunner& runner_;
  double seconds_, elapsed_ = 0;
  std::vector<Tween> tweens_;
};

}  // namespace velkor::sequencer
