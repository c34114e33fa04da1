/*
 * Checks what the player sees when the network fails: connection dialogs, notices that end play,
 * and the waiting alert. Trouble enters through the error handler or through event signals;
 * dialogs go to the queue and waiting alerts to the alert manager. Callbacks given to the error
 * handler run once the dialog closes or the connection returns. Many tests end with
 * IsScreenFree(), because a lock or an alert left behind would block the player.
 */
#include "base/async/answer.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/device/device.h"
#include "engine/templates/templates.h"
#include "network/account/stored_credentials.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/i_network_error_handler.h"
#include "tests/support/test_context.h"
#include "tests/ui/dialog_fixture.h"
#include "ui/dialogs/alerts/alert.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"

#include <optional>

namespace velkor::ui {
namespace {

using testing::ElementsAre;

struct NetworkDialogsTest : DialogFixture {
  NetworkDialogsTest() {
    configure = [](AppConfig& config) { config.offlineEnabled = false; };
  }
  network::INetworkErrorHandler& Errors() { return Get<network::INetworkErrorHandler>(); }
  void CountRestarts() {
    // The listener has to return a task, so the comma expression counts first and then yields an
    // empty handle.
    counting = Events().restartAppWithStartup.AddListener([this] { return ++restarts, TaskHandle(); });
  }
  int restarts = 0;
  Subscription counting;
};

TEST_F(NetworkDialogsTest, AllWaitersShareOneConnectionDialogAboveAnyWaitingAlert) {
  int retries = 0;
  WaitingAlertScope alert(Events());
  // Raised before the dialog and again while it is open, to show that the alert does not hide the
  // dialog in either order.
  alert.Show("ALERT/NETWORK_WAITING");
  Errors().ShowNetworkTimeoutDialog([&] { ++retries; }, {});
  EXPECT_EQ(Title(), "DIALOG/CONNECTION_TIMEOUT_TITLE");
  alert.Show("ALERT/NETWORK_WAITING");
  // Joins the dialog that is already open instead of queueing a second one: a single title is
  // dismissed, and both callbacks run.
  Errors().ShowNetworkErrorDialog([&] { ++retries; });
  EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/CONNECTION_TIMEOUT_TITLE"));
  EXPECT_EQ(retries, 2);

  // Either signal proves that the server can be reached again, so the dialog must close by itself
  // and run its callback once.
  for (Signal<>* signal : {&Events().networkRestoredSignal, &Get<network::StartupReplySteps>().applied}) {
    retries = 0;
    Errors().ShowNetworkUnreachableDialog([&] { ++retries; }, {});
    EXPECT_EQ(Title(), "DIALOG/CONNECTION_MISSING_TITLE");
    signal->Dispatch();
    EXPECT_TRUE(IsScreenFree());
    EXPECT_EQ(retries, 1);
  }
}

TEST_F(NetworkDialogsTest, AConnectionDialogThatIsDroppedReleasesItsWaiters) {
  Show(DialogPriority::ERROR, "first");
  Answer<> retry;
  Errors().ShowNetworkErrorDialog(retry.Giver());
  // The answer is passed as a parameter and not captured, because the lambda is a temporary that
  // is gone while its coroutine still waits; a capture would be gone with it.
  const TaskHandle waiting = program->Root().Runner().Start([](Answer<>& answer) -> Task<> { co_await answer; }(retry));
  RunFor(0.5);
  // Drops the connection dialog without the player answering it. The coroutine must still end, or
  // a request would wait for ever.
  Queue().DismissAllDialogs();
  EXPECT_TRUE(IsScreenFree());
  EXPECT_FALSE(waiting.IsRunning());
  // A new dialog can open, so the handler has not gone on counting the dropped one as present.
  Errors().ShowNetworkErrorDialog({});
  EXPECT_EQ(Title(), "DIALOG/CONNECTION_ERROR_TITLE");
}

TEST_F(NetworkDialogsTest, RequestsThatFailTogetherEndPlayOnce) {
  CountRestarts();
  Events().serverMaintenanceSignal.Dispatch();
  Events().fatalFailureSignal.Dispatch();
  // Third in a row with no frame in between. The maintenance notice came first and is the one
  // shown; the later signals add neither a dialog nor a restart, and this one's task still ends.
  const TaskHandle request = Events().multipleDeviceActivitySignal.Dispatch();
  EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/SERVER_MAINTENANCE_TITLE"));
  EXPECT_FALSE(request.IsRunning());
  EXPECT_EQ(restarts, 1);
  ASSERT_TRUE(ArriveHome());

  Events().upgradeRequiredSignal.Dispatch();
  // The second pass finds the same title after both the back button and a general dismissal, so
  // this notice cannot be closed by either.
  for (int i = 0; i < 2; ++i) {
    EXPECT_EQ(Title(), "DIALOG/NEW_VERSION_TITLE");
    Queue().OnAndroidBackButtonPressed();
    Queue().DismissAllDialogs();
  }
}

TEST_F(NetworkDialogsTest, AForgottenAccountIsReplacedOnlyWhenThePlayerConfirmsIt) {
  const std::string old = Get<network::StoredCredentials>().GetQvaId();
  Events().accountResetSignal.Dispatch();
  EXPECT_EQ(Title(), "DIALOG/ACCOUNT_LOST_TITLE");
  // The placeholder in the message must have been filled in.
  EXPECT_THAT(dynamic_cast<Dialog&>(*Queue().CurrentDialog()).GetMessage(), testing::Not(testing::HasSubstr("{0}")));
  ASSERT_TRUE(Tap("Ok"));
  Events().accountResetSignal.Dispatch();
  EXPECT_EQ(Title(), "DIALOG/ACCOUNT_RESET_TITLE");
  // The old id has to survive until this second dialog is answered; it differs only after the
  // dismissal and the return home.
  EXPECT_EQ(Get<network::StoredCredentials>().GetQvaId(), old);
  EXPECT_THAT(DismissAll(), ElementsAre("DIALOG/ACCOUNT_RESET_TITLE"));
  ASSERT_TRUE(ArriveHome());
  EXPECT_NE(Get<network::StoredCredentials>().GetQvaId(), old);
}

TEST_F(NetworkDialogsTest, TheLastOfSeveralSlowRequestsKeepsItsAlertAndItsCutOff) {
  int restored = 0;
  const Subscription listening = Events().networkRestoredSignal.AddListener([&] { ++restored; });
  Events().networkRequestStartSignal.Dispatch();
  Events().networkRequestStartSignal.Dispatch();
  // Both requests start at 0 seconds. At 9 there is no alert yet; one request then completes, and
  // at 11 the alert is up for the other, so the completion has not restarted the wait.
  RunFor(9);
  EXPECT_FALSE(IsWaitingAlertShown());
  Events().networkRequestCompleteSignal.Dispatch();
  RunFor(2);
  EXPECT_TRUE(IsWaitingAlertShown());
  // The alert consumes the back button.
  EXPECT_TRUE(Get<IAlertManager>().OnAndroidBackButtonPressed());
  // The remaining request never completes. By 31 seconds the cut-off has reported the network as
  // restored, once, and removed the alert.
  RunFor(20);
  EXPECT_EQ(restored, 1);
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(NetworkDialogsTest, AFeaturesAlertOutlastsEarlierHidesAndSlowRequests) {
  WaitingAlertScope purchase(Events());
  for (const double secondsIntoTheHide : {0.0, 0.15}) {
    purchase.Show("ALERT/NETWORK_WAITING");
    RunFor(0.5);
    purchase.Hide();
    // With zero no frame runs at all, so the new alert follows the hide directly; with 0.15 it
    // arrives while the old one is still closing.
    if (secondsIntoTheHide > 0) RunFor(secondsIntoTheHide);
    purchase.Show("ALERT/LOAD_DIALOG");
    RunFor(1);
    EXPECT_TRUE(IsWaitingAlertShown()) << secondsIntoTheHide;
  }
  // A request slow enough to raise an alert of its own starts and completes meanwhile. Its end
  // must not take down the alert that the purchase still holds.
  Events().networkRequestStartSignal.Dispatch();
  RunFor(11);
  Events().networkRequestCompleteSignal.Dispatch();
  RunFor(1);
  EXPECT_TRUE(IsWaitingAlertShown());
  purchase.Hide();
  EXPECT_TRUE(IsScreenFree());

  // A dialog frame cannot serve as an alert: the result is empty, and the attempt must not leave
  // the screen blocked.
  EXPECT_FALSE(Get<IAlertManager>().ShowAlert(*engine->resources.Load<Template>("Prefabs/Dialogs/Frame")));
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(NetworkDialogsTest, AnAlertThatIsReplacedDoesNotTakeItsSuccessorAlong) {
  const Shared<Template> prefab = engine->resources.Load<Template>("Prefabs/Alerts/WaitingAlert");
  const Ref<Alert> first = Get<IAlertManager>().ShowAlert(*prefab);
  RunFor(1);
  Get<IAlertManager>().ShowAlert(*prefab);
  RunFor(1);
  // The reference turns empty once its alert has been destroyed. The view lock has to outlive
  // that, because the second alert still needs it.
  EXPECT_FALSE(first);
  EXPECT_TRUE(IsWaitingAlertShown());
  EXPECT_TRUE(Get<ViewLockerManager>().IsLocked());
  Get<IAlertManager>().DismissAlert();
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(NetworkDialogsTest, AnAlertThatAnotherReplacesWhileItOpensLeavesTheScreenFree) {
  WaitingAlertScope login(Events()), dialog(Events());
  const Subscription locked =
      Get<ViewLockerManager>().LockViewSignal().AddOnce([&dialog] { dialog.Show("ALERT/LOAD_DIALOG"); });
  login.Show("ALERT/NETWORK_WAITING");
  RunFor(1);
  EXPECT_TRUE(IsWaitingAlertShown());
  dialog.Hide();
  login.Hide();
  EXPECT_TRUE(IsScreenFree());
}

TEST_F(NetworkDialogsTest, AMissingAssetDoesNotStopTheRequestTimer) {
  auto& bundles = Get<config::IAssetBundleLoader>();
  int reports = 0;
  const Subscription listening = bundles.AssetBundleErrorSignal().AddListener([&](auto&...) { ++reports; });
  Events().networkRequestStartSignal.Dispatch();
  // The asset does not exist, so loading fails while the request is running. Eleven seconds is
  // long enough for a slow request to raise its alert, which must still appear.
  Factory().ShowDialogInAssetBundle(DialogPriority::DEFAULT, "dunmarrow/common", "Nothing", {}, [] {});
  RunFor(11);
  ASSERT_GT(reports, 0);
  EXPECT_TRUE(IsWaitingAlertShown());
}

// Uses the plain program fixture, because the device has to be offline before startup begins.
TEST_F(ProgramTest, TheConnectionDialogNeedsNeitherNetworkNorCache) {
  bind = [](TestModule& module) { module.GetInstance<Device>().SetOnline(false); };
  configure = [](AppConfig& config) { config.networkEndpoint = "http://example.invalid/"; };
  StartProgram();
  // Two messages mean that the attempt made after the first dialog failed as well and asked again.
  EXPECT_TRUE(RunUntil([&] { return messages.size() == 2; }));
  EXPECT_THAT(messages, testing::Each("DIALOG/CONNECTION_MISSING_TITLE"));
}

}  // namespace
}  // namespace velkor::ui
