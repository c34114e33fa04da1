/*
 * Runs the client's connection sequence against a GameServer inside the test and checks what the
 * player gets from it: loading stages, dialogs, balances and waiting time. Connect() starts
 * CoConnect() as a task and Play() moves the clock and the frames in small steps until the task
 * ends, so the times compared here are simulated seconds. A test sets up trouble, a sign-in or
 * listeners first and then connects. StartProgram() builds a new client context while the server
 * stays, which is how a test turns a new player into a returning one.
 */
#include "analytics/analytics_bindings.h"
#include "base/time/device_clock.h"
#include "commerce/i_store_currency_resolver.h"
#include "config/localizer.h"
#include "framework/loading_progress.h"
#include "framework/server_time.h"
#include "network/account/i_sign_in_flow.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/models/startup_response.h"
#include "player/player_progress_manager.h"
#include "server/game_server.h"
#include "startup/connection_bindings.h"
#include "startup/server_connector.h"
#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/direct_transport.h"
#include "tests/support/recorded_events.h"

namespace velkor::startup {
namespace {

using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;

/// A sign-in that the player declines a few times.
struct HesitantPlayer final : network::ISignInFlow {
  explicit HesitantPlayer(const FrameClock& clock) : clock(clock) {}
  TaskHandle Init() override { return {}; }
  TaskHandle Login(std::string origin) override {
    EXPECT_EQ(origin, "force");
    asked.push_back(clock.RealTime());
    return {};
  }
  TaskHandle Logout() override { return {}; }
  // Login() only records the request, and the fourth one makes the player signed in. The
  // comparison is exact: a fifth request would make this false again.
  bool IsLoggedIn() const override { return asked.size() == 4; }
  bool IsForced() const override { return isForced; }

  bool isForced = false;
  // Held by reference, so the clock must outlive this object; the fixture passes the one of its
  // base class's frames.
  const FrameClock& clock;
  std::vector<double> asked;
};

/// From the first contact to the player's state, with the real game server.
struct ConnectionTest : network::ClientTest {
  ConnectionTest() { StartProgram(); }
  ~ConnectionTest() override {
    // The context refers to members of this class, such as events, signIn and the transport, so it
    // has to end here, before they are destroyed. Lines logged while quitting are then still
    // printed for a failed test.
    Quit();
    if (!HasFailure()) return;
    for (const LogCapture::Line& line : log.Take()) fmt::print("{}: {}\n", line.logger, line.text);
  }

  void StartProgram() {
    // A second call within a test is a restart: the old context goes first, and the stages are
    // cleared below so that they belong to the latest start alone.
    if (context) Quit();
    StartContext(transport, gameServer.Url());
    stages.clear();
    // The progress model comes from the context just built, so each start needs its own listener.
    listening += Get<LoadingProgressModel>().BootstrapSignal().AddListener(
        [this](const std::string&, float progress) { stages.push_back(progress); });
  }

  void AddModules(Context& context) override {
    configProgram.AddTo(context);
    context.AddModule<analytics::AnalyticsBindings>();
    context.AddModule<ConnectionBindings>();
    context.AddModule<TestModule>([this](TestModule& module) {
      // The casts bind the test's own objects under the interface type that the client asks for,
      // not under their concrete type.
      module.Rebind<analytics::IEventTracker>().To(static_cast<analytics::IEventTracker&>(events)).CrossContext();
      module.Bind<commerce::IStoreCurrencyResolver>().To<commerce::AlwaysUsdStoreCurrencyResolver>();
      module.Rebind<network::ISignInFlow>().To(static_cast<network::ISignInFlow&>(signIn));
    });
  }

