#include "analytics/i_event_tracker.h"
#include "framework/event_manager.h"
#include "framework/source.h"
#include "network/i_startup_controller.h"
#include "platform/native_bridge.h"
#include "sequencer/routing/event_action.h"
#include "social/partner/i_brask_event_tracker.h"
#include "tests/support/recorded_events.h"
#include "tests/support/slot_fixture.h"
#include "tests/support/test_context.h"

namespace velkor::startup {
namespace {

struct Partner final : social::IBraskEventTracker {
  void LogNewInstall() override { ++installs; }
  int installs = 0;
};

struct BootHooksTest : SlotTest {
  // The program may still hold partner and events, which are destroyed before the base class's
  // destructor runs, so it has to stop here.
  ~BootHooksTest() override { StopProgram(); }

  Partner partner;
  analytics::RecordedEvents events;
};

TEST_F(BootHooksTest, TheEndOfTheBootIsReportedWithItsDeepLinkAndToThePartner) {
  bind = [this](TestModule& module) {
    module.Rebind<social::IBraskEventTracker>().To(partner).CrossContext();
    module.Rebind<analytics::IEventTracker>().To(events).CrossContext();
  };
  StartProgram();
  // The link is opened between the start and the arrival, so the boot's closing report can still
  // mention it.
  Get<platform::NativeBridge>().OpenDeeplink("dunmarrow://open?source=mail");
  ASSERT_TRUE(ArriveHome());
  EXPECT_TRUE(RunUntil([this] { return partner.installs == 1; }, 5));
  EXPECT_THAT(events.lines, testing::Contains(testing::HasSubstr(R"("dpl":true)")));
  EXPECT_EQ(Get<ISource<sequencer::EventAction>>().Get().actionId, "Root");
  EXPECT_FALSE(HasLogged("before it is set"));
}

TEST_F(BootHooksTest, AStartupReplyWithoutARestartReachesTheMeters) {
  ASSERT_TRUE(OpenSlot());
  // The slot is already open with the old balance, so the meter can show 777,000 only if the new
  // startup reply reaches it.
  ServerChips() = 777'000;
  const TaskHandle startup =
      program->Root().Runner().Start(Get<network::IStartupController>().CoLoopStartupUntilSuccess());
  ASSERT_TRUE(RunUntil([&] { return !startup.IsRunning(); }));
  EXPECT_TRUE(RunUntil([&] { return TextOf("ChipMeter/Text") == "777,000"; }, 3));
}

TEST_F(BootHooksTest, ARestartGetsOverAFailedDownloadOfADocumentThatTheStartupReplyNeeds) {
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Set after the arrival, so the first boot loads undisturbed and the restart is the one to meet
  // the failure, which must end up in the log as error 500.
  server.Misbehave({.path = "yendraconfig/ConfigsMap", .trouble = server::Trouble::Status});
  const TaskHandle restart = Get<EventManager>().restartAppWithStartup.Dispatch();
  EXPECT_TRUE(RunUntil([&] { return !restart.IsRunning(); }));
  EXPECT_TRUE(HasLogged("ErrorCode[500]"));
}

TEST_F(BootHooksTest, ASlotPlaysWithoutTheSocialNetwork) {
  configure = [](AppConfig& config) { config.socialAuthProvider = SocialAuthProvider::Tevash; };
  ASSERT_TRUE(OpenSlot());
  EXPECT_TRUE(Spin());
}

}  // namespace
}  // namespace velkor::startup
