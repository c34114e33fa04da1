#pragma once

#include <cstdint>

namespace velkor {

/// The time that the frames of one program see. It moves only when the frame loop advances it, so tests own it.
class FrameClock {
 public:
  /// Begins a frame that comes `seconds` of real time after the one before. Game time is capped and scaled.
  void Advance(double seconds) {
    ++frame_;
    realTime_ += seconds;
    unscaledDelta_ = seconds < kLongestFrame ? seconds : kLongestFrame;
    unscaledTime_ += unscaledDelta_;
    delta_ = unscaledDelta_ * timeScale_;
    time_ += delta_;
  }

  /// Seconds of game time: scaled, and paused while the scale is 0.
  double Time() const { return time_; }
  float DeltaTime() const { return static_cast<float>(delta_); }
  double UnscaledTime() const { return unscaledTime_; }
  float UnscaledDeltaTime() const { return static_cast<float>(unscaledDelta_); }
  /// Seconds of real time, long frames included.
  double RealTime() const { return realTime_; }
  uint64_t Frame() const { return frame_; }

  float TimeScale() const { return static_cast<float>(timeScale_); }
  void SetTimeScale(float scale) { timeScale_ = scale > 0 ? scale : 0; }

  /// After a stall the game goes on where it was instead of jumping ahead.
  static constexpr double kLongestFrame = 1.0 / 3;
  /// Stands for a frame's length where that is 0, as while the game is paused.
  static constexpr double kFixedStep = 0.02;

 private:
  double time_ = 0, delta_ = 0, unscaledTime_ = 0, unscaledDelta_ = 0, realTime_ = 0, timeScale_ = 1;
  uint64_t frame_ = 0;
};

}  // namespace velkor
