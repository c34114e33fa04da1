#include "base/answer.h"
#include "base/task_loop.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

struct TaskTest : testing::Test {
  FrameClock clock;
  TaskLoop loop{clock};
  std::vector<std::string> errors;
  CoroutineRunner runner{loop, [this](const std::exception_ptr& error) {
                           try {
                             std::rethrow_exception(error);
                           } catch (const std::exception& e) {
                             errors.emplace_back(e.what());
                           }
                         }};

  void Frame(double seconds = 0.01) {
    clock.Advance(seconds);
    loop.Run();
    loop.RunEndOfFrame();
    loop.FreeAll();
  }
};

Task<int> CoDepth(int depth) {
  if (depth == 0) co_return 0;
  co_return co_await CoDepth(depth - 1) + 1;
}

Task<> CoStore(int& result) { result = co_await CoDepth(10'000); }

TEST_F(TaskTest, TenThousandNestedCallsNeedNoStack) {
  int result = 0;
  EXPECT_EQ(runner.Start(CoStore(result)).Outcome(), TaskOutcome::Finished);
  EXPECT_EQ(result, 10'000);
}

Task<> CoAfter(TaskHandle before, int& ended) {
  co_await before;
  ++ended;
}

Task<> CoOneFrame() { co_await NextFrame(); }

TEST_F(TaskTest, AChainOfStartedTasksEndsInOneFrame) {
  int ended = 0;
  TaskHandle last = runner.Start(CoOneFrame());
  for (int i = 0; i < 10'000; ++i) last = runner.Start(CoAfter(last, ended));
  EXPECT_EQ(ended, 0);
  Frame();
  EXPECT_EQ(ended, 10'000);
}

Task<> CoDeepWait(int depth) {
  if (depth == 0) {
    co_await Seconds(100);
  } else {
    co_await CoDeepWait(depth - 1);
  }
}

TEST_F(TaskTest, StoppingADeepTaskNeedsNoStack) {
  TaskHandle task = runner.Start(CoDeepWait(10'000));
  task.Stop();
  EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
}

Task<> CoAsk(Answer<int>& answer, std::optional<int>& result, bool& ended) {
  result = co_await answer;
  ended = true;
}

TEST_F(TaskTest, AnAnswerThatIsDroppedReleasesItsTask) {
  Answer<int> given, dropped;
  std::function<void(int)> give = given.Giver(), drop = dropped.Giver();
  std::optional<int> first, second;
  bool firstEnded = false, secondEnded = false;
  runner.Start(CoAsk(given, first, firstEnded));
  runner.Start(CoAsk(dropped, second, secondEnded));
  give(5);
  drop = nullptr;
  Frame();
  EXPECT_EQ(first, 5);
  EXPECT_TRUE(secondEnded);
  EXPECT_EQ(second, std::nullopt);
}

}  // namespace
}  // namespace velkor
