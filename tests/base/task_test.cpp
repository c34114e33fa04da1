/*
 * Runs coroutine tasks on a loop whose clock the tests advance by hand, so frames and times are
 * exact. A runner or a scope starts tasks and returns handles; a task runs at once up to its first
 * wait, and the loop resumes it in a later frame. The tests check how tasks end (finished, failed
 * or stopped), who hears of it, and that owners may vanish while their tasks run. Others check
 * that very deep or long chains need no deep stack, and in which frame each kind of wait ends.
 */
#include "base/async/task_loop.h"
#include "base/log/log_capture.h"

#include <gmock/gmock.h>

namespace velkor {
namespace {

using testing::ElementsAre;

struct TaskTest : testing::Test {
  FrameClock clock;
  TaskLoop loop{clock};
  std::vector<std::string> errors, events;
  // Declared last and so destroyed first, while the loop and the lists that its tasks and handler
  // write to still exist.
  CoroutineRunner runner{loop, [this](const std::exception_ptr& error) { errors.push_back(MessageOf(error)); }};

  // The order matters: the clock moves before tasks test their waits, and objects given to
  // `FreeLater` go last, when no task is running.
  void Frame(double seconds = 0.01) {
    clock.Advance(seconds);
    loop.Run();
    loop.RunEndOfFrame();
    loop.FreeAll();
  }

