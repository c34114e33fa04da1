/*
 * Takes a running client through restarts and changes of screen, and checks what they leave
 * behind: memory, dialogs, the account, asset bundles and the session. The fixture's constructor
 * already brings the player home, so tests begin in the lobby; those that install an interceptor
 * stop the program first and start it again. Restarts are dispatched as events that return a task,
 * and Finishes runs frames until that task has ended and the lobby is shown.
 */
#include "config/i_asset_bundle_loader.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/stored_credentials.h"
#include "network/mobile_server.h"
#include "network/transport/network_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/memory_in_use.h"
#include "tests/support/program_fixture.h"
#include "tests/support/steady_server.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/view_locker_manager.h"

namespace velkor::startup {
namespace {

struct RestartTest : ProgramTest {
  // GoogleTest's ASSERT macros can't be used in a constructor, so a failed arrival is reported
  // here but the test still runs.
  RestartTest() {
    StartProgram();
    EXPECT_TRUE(ArriveHome());
  }
  EventManager& Events() { return Get<EventManager>(); }

  /// Whether its task ends, and the player is home.
  bool Finishes(const TaskHandle& restart) {
    // The limit of 12,000 frames lets a restart that is stuck fail the test instead of hanging it.
    for (int frame = 0; frame < 12'000 && restart.IsRunning(); ++frame) RunFrame();
    return !restart.IsRunning() && RunUntil([this] { return IsHome(); }, 2);  // the cards slide in
  }
  /// As if the player had chosen another screen.
  bool GoHome() {
    // Starts the current action once more, so a whole transition runs although the destination
    // stays the same.
    return Finishes(Get<sequencer::IActionRouter>().StartAction(*Get<ui::IMainController>().GetCurrentAction()));
  }
};

TEST_F(RestartTest, PlayersComeHomeAgainAHundredTimesWithoutLeavingAnythingBehind) {
  KeepServerFromGrowing(*this);
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  int loads = 0;
  const auto load = [this, &loads] {
    ++loads;
    // The load takes a second, so the restart really has to wait for it. The coroutine's lambda
    // must not capture anything: the closure is gone after this statement, while the coroutine
    // still runs.
    return program->Root().Runner().Start([]() -> Task<> { co_await Seconds(1); }());
  };
  size_t before = 0;
  // Four restarts in each of 25 rounds make the hundred.
  for (int round = 0; round < 25; ++round) {
    ASSERT_TRUE(Finishes(Events().restartAppWithStartup.Dispatch()));
    ASSERT_TRUE(Finishes(Events().restartAppWithLoadAndStartup.Dispatch(load)));
    ASSERT_TRUE(Finishes(Events().restartAppNoStartup.Dispatch()));
    ASSERT_TRUE(Finishes(Events().refreshedManifest.Dispatch()));
    log.Take();
    // Measured after the fifth round, when what is loaded only once is in place. The 80 restarts
    // that follow may add less than 300,000 bytes together, so a steady leak of 3,750 bytes per
    // restart is noticed.
    if (round == 4) before = MemoryInUse();
  }
  EXPECT_EQ(loads, 25);
  EXPECT_LT(MemoryInUse(), before + 300'000) << "it varies by some 80 KB between runs";
  EXPECT_THAT(messages, testing::IsEmpty());
}

TEST_F(RestartTest, ARestartBuildsWhatTheHudLacks) {
  ASSERT_TRUE(RunUntil([this] { return FindActive("StoreButton"); }, 3));
  FindActive("StoreButton")->Destroy();
  EXPECT_TRUE(Finishes(Events().restartAppWithStartup.Dispatch()));
  EXPECT_TRUE(RunUntil([this] { return FindActive("StoreButton"); }, 3));
}

TEST_F(RestartTest, AnActionWithoutADestinationYetWaitsForItsReroute) {
  sequencer::EventAction home = *Get<ui::IMainController>().GetCurrentAction(), somewhere;
  somewhere.system = sequencer::EventActionSystem::ExpectedReroute;
  const TaskHandle transition = Get<sequencer::IActionRouter>().StartAction(somewhere);
  for (int frame = 0; frame < 300; ++frame) RunFrame();
  EXPECT_TRUE(transition.IsRunning());
  EXPECT_FALSE(IsHome());
  // Marks the action as the answer to the transition that is waiting. The task started above must
  // then end, rather than a second one beside it.
  home.isReroute = true;
  Get<ui::IMainController>().Transition(home, {});
  EXPECT_TRUE(Finishes(transition));
}

TEST_F(RestartTest, ARestartTakesThePlaceOfOneThatIsStuck) {
  // A load of a billion seconds, which can't end by itself during the test.
  const TaskHandle stuck = Events().restartAppWithLoadAndStartup.Dispatch(
      [this] { return program->Root().Runner().Start([]() -> Task<> { co_await Seconds(1e9); }()); });
  for (int frame = 0; frame < 100; ++frame) RunFrame();
  EXPECT_FALSE(IsHome());
  EXPECT_TRUE(Finishes(Events().restartAppWithStartup.Dispatch()));
  // The new restart must end the old task, too, or whoever waits for it would wait on.
  EXPECT_FALSE(stuck.IsRunning());
}

TEST_F(RestartTest, ARestartAtTheBeginningOfAChangeOfScreenDecidesWhereItLeads) {
  int screens = 0;
  const Subscription loading = Events().subViewLoadSignal.AddListener([&screens] { ++screens; });
  Get<ui::IMainController>().Transition(*Get<ui::IMainController>().GetCurrentAction(),
                                        {.type = sequencer::TransitionType::Menu});
  // No frame has run since the transition began, so the restart meets it at its very start. One
  // loaded screen shows that the two became one.
  EXPECT_TRUE(Finishes(Events().restartAppNoStartup.Dispatch()));
  EXPECT_EQ(screens, 1);
}

TEST_F(RestartTest, AnAccountThatTheServerForgotMakesRoomForANewOne) {
  Get<PlayerPrefs>().SetInt(PlayerPrefsKey::PlayerPrefs_MusicOn, 0);
  const std::string old = Get<network::StoredCredentials>().GetQvaId();
  Events().accountResetSignal.Dispatch();
  // Lets the reset take hold first; right after the dispatch the player is still in the old lobby.
  RunFrame();
  EXPECT_TRUE(ArriveHome());
  EXPECT_NE(Get<network::StoredCredentials>().GetQvaId(), old);
  // The default is 1, so a setting lost together with the account would show as 1 and not as 0.
  EXPECT_EQ(Get<PlayerPrefs>().GetInt(PlayerPrefsKey::PlayerPrefs_MusicOn, 1), 0);
}

TEST_F(RestartTest, AFailureOnTheWayBackIsToldAndTriedAgain) {
  server.Misbehave({.path = "initial", .trouble = server::Trouble::Status, .times = 5, .status = 503});
  EXPECT_TRUE(Finishes(Events().restartAppWithStartup.Dispatch()));
  EXPECT_THAT(messages, testing::Contains("DIALOG/CONNECTION_ERROR_TITLE"));
}

TEST_F(RestartTest, PlayingHereOpensTheGameThatThePlayerHasTapped) {
  server.Misbehave({.path = "Velkor/LanternMoor/state",
                    .trouble = server::Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"SessionAcquiredElsewhere", true}})});
  ASSERT_TRUE(TapCard("LanternMoor"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("SpinButton"); }));
  // Looks again after two seconds, in case the restart still leads to the lobby after the game has
  // opened.
  RunFor(2);
  EXPECT_TRUE(FindActive("SpinButton"));
  EXPECT_THAT(messages, testing::ElementsAre("DIALOG/MULTIPLE_DEVICE_TITLE"));

