#pragma once

#include "base/clock.h"
#include "base/signal.h"
#include "base/task_loop.h"

#include <array>

namespace velkor {

/// The steps of a frame that others take part in, in their order. Tasks run after `Update`, those that wait for the
/// end of the frame after `Draw`.
enum class FrameStep : uint8_t { Input, Network, Update, Animation, LateUpdate, Draw, Free };

/// Runs the program's frames. Time moves only through `Run`: by the real clock in the program, as told in tests.
class FrameLoop {
 public:
  /// One frame, which comes `seconds` after the one before.
  void Run(double seconds);

  /// Listeners are called in the order in which they were added.
  ReadOnlySignal<>& At(FrameStep step) { return steps_[static_cast<size_t>(step)]; }

  FrameClock& Clock() { return clock_; }
  TaskLoop& Tasks() { return tasks_; }

 private:
  void Dispatch(FrameStep step) { steps_[static_cast<size_t>(step)].Dispatch(); }

  FrameClock clock_;
  TaskLoop tasks_{clock_};
  std::array<Signal<>, 7> steps_;
};

}  // namespace velkor
