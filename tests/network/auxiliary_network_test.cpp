/*
 * Holds requests and a waiting task behind an auxiliary network that the test plays itself. The
 * fixture counts the demands to connect, and the tests answer them with a dispatched failure or
 * with silence. Frames then let the waiting parts go on, and the fixture's dialogs and counters
 * show what the player noticed.
 */
#include "network/mobile_server.h"
#include "network/transport/auxiliary_network_manager.h"
#include "tests/network/network_fixture.h"

namespace velkor::network {
namespace {

using Failure = AuxiliaryNetworkFailureType;
using Requirement = AuxiliaryNetworkRequirementType;

struct AuxiliaryNetworkTest : NetworkTest {
  AuxiliaryNetworkTest() {
    listening += Signals().connect.AddListener([this](const HttpHeaders&) { ++connects; });
  }
  AuxiliaryNetworkSignals& Signals() { return Get<AuxiliaryNetworkSignals>(); }
  AuxiliaryNetworkManager& Manager() { return Get<AuxiliaryNetworkManager>(); }
  void RunASecond() {
    for (int frame = 0; frame < 10; ++frame) frames.Run(0.1);
  }
  int connects = 0;
};

TEST_F(AuxiliaryNetworkTest, RequestsWaitUntilItsFailureIsMildEnough) {
  // Mild is the worst failure that still lets requests through: after Serious both heartbeats stay
  // held, after Mild both are sent.
  Get<AuxiliaryNetworkSettings>() = {Requirement::PreAuth, Failure::Mild};
  for (int i = 0; i < 2; ++i) {
    Get<MobileServer>().PerformUnauthenticatedRequest(
        {}, {.getTransaction = [] { return Transaction{.request = Request::Get("heartbeat")}; },
             .onSuccess = {},
             .onFailure = {},
             .onEnd = {}});
  }
  RunASecond();
  // Two waiting requests share one demand to connect.
  EXPECT_EQ(connects, 1);
  Signals().disconnected.Dispatch(Failure::Serious);
  RunASecond();
  EXPECT_EQ(server.Count("heartbeat"), 0U);
  Signals().disconnected.Dispatch(Failure::Mild);
  RunASecond();
  EXPECT_EQ(server.Count("heartbeat"), 2U);
  EXPECT_EQ(requestsShown, 0);
}

TEST_F(AuxiliaryNetworkTest, AfterTheCutOffThePlayerRetriesOrGivesUp) {
  Get<AuxiliaryNetworkSettings>().requirement = Requirement::PostAuth;
  EXPECT_TRUE(Manager().IsAuxiliaryNetworkReady(false)) << "it isn't needed before the session";
  Manager().SetAuthentication({{"Authorization", "token"}});
  EXPECT_EQ(connects, 1);

  const TaskHandle waiting = context->Runner().Start(Manager().CoWaitForAuxiliaryNetwork());
  // The retry has to come first: it leaves the task waiting, so a second cut-off can ask again,
  // and giving up then ends it.
  for (const bool retries : {true, false}) {
    playerRetries = retries;
    Get<EventManager>().networkRestoredSignal.Dispatch();
    RunASecond();
    EXPECT_EQ(waiting.IsRunning(), retries);
    EXPECT_EQ(isAlertShown, retries);
  }
  EXPECT_THAT(dialogs, testing::ElementsAre("timeout", "timeout"));
  EXPECT_EQ(requestsShown, 0);
}

}  // namespace
}  // namespace velkor::network
