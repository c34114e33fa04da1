/*
 * Starts tasks that fail in the running program and checks the error dialog, the tracked events
 * and the restart that follow. The tracker's binding has to be set before the program starts.
 */
#include "base/not_supported_exception.h"
#include "framework/event_manager.h"
#include "tests/support/program_fixture.h"
#include "tests/support/recorded_events.h"
#include "tests/support/test_context.h"

namespace velkor::ui {
namespace {

template <class Error>
Task<> CoThrow() {
  // The wait makes the error surface in a later frame instead of inside Start.
  co_await NextFrame();
  throw Error("on purpose");
}

struct ExceptionHandlerTest : ProgramTest {
  // The program is stopped here because it still uses tracker, which is destroyed before the base
  // class's destructor runs.
  ~ExceptionHandlerTest() override { StopProgram(); }
  analytics::RecordedEvents tracker;
};

TEST_F(ExceptionHandlerTest, FailedTasksAreEachReportedAndShareOneDialogThatRestarts) {
  bind = [this](TestModule& module) { module.Rebind<analytics::IEventTracker>().To(tracker).CrossContext(); };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  int restarts = 0;
  const Subscription listening = Get<EventManager>().initialLoadCompleteSignal.AddListener([&] { ++restarts; });

  // This type of error brings up no dialog; the two e-Generic lines expected at the end belong to
  // the other two tasks.
  Get<CoroutineRunner>().Start(CoThrow<NotSupportedException>());
  RunFor(2);
  EXPECT_THAT(messages, testing::IsEmpty());

  Get<CoroutineRunner>().Start(CoThrow<std::runtime_error>());
  Get<CoroutineRunner>().Start(CoThrow<std::runtime_error>());
  ASSERT_TRUE(RunUntil([&] { return restarts > 0 && IsHome(); }));
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/GENERIC_ERROR_TITLE"));
  EXPECT_THAT(tracker.lines, testing::Contains(testing::HasSubstr("e-Generic")).Times(2));
}

}  // namespace
}  // namespace velkor::ui