  void Play(double seconds) {
    // Clock and frames move by the same 0.1 s, which keeps server and client time together.
    // Rounding can add a step: ten additions of 0.1 give slightly less than 1, so Play(1) runs
    // eleven steps, while Play(0.1) runs exactly one.
    for (double time = 0; time < seconds; time += 0.1) {
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
  }
  /// Seconds until the player can play.
  double Connect() {
    const double start = frames.Clock().RealTime();
    // The task advances only while frames run, so the loop below plays single steps. After 60
    // simulated seconds it gives up, and a connection that hangs then fails the check of the
    // outcome instead of blocking the test.
    const TaskHandle connection = context->Runner().Start(Get<ServerConnector>().CoConnect());
    while (connection.IsRunning() && frames.Clock().RealTime() < start + 60) Play(0.1);
    EXPECT_EQ(connection.Outcome(), TaskOutcome::Finished);
    return frames.Clock().RealTime() - start;
  }
  const player::PlayerProgressManager& Player() { return Get<player::PlayerProgressManager>(); }

  // The order of these members matters: the server is given the clock and the transport is given
  // the server, so each must be built before, and destroyed after, the one that uses it.
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  config::ConfigProgram configProgram;
  HesitantPlayer signIn{frames.Clock()};
  analytics::RecordedEvents events;
  server::GameServer gameServer{{.seed = 1}, clock};
  DirectTransport transport{frames, gameServer};
  std::vector<float> stages;  // as the loading bar shows them
};

TEST_F(ConnectionTest, ANewPlayerGetsAnAccountAndTheirState) {
  Connect();
  // Repeated reports are kept. A first start reports 5 and 10 twice, where the returning player of
  // the next test has them once.
  EXPECT_THAT(stages, ElementsAre(1, 5, 5, 10, 10, 15, 15, 17.5f, 20));
  EXPECT_TRUE(Get<ServerConnector>().IsFreshInstall());
  EXPECT_EQ(Player().GetBalances().credits, gameServer.GetWorld().levels.firstCredits);
  EXPECT_EQ(Player().GetLevelInfo().level, 1);
  EXPECT_EQ(Player().GetNextLevelInfo().level, 2);
  EXPECT_EQ(Player().GetIpMatch().city, "Reno");
  EXPECT_EQ(Get<config::Localizer>().CurrentRegionCode(), "us");
  EXPECT_EQ(Get<ServerTime>().GetServerTime().Hour(), 12);
}

TEST_F(ConnectionTest, AReturningPlayerKeepsTheirAccount) {
  Connect();
  StartProgram();
  Connect();
  EXPECT_THAT(stages, ElementsAre(1, 5, 10, 15, 15, 17.5f, 20));
  EXPECT_FALSE(Get<ServerConnector>().IsFreshInstall());
  // Still the first credits and not twice as many: the second start found the account and granted
  // nothing new.
  EXPECT_EQ(Player().GetBalances().credits, gameServer.GetWorld().levels.firstCredits);
}

TEST_F(ConnectionTest, OnlyTheFirstReplyTellsHowLongTheStartTook) {
  const auto reports = [this] {
    return std::ranges::count_if(events.lines, [](auto& line) { return line.starts_with("m/10-als"); });
  };
  Connect();
  EXPECT_EQ(reports(), 1);
  // There is no StartProgram() in between, so the same running client connects again and must not
  // add a second report.
  Connect();
  EXPECT_EQ(reports(), 1);
}

TEST_F(ConnectionTest, WithoutANetworkThePlayerIsAskedUntilThereIsOne) {
  device.SetOnline(false);
  config.SetOverride([](AppConfig& other) { other.networkEndpoint = "https://game.example/"; });
  // The network returns only after two dialogs have been shown. Without this condition the matcher
  // below would prove little, as Each also accepts an empty list.
  listening += frames.At(FrameStep::Network).AddListener([this] {
    if (dialogs.size() < 2) return;
    config.SetOverride({});
    device.SetOnline(true);
  });
  EXPECT_GE(Connect(), 4);
  EXPECT_THAT(dialogs, Each("unreachable"));
}

TEST_F(ConnectionTest, SignInIsAskedForAgainAndAgainWhereItMustBe) {
  signIn.isForced = true;
  Connect();
  ASSERT_EQ(signIn.asked.size(), 4);
  // The first repeat comes by itself after a second. The third and fourth requests belong to the
  // two dialogs and follow without a pause; the tolerance of 0.1 is one step of Play().
  EXPECT_NEAR(signIn.asked[1] - signIn.asked[0], 1, 0.1);
  EXPECT_NEAR(signIn.asked[3] - signIn.asked[1], 0, 0.1) << "from then on when the player says so";
  EXPECT_THAT(dialogs, ElementsAre("sign in", "sign in"));
  EXPECT_EQ(stages.back(), 15) << "the sign-in fetches the player's state itself";
}

TEST_F(ConnectionTest, WithoutAServerThePlayerIsToldSoAndNotAskedToSignIn) {
  Connect();
  StartProgram();
  signIn.isForced = true;
  gameServer.Misbehave({.trouble = server::Trouble::Dropped, .times = 0});
  // Connect() also expects the task to finish, so a lost server must end in these two dialogs and
  // not in endless waiting.
  Connect();
  EXPECT_THAT(dialogs, ElementsAre("error", "error"));
}

TEST_F(ConnectionTest, AStartThatFailsIsRepeatedWithLongerPauses) {
  // A start-up reply without the player's balances is as good as none.
  gameServer.Misbehave({.path = "initial", .trouble = server::Trouble::Status, .status = 500});
  gameServer.Misbehave({.path = "initial", .trouble = server::Trouble::Status, .status = 200});
  gameServer.Misbehave({.path = "initial", .trouble = server::Trouble::BrokenJson});
  // Three spoiled replies cost pauses of 1, 2 and 4 seconds, at least 7 in all, before the fourth
  // try gets a usable one.
  EXPECT_GE(Connect(), 1 + 2 + 4);
  EXPECT_THAT(dialogs, IsEmpty());
  EXPECT_THAT(signals, IsEmpty());
  EXPECT_EQ(Player().GetBalances().credits, gameServer.GetWorld().levels.firstCredits);
}

TEST_F(ConnectionTest, AStartThatIsGivenUpAsksThePlayerNothingMore) {
  gameServer.Misbehave({.path = "initial", .trouble = server::Trouble::Status, .times = 0});
  // Started by hand because Connect() would expect the task to finish, and this one is stopped
  // midway.
  const TaskHandle connection = context->Runner().Start(Get<ServerConnector>().CoConnect());
  Play(20);
  const size_t asked = dialogs.size();
  EXPECT_GT(asked, 0);
  connection.Stop();
  Play(30);
  EXPECT_EQ(dialogs.size(), asked);
}

// The state is taken as a shared pointer by value, so it stays alive across the wait. The other
// two are references, which the test's body must keep valid until the task is done.
Task<> CoReadQuests(std::shared_ptr<const network::StartUpResponse> state, Decimal& credits,
                    const player::PlayerProgressManager& player) {
  EXPECT_EQ(state->levelInfo.level, 1);
  co_await RealSeconds(3);
  credits = player.GetBalances().credits;
}

TEST_F(ConnectionTest, TheStartWaitsForFeaturesThatTakeTheirShareOfTheState) {
  // Three outcomes can be told apart: no value means that the step never ran, -1 that its task did
  // not get to the end, and 0 that it read the balance before the reply's credits were applied.
  std::optional<Decimal> credits;
  listening += Get<network::StartupReplySteps>().quests.AddListener(
      [&](auto& state) { return context->Runner().Start(CoReadQuests(state, credits.emplace(-1), Player())); });
  EXPECT_GE(Connect(), 3);
  EXPECT_EQ(credits, 0) << "what the player owns is shown last";
}

TEST_F(ConnectionTest, FeaturesTakeTheirSharesInOrder) {
  auto& steps = Get<network::StartupReplySteps>();
  std::vector<std::string> order;
  // The inner lambda accepts any arguments, so one helper fits signals with different parameters.
  const auto note = [&order](const char* step) { return [&order, step](const auto&...) { order.push_back(step); }; };
  TaskHandle pools;
  listening += steps.applied.AddListener(note("applied"));
  listening += steps.quests.AddListener([&](auto&) {
    // The pools task lasts a second. If it still runs here, the start did not wait for the handle
    // that the pools step returned.
    order.push_back(pools.IsRunning() ? "too early" : "quests");
    return TaskHandle();
  });
  listening += steps.progressivePools.AddListener([&](auto&) {
    order.push_back("pools");
    return pools = context->Runner().Start([]() -> Task<> { co_await Seconds(1); }());
  });
  // AddOnce keeps this to one entry even if progress is signalled again later.
  listening += Get<EventManager>().playerProgressUpdatedSignal.AddOnce(note("progress"));
  listening += steps.purchaseBonus.AddListener(note("purchases"));
  listening += Get<EventManager>().pellaqAwardsAvailableChanged.AddListener(note("awards"));
  listening += steps.punchCard.AddListener(note("punch card"));
  listening += steps.hourlyBonus.AddListener(note("hourly"));
  Connect();
  // The listeners were added in exactly the reverse order, so this sequence can only come from the
  // start itself.
  EXPECT_THAT(order,
              ElementsAre("hourly", "punch card", "awards", "purchases", "progress", "pools", "quests", "applied"));
}

}  // namespace
}  // namespace velkor::startup
