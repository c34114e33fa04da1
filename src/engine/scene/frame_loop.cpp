#include "engine/scene/frame_loop.h"

#include "base/time/device_clock.h"

#include <thread>

namespace velkor {

void FrameLoop::Run(double seconds) {
  clock_.Advance(seconds);
  Dispatch(FrameStep::Input);
  Dispatch(FrameStep::Network);
  Dispatch(FrameStep::Update);
  tasks_.Run();
  Dispatch(FrameStep::Animation);
  Dispatch(FrameStep::LateUpdate);
  Dispatch(FrameStep::Draw);
  tasks_.RunEndOfFrame();
  Dispatch(FrameStep::Free);
  tasks_.FreeAll();
}

void FrameLoop::RunFor(double seconds) {
  const double end = clock_.RealTime() + seconds - 1e-9;
  while (clock_.RealTime() < end) Run(1.0 / framesPerSecond_);
}

void FrameLoop::RunInRealTime(const DeviceClock& clock) {
  using Seconds = std::chrono::duration<double>;
  // A frame that waits for the screen's next refresh must not come too late for it.
  constexpr Seconds kEarly(0.002);
  Stopwatch sinceLastFrame(clock);
  while (!isQuitting_) {
    Run(Seconds(sinceLastFrame.Restart()).count());
    const Seconds left = Seconds(1.0 / framesPerSecond_) - Seconds(sinceLastFrame.Elapsed());
    if (left > kEarly) std::this_thread::sleep_for(left - kEarly);
  }
}

}  // namespace velkor
