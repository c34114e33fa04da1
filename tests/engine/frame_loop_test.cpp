/*
 * Checks the order of the steps within a frame, where waiting coroutines resume between them, and
 * how the loop advances its clock. Listeners and tasks write into one list, which shows the order
 * in which the loop reached them. Time comes from fixed steps or from a clock set by hand, so
 * nothing depends on real waiting.
 */
#include "engine/scene/frame_loop.h"

#include "base/time/device_clock.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::DoubleNear;
using testing::ElementsAre;

TEST(FrameLoop, StepsComeInTheirOrderWithTasksBetween) {
  FrameLoop frames;
  std::vector<std::string> steps;
  Subscriptions subscriptions;
  auto note = [&](FrameStep step, std::string name) {
    subscriptions += frames.At(step).AddListener([&steps, name] { steps.push_back(name); });
  };
  // Registered backwards, so the expected order can't come from the order of registration.
  note(FrameStep::Free, "free");
  note(FrameStep::Draw, "draw");
  note(FrameStep::LateUpdate, "late update");
  note(FrameStep::Animation, "animation");
  note(FrameStep::Update, "update");
  note(FrameStep::Network, "network");
  note(FrameStep::Input, "input");
  // Takes the list as a parameter because a coroutine keeps its parameters, but not the captures
  // of a lambda that is gone.
  auto wait = [](std::vector<std::string>& steps) -> Task<> {
    co_await NextFrame();
    steps.emplace_back("task");
    co_await EndOfFrame();
    steps.emplace_back("task at the end");
  };
  CoroutineRunner runner(frames.Tasks(), [](const std::exception_ptr&) {});
  runner.Start(wait(steps));
  frames.Run(0.1);
  EXPECT_THAT(steps, ElementsAre("input", "network", "update", "task", "animation", "late update", "draw",
                                 "task at the end", "free"));
}

TEST(FrameLoop, RunsForATimeInEqualSteps) {
  FrameLoop frames;
  frames.SetFramesPerSecond(30);
  frames.RunFor(2);
  EXPECT_EQ(frames.Clock().Frame(), 60);
  EXPECT_THAT(frames.Clock().Time(), DoubleNear(2, 1e-6));
}

TEST(FrameLoop, FollowsTheDevicesClockUntilItQuits) {
  FrameLoop frames;
  ManualClock clock;
  Subscription frame = frames.At(FrameStep::Update).AddListener([&] {
    clock.Advance(std::chrono::milliseconds(40));
    if (frames.Clock().Frame() == 4) frames.Quit();
  });
  frames.RunInRealTime(clock);
  // The fourth frame starts after three advances of 40 ms, which is 0.12 s. Its own advance comes
  // after the loop has read the clock.
  EXPECT_THAT(frames.Clock().RealTime(), DoubleNear(0.12, 1e-6));
}

}  // namespace
}  // namespace velkor
