/*
 * Plays one client against the real game server while that server misbehaves, and checks that each
 * call ends, what the player gets to see and how many bets are booked. A loopback transport and a
 * clock moved by hand join the two, so long timeouts pass without real waiting. `Cases` is one
 * table of faults, which the three tests aim at the spin, the balances and the session by setting
 * its path. Each round sets a fault, asks through `Ask`, clears the fault and asks for the
 * balances again to prove that the client still works.
 */
#include "base/time/device_clock.h"
#include "network/account/anonymous_account_creater.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "network/session_controller.h"
#include "network/transport/network_manager.h"
#include "server/game_server.h"
#include "tests/network/network_fixture.h"
#include "tests/support/loopback_transport.h"

namespace velkor::network {
namespace {

using server::Trouble;
using testing::AllOf;
using testing::HasSubstr;
using testing::Not;

struct SpinReply {
  std::vector<int> stops;
  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, SpinReply& s) { f("Stops", s.stops)("Common", s.common); }

struct Casino : ApiController {
  explicit Casino(ApiDependencies& api) : ApiController(api, "") {}
  ApiCall<SpinReply> Spin() {
    const Json bet = Json::Object({{"CLP", Json::Array({1000, 20, 50})}});
    return Send<SpinReply>(Essential, NeverEmpty, Request::Post(GetPath("Velkor", "LanternMoor", "spin"), bet));
  }
  ApiCall<Balances> GetBalances(CallKind kind = Essential) {
    return Send<Balances>(kind, NeverEmpty, Request::Get(GetPath("balances")));
  }
};

// Turns a call with a result into a task without one, which the runner can start and `Wait` can
// drive. It writes through the reference, so the optional must outlive the task. An optional that
// stays empty is how the tests recognise a call that failed.
template <class T>
Task<> CoKeep(ApiCall<T> call, std::optional<T>& value) {
  value = (co_await call).value;
}

/// The client's real services with their real HTTP client, and the real game server, on one thread.
struct WholeClientTest : ClientTest {
  WholeClientTest() {
    StartContext(transport, transport.Url());
    Wait(Get<AnonymousAccountCreater>().CreateAnonymousAccount());
  }
  // Quits the client while the transport, the server and the clock still exist, since members are
  // destroyed only after this body.
  ~WholeClientTest() override { Quit(); }

  // Drives the task frame by frame: replies come in, the clock moves on by 100 ms, then a frame
  // runs. At most 6000 frames make ten minutes of the player's time, so a call that hangs fails
  // here instead of blocking the test run.
  void Wait(const TaskHandle& task) {
    for (int frame = 0; frame < 6000 && task.IsRunning(); ++frame) {
      transport.LetRepliesArrive();
      clock.Advance(std::chrono::milliseconds(100));
      frames.Run(0.1);
    }
    EXPECT_EQ(task.Outcome(), TaskOutcome::Finished) << "nobody answered the player";
  }
  template <class T>
  std::optional<T> Ask(ApiCall<T> call) {
    std::optional<T> value;
    Wait(context->Runner().Start(CoKeep(std::move(call), value)));
    return value;
  }

