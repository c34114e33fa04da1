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
  // A start is a chain of requests, and each reply waits for the next frame.
  constexpr double kSecondsOfStart = 1;
  constexpr int kRateOfStart = 1000;
  Stopwatch sinceLastFrame(clock);
  // Deadlines follow one another, so that oversleeping doesn't add up; a late frame isn't made up for.
  Seconds due = clock.Uptime();
  while (!isQuitting_) {
    Run(Seconds(sinceLastFrame.Restart()).count());
    const Seconds now = clock.Uptime();
    const int rate = clock_.RealTime() < kSecondsOfStart ? kRateOfStart : framesPerSecond_;
    due = std::max(due + Seconds(1.0 / rate), now);
    std::this_thread::sleep_for(due - now);
  }
}

}  // namespace velkor
