/*
 * Checks the server's general behaviour: sign-in and sessions, repeated requests, rules that
 * change on disk, bad requests, and the troubles it can be told to cause. Most tests hand their
 * requests to the server directly; those of ServerConnectionTest send them over HTTP, where
 * silence and broken replies can be told apart. Time is the test's own clock, so sessions expire
 * and delays end only when a test advances it.
 */
#include "base/files.h"
#include "tests/server/server_fixture.h"
#include "tests/support/loopback_transport.h"
#include "tests/support/temporary_folder.h"

namespace velkor::server {
namespace {

using namespace std::chrono_literals;
using testing::Contains;
using testing::Field;
using testing::HasSubstr;

/// With real connections between.
struct ServerConnectionTest : ServerTest {
  // Gives nothing if no reply has come by the time the replies are let through, which differs from
  // a reply of status 0 for a broken connection. The callback writes to a local variable, so it
  // must not run after the return.
  std::optional<Reply> SendOverHttp(Request request) {
    std::optional<Reply> answer;
    request.uri = connections.Url() + request.uri;
    const Subscription call = connections.Send(request, [&](Reply reply) { answer = std::move(reply); });
    connections.LetRepliesArrive();
    return answer;
  }

  LoopbackTransport connections{frames, *server, clock};
};

Json NewAccount() { return Json::Object({{"DeviceId", "device"}}); }

TEST_F(ServerTest, WrongCredentialsAskForANewAccount) {
  const Json account = Ask(Request::Post("users/device", NewAccount()));
  const std::string_view id = account["QvaId"].AsText();
  // One pair has the right id with a wrong password, the other a different id with the right
  // password. Both must get the same answer.
  for (const auto& headers : {LoginHeaders(id, "wrong"), LoginHeaders("12", account["Password"].AsText())}) {
    Request request = Request::Post("session");
    request.headers = headers;
    EXPECT_TRUE(Ask(request, 401)["ShouldCreateNewAccount"].AsBool());
  }
}

TEST_F(ServerTest, ASessionEndsWhenNobodyUsesIt) {
  const auto headers = Join();
  // Each heartbeat comes one interval after the last and keeps the session alive, so it outlasts
  // five intervals. The silent hour afterwards ends it.
  for (int i = 0; i < 5; ++i) {
    clock.Advance(Sessions::kHeartbeatInterval);
    EXPECT_EQ(DateTime::Parse(Ask(Request::Get("heartbeat", headers))["ServerTime"].AsText()), clock.UtcNow());
  }
  clock.Advance(1h);
  EXPECT_TRUE(Ask(Request::Get("heartbeat", headers), 401)["SessionExpired"].AsBool());
}

TEST_F(ServerTest, ThePlayersOtherDeviceTakesTheSession) {
  const Json account = Ask(Request::Post("users/device", NewAccount()));
  // Variables in one declaration are set from left to right, so the tablet signs in second and
  // takes the session from the phone.
  const auto phone = StartSession(account, "phone"), tablet = StartSession(account, "tablet");
  EXPECT_TRUE(Ask(Request::Get("heartbeat", phone), 401)["SessionAcquiredElsewhere"].AsBool());
  Ask(Request::Get("heartbeat", tablet));
}

TEST_F(ServerTest, ARepeatedRequestGetsTheFirstAnswer) {
  Request request = Request::Post("users/device", NewAccount(), {{"X-Request-ID", "a"}});
  // The first answer gets lost on its way, as with a bad connection, so the client has to repeat
  // the request under the same id.
  server->Misbehave({.path = "users", .trouble = Trouble::Dropped});
  EXPECT_EQ(Send(request)->status, 0);
  const Json first = Ask(request), again = Ask(request);
  EXPECT_EQ(first, again);
  EXPECT_EQ(Send(request)->headers["X-QVA-Request-ID"], "a");
  request.headers.Set("X-Request-ID", "b");
  // The body is the same, but a new id makes it a new request and so a new account.
  EXPECT_NE(Ask(request), first);
}

TEST_F(ServerTest, ChangedRulesCountWhileItRuns) {
  const TemporaryFolder content;
  const auto file = content / "rules/Slots/LanternMoor.json";
  Json rules = Json::Parse(ReadFile("content/rules/Slots/LanternMoor.json").value());
  // Replaces the fixture's server, so the player has to join after this line to have an account on
  // the new one.
  server.emplace(GameServer::Options{.content = content.Path()}, clock);
  const auto player = Join();
  // The lambda is mutable because it keeps a file time of its own, which moves on by a second with
  // each write. The test's clock moves as well, before the next request is sent.
  auto write = [&, time = std::filesystem::file_time_type::clock::now()](std::string_view text) mutable {
    WriteFile(file, text);
    last_write_time(file, time += 1s);  // however soon it follows the last change
    clock.Advance(1s);
  };
  const Request state = Request::Get("Velkor/LanternMoor/state", player);
  for (const int cost : {20, 30}) {
    write(rules.Set("CostToPlay", cost).ToText());
    EXPECT_EQ(Ask(state)["CostToPlay"], cost);
  }
  write(rules.Set("CostToPlay", 0).ToText());
  // Asked twice without a change in between: the faulty file must be reported again, and not only
  // when it is first read.
  for (int attempt = 0; attempt < 2; ++attempt)
    EXPECT_THAT(Ask(state, 500)["Error"].AsText(), HasSubstr("rules/Slots/LanternMoor.json: CostToPlay"));
  std::filesystem::remove(file);
  clock.Advance(1s);
  Ask(state, 404);
}

TEST_F(ServerTest, UnknownPathsAreNamed) {
  EXPECT_THAT(Ask(Request::Get("saga/9"), 404)["Error"].AsText(), HasSubstr("GET saga/9"));
  EXPECT_THAT(Ask(Request::Post("heartbeat"), 405)["Error"].AsText(), HasSubstr("takes GET"));
  // The body breaks off as JSON, and the error has to say in which line.
  EXPECT_THAT(Ask(Request{network::HttpMethod::Post, "users/device", {}, "{oops"}, 400)["Error"].AsText(),
              HasSubstr("line 1"));
}

TEST_F(ServerConnectionTest, WebPagesCannotDriveIt) {
  const auto statusFor = [this](network::HttpHeaders headers) {
    return SendOverHttp(Request::Post("control/behave", Json::Object(), std::move(headers)))->status;
  };
  EXPECT_EQ(statusFor({{"Origin", "https://example.com"}}), 403);
  // A foreign host name is refused even without an Origin, since a web page's own domain may
  // resolve to this machine.
  EXPECT_EQ(statusFor({{"Host", "rebound.example.com:8690"}}), 403);
  EXPECT_EQ(statusFor({{"Host", "localhost:1"}, {"Origin", "http://localhost:1"}}), 200);
}

TEST_F(ServerTest, MisbehavesAsOftenAsItIsTold) {
  const auto headers = Join();
  Ask(Request::Post("control/misbehave", Json::Parse(R"({"Path": "heartbeat", "Trouble": "Status", "Status": 403,
                                                         "Body": {"UpgradeRequired": true}, "Times": 2})")));
  const Request heartbeat = Request::Get("heartbeat", headers);
  // A request to another path must not use up one of the two troubles ordered for heartbeat.
  Ask(Request::Get("initial", headers));
  for (int i = 0; i < 2; ++i) EXPECT_TRUE(Ask(heartbeat, 403)["UpgradeRequired"].AsBool());
  Ask(heartbeat);
}

TEST_F(ServerConnectionTest, EachTroubleReachesTheClient) {
  const Request heartbeat = Request::Get("heartbeat", Join());
  const auto sendWith = [&](Trouble trouble) {
    // No path is given, so the trouble meets whichever request comes next. Each order lasts for
    // one request, as the plain heartbeat at the end shows.
    server->Misbehave({.trouble = trouble});
    return SendOverHttp(heartbeat);
  };
  // These two leave the client without any reply, while the broken ones below end in a reply of
  // status 0.
  for (Trouble silent : {Trouble::NoAnswer, Trouble::Stall}) EXPECT_FALSE(sendWith(silent)) << EnumName(silent);
  for (Trouble broken : {Trouble::Dropped, Trouble::HugeBody, Trouble::HugeHeader}) {
    const auto reply = sendWith(broken);
    ASSERT_TRUE(reply) << EnumName(broken);
    EXPECT_EQ(reply->status, 0) << EnumName(broken);
  }
  EXPECT_EQ(sendWith(Trouble::Redirect)->status, 302);
  EXPECT_EQ(sendWith(Trouble::Html)->headers["Content-Type"], "text/html");
  EXPECT_THROW(Json::Parse(sendWith(Trouble::BrokenJson)->body), JsonError);
  Ask(heartbeat);
}

TEST_F(ServerConnectionTest, ADelayTakesTheTestsTime) {
  server->Misbehave({.trouble = Trouble::Delay, .seconds = 20});
  std::optional<Reply> answer;
  Request request = Request::Post("users/device", NewAccount());
  request.uri = connections.Url() + request.uri;
  // Sent by hand, because SendOverHttp lets replies arrive only once and would return before the
  // delay is over.
  const Subscription call = connections.Send(request, [&](Reply reply) { answer = std::move(reply); });
  const auto wait = [&](TimeSpan span) {
    clock.Advance(span);
    connections.LetRepliesArrive();
  };
  // Lets the request reach the server before the clock moves, so that the delay counts from now:
  // 19 seconds are too few, and one more makes 20.
  wait(0s);
  wait(19s);
  EXPECT_FALSE(answer);
  wait(1s);
  EXPECT_TRUE(answer);
}

TEST_F(ServerTest, NoSecretIsLogged) {
  // Debug must be on before the account is made, so that the most talkative logging covers both
  // the sign-up and the session. The level is set back before the checks, as a failure there must
  // not leave it changed.
  Logger::Get("SERVER").SetLevel(LogLevel::Debug);
  const Json account = Ask(Request::Post("users/device", NewAccount()));
  const auto headers = StartSession(account);
  Logger::Get("SERVER").SetLevel(LogLevel::Info);
  const auto lines = log.Take();
  // Finding the id proves that these requests were logged at all; otherwise the checks below could
  // pass on an empty log.
  EXPECT_THAT(lines, Contains(Field(&LogCapture::Line::text, HasSubstr(account["QvaId"].AsText()))));
  for (const LogCapture::Line& line : lines) {
    EXPECT_THAT(line.text, Not(HasSubstr(account["Password"].AsText())));
    // Cuts off six characters, the length of "Basic " with its space, so that the credentials are
    // also found where a line holds them without the scheme.
    EXPECT_THAT(line.text, Not(HasSubstr(headers["Authorization"].substr(6))));
  }
}

}  // namespace
}  // namespace velkor::server