  // Members are built in this order and the later ones are handed the earlier: the clock has to
  // come before the server, and both before the transport.
  ManualClock clock{DateTime(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc)};
  server::GameServer gameServer{{.seed = 1}, clock};
  LoopbackTransport transport{frames, gameServer, clock};
};

struct FaultCase {
  const char* name;
  server::Misbehaviour misbehaviour;
  // How the player answers an offer to try again.
  bool playerRetries = true;
  // What comes of it.
  bool isAnswered = false;
  // Bets that the server books for the one spin, even if the reply never arrives: "no answer,
  // given up" expects no value and still one bet.
  int bets = 0;
  // Compared as whole lists, so an extra entry or another order fails as well.
  std::vector<std::string> dialogs = {}, signals = {};
};

// Goes into `times` for a fault that lasts until the test clears it.
constexpr int kAlways = 0;

server::Misbehaviour Status(int status, std::string_view body, int times) {
  return {.trouble = Trouble::Status, .times = times, .status = status, .body = Json::Parse(body)};
}

// Returns a new list each time, because the tests write into it; the path is left open for them to
// fill in. "no answer twice" reads: two replies are lost, the player retries after each of two
// timeout dialogs, the next try is answered, and one bet is booked instead of three.
std::vector<FaultCase> Cases() {
  return {
      {"no answer, given up", {.trouble = Trouble::NoAnswer, .times = kAlways}, false, false, 1, {"timeout"}},
      {"no answer twice", {.trouble = Trouble::NoAnswer, .times = 2}, true, true, 1, {"timeout", "timeout"}},
      {"a late answer", {.trouble = Trouble::Delay, .seconds = 20}, true, true, 1},
      // Once isn't enough: the HTTP client itself tries again when a connection that it had kept turns out to be dead.
      {"dropped connections", {.trouble = Trouble::Dropped, .times = kAlways}, false, false, 1, {"timeout"}},
      {"half an answer", {.trouble = Trouble::Stall}, true, true, 1, {"timeout"}},
      {"a reply without end", {.trouble = Trouble::HugeBody}, true, true, 1, {"timeout"}},
      {"headers without end", {.trouble = Trouble::HugeHeader}, true, true, 1, {"timeout"}},
      {"a web page", {.trouble = Trouble::Html}, true, true, 1, {"timeout"}},
      {"half of the JSON", {.trouble = Trouble::BrokenJson}, true, true, 1, {"timeout"}},
      {"a gateway's JSON", Status(200, R"({"status":400,"error":"Bad Request"})", 1), true, true, 1, {"timeout"}},
      {"a redirect", {.trouble = Trouble::Redirect}, true, true, 1},
      {"an error", Status(500, "{}", 1), true, true, 1},
      {"nothing but errors", Status(500, "{}", kAlways), true, false, 0, {}, {"fatal failure"}},
      {"no service", Status(503, "{}", 1), true, false, 0, {}, {"fatal failure"}},
      {"forbidden", Status(403, "{}", 1), true, false, 0, {}, {"fatal failure"}},
      {"an old client", Status(403, R"({"UpgradeRequired":true})", 1), true, false, 0, {}, {"upgrade"}},
      {"maintenance", Status(418, "{}", 1), true, false, 0, {}, {"maintenance"}},
      {"a session that is over", Status(401, "{}", 1), true, true, 1},
      {"no session is good enough", Status(401, "{}", kAlways), true, false, 0, {}, {"fatal failure"}},
      {"an account that is gone",
       Status(401, R"({"ShouldCreateNewAccount":true})", 1),
       true,
       false,
       0,
       {},
       {"account reset"}},
      {"play elsewhere", Status(401, R"({"SessionAcquiredElsewhere":true})", 1), true, false, 0, {}, {"other device"}},
      {"a stale sign-in", Status(401, R"({"ShouldAuthenticateFacebook":true})", 1), true, true, 1},
      {"a stale partner key", Status(401, R"({"ShouldRefreshBraskSessionKey":true})", 1), true, true, 1},
  };
}

TEST_F(WholeClientTest, WhateverTheServerDoesTheCallEndsAndCostsOneBetAtMost) {
  Casino casino(Get<ApiDependencies>());
  Decimal experience;  // each bet is worth 10
  for (FaultCase& fault : Cases()) {
    SCOPED_TRACE(fault.name);
    dialogs.clear();
    signals.clear();
    playerRetries = fault.playerRetries;
    fault.misbehaviour.path = "Velkor";
    gameServer.Misbehave(fault.misbehaviour);

    EXPECT_EQ(Ask(casino.Spin()).has_value(), fault.isAnswered);

    EXPECT_EQ(dialogs, fault.dialogs);
    EXPECT_EQ(signals, fault.signals);
    EXPECT_EQ(requestsShown, 0);
    EXPECT_FALSE(isAlertShown);
    // Without faults again, the balances below show what the server has really booked.
    gameServer.GetWorld().misbehaviours.Clear();
    const std::optional<Balances> balances = Ask(casino.GetBalances());
    ASSERT_TRUE(balances);
    // Moves the running total on and compares it in one go. The first twelve cases book one bet
    // each and bring it to 120, the next five book none and leave it there, and "a session that is
    // over" makes it 130.
    EXPECT_EQ(balances->experience, experience += 10 * fault.bets);
  }

  const std::string password = prefs.GetString(PlayerPrefsKey::user_password);
  // Skips six characters, the length of the scheme "Basic " in front of the credentials.
  const std::string token(Get<NetworkManager>().GetAuthentication()["Authorization"].substr(6));
  // An empty string is part of every line, so the check below would fail without any secret having
  // been logged.
  ASSERT_FALSE(password.empty() || token.empty());
  for (const LogCapture::Line& line : log.Take()) {
    EXPECT_THAT(line.text, AllOf(Not(HasSubstr(password)), Not(HasSubstr(token))));
  }
}

// Sends the same faults to calls that play can do without. A background call fails silently and an
// interactive one shows a single notice; neither may raise the fatal failure or the maintenance
// that the table lists for a spin.
TEST_F(WholeClientTest, AServiceThatKeepsFailingEndsPlayOnlyIfPlayNeedsIt) {
  Casino casino(Get<ApiDependencies>());
  for (FaultCase& fault : Cases()) {
    SCOPED_TRACE(fault.name);
    fault.misbehaviour.path = "balances";
    fault.misbehaviour.times = kAlways;
    // As the fault now never stops, only a reply that is merely late can still bring a value.
    const bool isAnswered = fault.misbehaviour.trouble == Trouble::Delay;
    // What the server says about the player or the program counts, whatever it was asked.
    const bool hasVerdict = testing::Matches(testing::AnyOf("upgrade", "account reset", "other device"))(
        fault.signals.empty() ? "" : fault.signals.front());
    for (const CallKind kind : {CallKind::Background, CallKind::Interactive}) {
      dialogs.clear();
      signals.clear();
      gameServer.Misbehave(fault.misbehaviour);
      EXPECT_EQ(Ask(casino.GetBalances(kind)).has_value(), isAnswered);
      // "an old client" still raises "upgrade" for both kinds, while "no service" raises nothing
      // here, although it is fatal to a spin.
      EXPECT_EQ(signals, hasVerdict ? fault.signals : std::vector<std::string>());
      const bool isTold = kind == CallKind::Interactive && !isAnswered && !hasVerdict;
      // Builds a list of one "notice" or of none; a verdict takes the place of the notice.
      EXPECT_EQ(dialogs, std::vector<std::string>(isTold ? 1 : 0, "notice"));
      EXPECT_EQ(requestsShown, 0);
      EXPECT_FALSE(isAlertShown);
      gameServer.GetWorld().misbehaviours.Clear();
      EXPECT_TRUE(Ask(casino.GetBalances()));
    }
  }
}

// Ends the session first, so that the balances call needs a new one and meets the fault there, on
// a path that it never asked for itself.
TEST_F(WholeClientTest, WhateverHappensToTheSessionTheCallEnds) {
  Casino casino(Get<ApiDependencies>());
  // These faults last, so a player who kept retrying would only meet them again.
  playerRetries = false;
  for (FaultCase& fault : Cases()) {
    SCOPED_TRACE(fault.name);
    Get<SessionController>().SessionExpired();
    fault.misbehaviour.path = "session";
    fault.misbehaviour.times = kAlways;
    gameServer.Misbehave(fault.misbehaviour);
    EXPECT_EQ(Ask(casino.GetBalances()).has_value(), fault.misbehaviour.trouble == Trouble::Delay);
    EXPECT_EQ(requestsShown, 0);
    gameServer.GetWorld().misbehaviours.Clear();
    EXPECT_TRUE(Ask(casino.GetBalances()));
  }

  // The loop doesn't clear the signals, so those of its faults have to go before this last check.
  signals.clear();
  Get<SessionController>().SessionExpired();
  server::Misbehaviour empty = Status(200, "{}", 1);
  empty.path = "session";
  gameServer.Misbehave(empty);
  EXPECT_TRUE(Ask(casino.GetBalances()));
  EXPECT_THAT(signals, testing::IsEmpty()) << "a gateway's empty reply isn't the end of play";
}

}  // namespace
}  // namespace velkor::network