  Task<> CoNote(std::string event) {
    events.push_back(std::move(event));
    co_return;
  }
  // Takes its parameters by value, because they have to live in the coroutine's frame across the
  // wait.
  Task<> CoNoteAfter(TaskHandle task, std::string event) {
    // Awaiting a handle gives the outcome and doesn't throw, even if that task failed.
    const TaskOutcome outcome = co_await task;
    events.push_back(event + (outcome == TaskOutcome::Finished ? " finished"
                              : outcome == TaskOutcome::Failed ? " failed"
                                                               : " stopped"));
  }
};

// Each level waits for the one below and adds 1, so the result equals the depth.
Task<int> CoDepth(int depth) {
  if (depth == 0) co_return 0;
  co_return co_await CoDepth(depth - 1) + 1;
}

Task<> CoStore(int& result) { result = co_await CoDepth(10'000); }

TEST_F(TaskTest, TenThousandNestedCallsNeedNoStack) {
  int result = 0;
  // Nothing in here waits for a frame, so the task has finished by the time `Start` returns.
  EXPECT_EQ(runner.Start(CoStore(result)).Outcome(), TaskOutcome::Finished);
  EXPECT_EQ(result, 10'000);
}

Task<> CoAfter(TaskHandle before, int& ended) {
  co_await before;
  ++ended;
}

Task<> CoFrames(int count) {
  for (int i = 0; i < count; ++i) co_await NextFrame();
}

TEST_F(TaskTest, AChainOfStartedTasksEndsInOneFrame) {
  int ended = 0;
  TaskHandle last = runner.Start(CoFrames(1));
  // Each task waits for the one before it, and only the first waits for a frame. Its end has to
  // wake all 10,000 within that one frame.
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
  // Destroys 10,000 nested frames, which must not be done by recursion.
  task.Stop();
  EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
}

Task<> CoThrow(std::string text) {
  co_await NextFrame();
  throw std::runtime_error(text);
}

// An awaited `Task` throws into its caller, so the first error is caught here. The second leaves
// the started task, which makes it fail and sends the error to the runner's handler.
Task<> CoCatch(std::string& caught) {
  try {
    co_await CoThrow("inner");
  } catch (const std::exception& error) {
    caught = error.what();
  }
  co_await CoThrow("outer");
}

TEST_F(TaskTest, ACallThrowsAndAStartedTaskFails) {
  std::string caught;
  const TaskHandle task = runner.Start(CoCatch(caught));
  runner.Start(CoNoteAfter(task, "first"));
  runner.Start(CoNoteAfter(task, "second"));
  // The first frame throws `inner` and begins the second call, which waits for a frame of its own;
  // `outer` follows in the next.
  Frame();
  EXPECT_EQ(caught, "inner");
  Frame();
  // The task has already ended, so this waiter gets its outcome without another frame. The error
  // is still reported just once, however many wait.
  runner.Start(CoNoteAfter(task, "late"));
  EXPECT_THAT(errors, ElementsAre("outer"));
  EXPECT_THAT(events, ElementsAre("first failed", "second failed", "late failed"));
}

// An exception from the handler must not escape through the loop; it is logged with the task's own
// error.
TEST_F(TaskTest, AFailingErrorHandlerIsLogged) {
  CoroutineRunner bad(loop, [](const std::exception_ptr&) { throw std::runtime_error("no dialog"); });
  LogCapture log;
  const TaskHandle task = bad.Start(CoThrow("no bundle"));
  Frame();
  EXPECT_EQ(task.Outcome(), TaskOutcome::Failed);
  EXPECT_THAT(log.Take(), ElementsAre(testing::Field(&LogCapture::Line::text,
                                                     "The handler of a task's error, 'no bundle', failed: no dialog")));
}

/// Stops the tasks of its own scope in different places, then goes on as far as it is let.
struct TaskThatStopsItself {
  explicit TaskThatStopsItself(CoroutineRunner& runner) : tasks(runner) {}

  // Awaited, this is part of the calling task; started, it is a second task of the same scope, and
  // stops itself too.
  Task<> CoStop() {
    tasks.StopAll();
    co_return;
  }
  Task<> CoRun(std::string where) {
    if (where == "itself") tasks.StopAll();
    if (where == "a call") co_await CoStop();
    if (where == "a started task") tasks.Start(CoStop());
    if (where == "a condition") {
      co_await Until([this, tested = false]() mutable {
        // The first test only sets `tested`, so the task is really waiting when the second one
        // stops it.
        if (std::exchange(tested, true)) tasks.StopAll();
        return false;
      });
    }
    if (where == "a condition that holds") {
      // Stops the task and yet reports success, which must not let the task go on.
      co_await Until([this] {
        tasks.StopAll();
        return true;
      });
      wentOn = true;
    }
    if (where == "a call that waits") co_await CoWaitAndStop();
    co_await TaskHandle();  // ready at once, and yet the end
    wentOn = true;
  }
  Task<> CoWaitAndStop() {
    co_await NextFrame();
    tasks.StopAll();
    // Would need no frame, but a stopped task ends at its next `co_await`, even inside a call.
    co_await CoFrames(0);
    wentOn = true;
  }

  TaskScope tasks;
  bool wentOn = false;
};

TEST_F(TaskTest, ATaskThatStopsItselfGoesNoFurtherThanTheNextWait) {
  for (const char* where :
       {"itself", "a call", "a started task", "a condition", "a condition that holds", "a call that waits"}) {
    SCOPED_TRACE(where);
    TaskThatStopsItself host(runner);
    const TaskHandle task = host.tasks.Start(host.CoRun(where));
    Frame();
    EXPECT_EQ(task.Outcome(), TaskOutcome::Stopped);
    EXPECT_FALSE(host.wentOn);
  }
}

/// A screen with a runner of its own, which one of its tasks closes.
struct Screen {
  explicit Screen(TaskLoop& loop) : runner(loop, nullptr), tasks(runner) {}
  Task<> CoClose(std::unique_ptr<Screen>& self) {
    co_await NextFrame();
    TaskLoop& loop = runner.Loop();
    // Freeing the screen here would destroy this coroutine while it runs. The loop takes it over
    // and frees it in `FreeAll`, at the end of the frame, so the members can be used until the
    // next wait.
    loop.FreeLater(std::move(self));
    name += " closes";  // still there
    co_await NextFrame();
    name += " too late";
  }
  std::string name = "a name that is not stored within the string";
  CoroutineRunner runner;
  // Declared last, so the tasks are stopped before `runner` and `name` go.
  TaskScope tasks;
};

TEST_F(TaskTest, AHostMayGoWhileItsTaskRuns) {
  auto screen = std::make_unique<Screen>(loop);
  const TaskHandle closing = screen->tasks.Start(screen->CoClose(screen));
  // Runs on the fixture's runner, so it outlives the screen and can hear of the stop. The screen
  // is freed after the loop has run, so the test gives it a second frame.
  runner.Start(CoNoteAfter(closing, "closing"));
  Frame();
  EXPECT_FALSE(screen);
  EXPECT_EQ(closing.Outcome(), TaskOutcome::Stopped);
  Frame();
  EXPECT_THAT(events, ElementsAre("closing stopped"));
}

/// A frame that owns others' host: stopping it stops them.
Task<> CoOwn(std::unique_ptr<TaskScope> scope) {
  // `scope` lives in this coroutine's frame, so destroying the frame stops the inner task as well.
  scope->Start(CoDeepWait(0));
  co_await Seconds(1);
}

TEST_F(TaskTest, AClosedRunnerStopsAllAndStartsNothing) {
  auto runner = std::make_unique<CoroutineRunner>(loop, nullptr);
  TaskScope scope(*runner);
  const TaskHandle first = scope.Start(CoOwn(std::make_unique<TaskScope>(*runner)));
  const TaskHandle second = runner->Start(CoOwn(std::make_unique<TaskScope>(*runner)));
  // Stopping either task destroys the scope it owns, which stops another task of the same runner
  // while `Close` is still at work.
  runner->Close();
  EXPECT_EQ(first.Outcome(), TaskOutcome::Stopped);
  EXPECT_EQ(second.Outcome(), TaskOutcome::Stopped);
  // A closed runner doesn't run the task at all: the handle comes back as stopped, and `events`
  // stays empty.
  EXPECT_EQ(runner->Start(CoNote("late")).Outcome(), TaskOutcome::Stopped);
  EXPECT_EQ(TaskScope(*runner).Start(CoNote("late")).Outcome(), TaskOutcome::Stopped);
  runner.reset();
  // The scope outlives its runner here and has to notice that it is gone.
  EXPECT_EQ(scope.Start(CoNote("later")).Outcome(), TaskOutcome::Stopped);
  EXPECT_THAT(events, ElementsAre());
}

TEST_F(TaskTest, AClaimOutlivesTheDialogThatWaitsForIt) {
  TaskScope wallet(runner);
  auto dialog = std::make_unique<TaskScope>(runner);
  const TaskHandle claim = wallet.Start(CoFrames(2));
  const TaskHandle waiting = dialog->Start(CoNoteAfter(claim, "claim"));
  // Stops only the waiting task. The claim belongs to `wallet`, and awaiting a handle doesn't make
  // the waiter its owner.
  dialog.reset();
  EXPECT_EQ(waiting.Outcome(), TaskOutcome::Stopped);
  Frame();
  Frame();
  EXPECT_EQ(claim.Outcome(), TaskOutcome::Finished);
  EXPECT_THAT(events, ElementsAre());
}

TEST_F(TaskTest, TasksRunInParallelUntilTheLastHasEnded) {
  // With no tasks to wait for, the handle is empty.
  EXPECT_FALSE(runner.RunInParallel({}));
  const TaskHandle stopped = runner.Start(CoFrames(9));
  const TaskHandle all =
      runner.RunInParallel({runner.Start(CoFrames(2)), TaskHandle(), runner.Start(CoThrow("one")), stopped});
  // A stopped, failed or empty task counts as ended, so only the one of two frames holds the whole
  // up, and the result is still `Finished`.
  stopped.Stop();
  Frame();
  EXPECT_TRUE(all.IsRunning());
  Frame();
  EXPECT_EQ(all.Outcome(), TaskOutcome::Finished);
}

struct WaitTest : TaskTest {
  template <class Wait>
  Task<> CoWait(Wait wait, std::string event) {
    co_await wait;
    events.push_back(std::move(event));
  }
  template <class Wait>
  void Start(Wait wait, std::string event) {
    runner.Start(CoWait(std::move(wait), std::move(event)));
  }
  std::vector<std::string> EventsOf(double seconds) {
    Frame(seconds);
    return std::exchange(events, {});
  }
};

TEST_F(WaitTest, WaitsEndInTheirFrame) {
  // Game time runs at half speed. After the four frames 0.09, 0.11, 0.19 and 0.21 real seconds
  // have passed, but 0.045, 0.055, 0.095 and 0.105 game seconds, so the waits of 0.1 end in the
  // second and the fourth frame.
  clock.SetTimeScale(0.5);
  Start(Seconds(0.1), "0.1 game seconds");
  Start(RealSeconds(0.1), "0.1 real seconds");
  Start(Seconds(0), "no time");
  Start(Until([this] { return clock.Frame() == 2; }), "a condition");
  Start(Until([] { return true; }), "a condition that holds");
  // A condition that already holds doesn't wait, so its event comes before any frame.
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("a condition that holds"));
  EXPECT_THAT(EventsOf(0.09), ElementsAre("no time"));
  EXPECT_THAT(EventsOf(0.02), ElementsAre("0.1 real seconds", "a condition"));
  EXPECT_THAT(EventsOf(0.08), ElementsAre());
  EXPECT_THAT(EventsOf(0.02), ElementsAre("0.1 game seconds"));
}

TEST_F(WaitTest, ATenthOfASecondIsSixFrames) {
  // Lets the clock gather rounding errors first. Six sixtieths are 0.1 only up to rounding, and
  // `0.1f` is slightly more than 0.1, yet the wait must end in the sixth frame and not the
  // seventh.
  for (int i = 0; i < 100; ++i) Frame(1.0 / 60);
  Start(Seconds(0.1f), "0.1 seconds");
  for (int i = 0; i < 5; ++i) EXPECT_THAT(EventsOf(1.0 / 60), ElementsAre());
  EXPECT_THAT(EventsOf(1.0 / 60), ElementsAre("0.1 seconds"));
}

Task<> CoCountWaits(double seconds, int& count) {
  // The limit of 100 ends the loop even if a wait should take no time.
  for (; count < 100; ++count) co_await Seconds(seconds);
}

TEST_F(WaitTest, TheShortestWaitLastsAFrame) {
  int count = 0;
  // A frame of 0.01 seconds has room for 100,000 such waits, but each must take a frame of its
  // own.
  runner.Start(CoCountWaits(1e-7, count));
  for (const int frames : {1, 2, 3}) {
    Frame();
    EXPECT_EQ(count, frames);
  }
}

TEST_F(WaitTest, TheNextFrameIsNeverThisOne) {
  // Moves the clock without running the loop, so the tasks start in the middle of a frame. The
  // `Run` below belongs to that same frame and must not end their waits.
  clock.Advance(0.01);
  Start(NextFrame(), "next frame");  // by an input handler, say
  Start(Seconds(0), "no time");
  // A time that is no number acts like 0 and doesn't wait forever.
  Start(Seconds(std::nan("")), "no number");
  Start(EndOfFrame(), "end of frame");
  loop.Run();
  EXPECT_THAT(events, ElementsAre());
  loop.RunEndOfFrame();
  EXPECT_THAT(std::exchange(events, {}), ElementsAre("end of frame"));
  EXPECT_THAT(EventsOf(0.01), ElementsAre("next frame", "no time", "no number"));
}

TEST_F(WaitTest, AConditionThatThrowsFailsItsTask) {
  // The test made at the start sees frame 0 and gives false. The one in the first frame throws
  // inside the loop, which must pass the error to the task's runner.
  Start(Until([this]() -> bool { return clock.Frame() > 0 ? throw std::runtime_error("gone") : false; }), "never");
  Frame();
  EXPECT_THAT(errors, ElementsAre("gone"));
}

}  // namespace
}  // namespace velkor
