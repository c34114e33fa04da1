/*
 * Checks that dispatching a restart event hands back the listener's task, and that the listener
 * can wait for a load passed along with the event.
 */
#include "framework/event_manager.h"

#include <gtest/gtest.h>

namespace velkor {

// The qualified name compiles because the type is already declared in network; its body is
// supplied here.
struct network::Balances {
  int chips = 0;
};

namespace {

Task<> CoLoad(bool& loaded) {
  co_await NextFrame();
  loaded = true;
}

Task<> CoRestart(std::function<TaskHandle()> load, bool& loaded, bool& restarted) {
  co_await load();
  // Copies the flag after the wait, so it turns true only if the load finished first.
  restarted = loaded;
}

TEST(EventManagerTest, ARestartWaitsForTheLoadItCarries) {
  FrameClock clock;
  TaskLoop loop(clock);
  CoroutineRunner runner(loop, nullptr);
  EventManager events(runner);
  EXPECT_FALSE(events.restartAppWithStartup.Dispatch());  // nobody listens: nothing to wait for

  bool loaded = false, restarted = false;
  Subscription listening = events.restartAppWithLoadAndStartup.AddListener(
      [&](const std::function<TaskHandle()>& load) { return runner.Start(CoRestart(load, loaded, restarted)); });
  TaskHandle restart = events.restartAppWithLoadAndStartup.Dispatch([&] { return runner.Start(CoLoad(loaded)); });
  EXPECT_TRUE(restart.IsRunning());
  clock.Advance(0.01);
  loop.Run();
  EXPECT_TRUE(restarted);
  EXPECT_FALSE(restart.IsRunning());
}

}  // namespace
}  // namespace velkor
