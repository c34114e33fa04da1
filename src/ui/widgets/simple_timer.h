#pragma once

#include "base/time/date_time.h"
#include "engine/scene/component.h"

#include <functional>
#include <string>
#include <utility>

namespace velkor::ui {

/// A countdown on an object of its own, which ignores the time scale.
class SimpleTimer final : public Component {
 public:
  /// Below the scene's object "Timers". It isn't started.
  static SimpleTimer& CreateSimpleTimer(Scene& scene, std::string name, TimeSpan span, std::function<void()> expired,
                                        float tickInterval = 1);
  void Initialize(TimeSpan span, std::function<void()> expired, float tickInterval = 1);

  /// Only if there is time left.
  void StartTimer() { isRunning_ = remaining_ > TimeSpan::zero(); }
  void StopTimer() { isRunning_ = false; }
  bool IsRunning() const { return isRunning_; }
  TimeSpan TimeRemaining() const { return remaining_; }
  /// Replaces the previous handler, which gets the time left.
  void RegisterForTick(std::function<void(TimeSpan)> tick) { tick_ = std::move(tick); }

  void OnUpdate() override;

 private:
  TimeSpan remaining_{}, tickInterval_{}, sinceTick_{};
  bool isRunning_ = false;
  std::function<void()> expired_;
  std::function<void(TimeSpan)> tick_;
};

}  // namespace velkor::ui
