#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/time/clock.h"
#include "engine/forward.h"

#include <algorithm>
#include <array>
#include <cstddef>
#include <cstdint>

namespace velkor {

/// The steps of a frame that others take part in, in their order. Tasks run after `Update`, those that wait for the
/// end of the frame after `Draw`.
enum class FrameStep : uint8_t { Input, Network, Update, Animation, LateUpdate, Draw, Free, Count };

/// Runs the program's frames. Time moves only as it is told: by the device's clock in the program, by tests in tests.
class FrameLoop {
 public:
  /// One frame, which comes `seconds` after the one before.
  void Run(double seconds);
  /// Frames at the present rate until so much time has passed for them.
  void RunFor(double seconds);
  /// Frames in real time, no faster than the present rate, until one of them calls `Quit`.
  void RunInRealTime(const DeviceClock& clock);
  void Quit() { isQuitting_ = true; }

  int FramesPerSecond() const { return framesPerSecond_; }
  void SetFramesPerSecond(int rate) { framesPerSecond_ = std::max(rate, 1); }

  /// Listeners are called in the order in which they were added.
  ReadOnlySignal<>& At(FrameStep step) { return steps_[static_cast<size_t>(step)]; }

  FrameClock& Clock() { return clock_; }
  TaskLoop& Tasks() { return tasks_; }

 private:
  void Dispatch(FrameStep step) { steps_[static_cast<size_t>(step)].Dispatch(); }

  FrameClock clock_;
  TaskLoop tasks_{clock_};
  std::array<Signal<>, static_cast<size_t>(FrameStep::Count)> steps_;
  int framesPerSecond_ = 60;
  bool isQuitting_ = false;
};

}  // namespace velkor