  Finishes(Events().restartAppWithStartup.Dispatch());
  EXPECT_TRUE(IsHome()) << "any other restart ends there";
}

TEST_F(RestartTest, NothingEndsThePlayOnTheOtherDeviceUntilThePlayerWantsIt) {
  StopProgram();
  int sessions = 0;
  interceptor = [&](const server::HttpRequest& request) {
    // The comparison adds 1 for a session request and 0 for any other.
    sessions += request.path == "session";
    return server.Answer(request);
  };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // The start has opened a session of its own, which must not count.
  sessions = 0;
  dismissesMessages = false;
  server.Misbehave({.path = "balances",
                    .trouble = server::Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"SessionAcquiredElsewhere", true}})});
  const auto ask = [this] {
    network::ServerCall call;
    call.kind = network::CallKind::Background;
    call.getTransaction = [] { return network::Transaction{network::Request::Get("balances")}; };
    return Get<network::MobileServer>().PerformAuthenticatedRequest(call);
  };
  const TaskHandle refused = ask();
  RunFor(3);
  // A second call after the refusal must end as well, without opening a session that would take
  // the play away from the other device.
  const TaskHandle next = ask();
  RunFor(3);
  EXPECT_FALSE(next.IsRunning());
  EXPECT_EQ(sessions, 0);

  dismissesMessages = true;
  EXPECT_TRUE(RunUntil([&] { return sessions > 0 && IsHome(); }));
}

