/*
 * Checks how a coroutine waits for a value that a callback delivers. The tests take givers from an
 * Answer, let the runner start a task that awaits it, then call or drop the givers. A task that
 * was suspended goes on when the loop runs, so loop.Run() stands between giving and looking at the
 * result. A wait that ends without a value yields nullopt, or false for Answer<>.
 */
#include "base/async/answer.h"

#include "base/async/signal.h"
#include "base/exceptions.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct AnswerTest : testing::Test {
  FrameClock clock;
  TaskLoop loop{clock};
  std::vector<std::string> errors;
  // Members are built in this order and destroyed in reverse, so the clock, the loop and the error
  // list must stay above the runner, which uses them.
  CoroutineRunner runner{loop, [this](const std::exception_ptr& error) { errors.push_back(MessageOf(error)); }};
};

Task<> CoAsk(Answer<int>& answer, std::optional<int>& result) { result = co_await answer; }

TEST_F(AnswerTest, TheFirstValueCounts) {
  Answer<int> answer;
  std::optional<int> result;
  const std::function<void(int)> give = answer.Giver(), other = answer.Giver();
  const TaskHandle asking = runner.Start(CoAsk(answer, result));
  other(5);
  // Both givers serve the same answer, so this 6 comes too late and is ignored.
  give(6);
  EXPECT_TRUE(asking.IsRunning());  // until the frame loop comes to it
  loop.Run();
  EXPECT_EQ(result, 5);
}

TEST_F(AnswerTest, AnAnswerMayComeBeforeTheQuestion) {
  Answer<int> answer;
  std::optional<int> result;
  answer.Giver()(5);
  // The value is already there, so the task doesn't suspend and ends within Start.
  EXPECT_FALSE(runner.Start(CoAsk(answer, result)).IsRunning());
  EXPECT_EQ(result, 5);
}

TEST_F(AnswerTest, ADroppedAnswerReleasesItsTask) {
  Answer<int> answer;
  // Starts with a value, so that nullopt can only come from the resumed task.
  std::optional<int> result = 1;
  std::function<void(int)> give = answer.Giver();
  const TaskHandle asking = runner.Start(CoAsk(answer, result));
  give = nullptr;
  loop.Run();
  EXPECT_FALSE(asking.IsRunning());
  EXPECT_EQ(result, std::nullopt);
}

TEST_F(AnswerTest, AGiverMayBeHandedOutWhileATaskWaits) {
  Answer<int> answer;
  std::optional<int> result;
  std::function<void(int)> first = answer.Giver();
  runner.Start(CoAsk(answer, result));
  const std::function<void(int)> second = answer.Giver();
  // The wait goes on because a second giver still exists; it would end only with the last one.
  first = nullptr;
  second(5);
  loop.Run();
  EXPECT_EQ(result, 5);
}

TEST_F(AnswerTest, ASecondWaiterIsRefused) {
  Answer<int> answer;
  std::optional<int> result;
  const std::function<void(int)> give = answer.Giver();
  runner.Start(CoAsk(answer, result));
  runner.Start(CoAsk(answer, result));
  EXPECT_EQ(errors, std::vector<std::string>{"Only one task can wait for an answer"});
}

Task<> CoAwaitSignal(ReadOnlySignal<>& signal, bool& closed) {
  Answer<> answer;
  // The signal holds the only giver, so destroying the signal ends the wait.
  const Subscription listening = signal.AddOnce(answer.Giver());
  closed = !co_await answer;
}

TEST_F(AnswerTest, ASignalThatGoesAwayReleasesItsWaiter) {
  auto signal = std::make_unique<Signal<>>();
  bool closed = false;
  const TaskHandle waiting = runner.Start(CoAwaitSignal(*signal, closed));
  signal.reset();
  loop.Run();
  EXPECT_TRUE(closed);
}

TEST_F(AnswerTest, GivingAfterTheEndIsHarmless) {
  std::function<void()> give;
  {
    FrameClock shortClock;
    TaskLoop shortLoop(shortClock);
    CoroutineRunner shortRunner(shortLoop, nullptr);
    Answer<> answer;
    give = answer.Giver();
    // The lambda captures nothing and takes the answer as a parameter, as a capture would die with
    // the temporary lambda while the task is suspended.
    shortRunner.Start([](Answer<>& answer) -> Task<> { co_await answer; }(answer));
  }
  give();
}

}  // namespace
}  // namespace velkor