TEST_F(RestartTest, ComponentsAreFreedBeforeTheServicesThatTheyUse) {
  struct Panel final : Component {
    Subscription dialogsHeldBack;
  };
  std::vector<std::string> freed;
  // The text is copied into the inner lambda, which runs long after note has returned; freed is
  // only referred to and has to outlive StopProgram.
  const auto note = [&freed](std::string what) { return [&freed, what] { freed.push_back(what); }; };
  program->Root().AddValueBinding(std::make_unique<Subscription>(note("service")));
  FindActive("RootContext")->AddComponent<Panel>().dialogsHeldBack = Subscription(note("component"));
  StopProgram();
  EXPECT_THAT(freed, testing::ElementsAre("component", "service"));
}

TEST_F(RestartTest, TheNextScreenTakesTheMemoryOfTheLast) {
  auto& bundles = Get<config::IAssetBundleLoader>();
  bundles.DownloadBundlesIfRequired({"dunmarrow/lanternmoor"}, {});
  for (int frame = 0; frame < 12'000 && bundles.AreBundlesDownloading({"dunmarrow/lanternmoor"}); ++frame) RunFrame();
  EXPECT_TRUE(bundles.AreBundlesLoaded({"dunmarrow/lanternmoor", "dunmarrow/common"}));
  EXPECT_TRUE(GoHome());
  EXPECT_FALSE(bundles.AreBundlesLoaded({"dunmarrow/lanternmoor"}));
  // The bundle shared with other screens stays, while the game's own is given up.
  EXPECT_TRUE(bundles.AreBundlesLoaded({"dunmarrow/common"}));
}

TEST_F(RestartTest, WhatHasChangedOnTheServerComesWithTheNextScreen) {
  bool hasChanged = false;
  StopProgram();
  interceptor = [&](const server::HttpRequest& request) {
    server::HttpReply reply = server.Answer(request);
    // Once hasChanged is set, the manifest names another YendraConfigUrl; other replies pass
    // unchanged.
    if (hasChanged && request.path == "yendra/manifest") {
      reply.body = Json::Parse(reply.body).Set("YendraConfigUrl", server.Url() + "yendraconfig/").ToText();
    }
    return reply;
  };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  int refreshes = 0;
  const Subscription listening = Events().refreshedManifest.AddListener([&] { return ++refreshes, TaskHandle(); });
  hasChanged = true;
  EXPECT_TRUE(GoHome());
  EXPECT_EQ(refreshes, 0) << "the last look was a moment ago";
  // Lets enough time pass for the client to look at the manifest again. The same way home then
  // finds the change, and must refresh exactly once.
  engine->frames.Run(301);
  EXPECT_TRUE(GoHome());
  EXPECT_EQ(refreshes, 1);
  EXPECT_THAT(messages, testing::IsEmpty());
}

}  // namespace
}  // namespace velkor::startup
