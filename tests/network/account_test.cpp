/*
 * Runs the account, session and startup services against a server whose replies are set by path in
 * server.answers, and checks the requests that arrive and the credentials that remain. Calls are
 * started and then frames are run, so waits, repeats and heartbeats happen in the tests' own time.
 * Most cases turn on StoredCredentials, which holds either an anonymous account or a social one
 * and decides how a session is authorized.
 */
#include "framework/app_version.h"
#include "framework/server_time.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/sign_in_controllers.h"
#include "network/account/stored_credentials.h"
#include "network/network_events.h"
#include "network/session_controller.h"
#include "network/startup_api_controller.h"
#include "tests/network/network_fixture.h"

namespace velkor::network {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

struct AccountTest : NetworkTest {
  TaskHandle Ask() { return Get<LogoutApiController>().ExpireSession(); }  // any call that needs a session
  AccountTest() {
    // An empty object is enough for Ask to succeed, so what the tests see comes from the session
    // it needs.
    server.answers["logout"] = [](auto&) { return JsonReply("{}"); };
  }
};

TEST_F(AccountTest, TheFirstRunMakesAnAccountAndTheNextOnesUseIt) {
  TaskHandle first = Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  // Asked again while the first request is under way, it must not make a second account.
  Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  frames.RunFor(1);
  EXPECT_FALSE(first.IsRunning());
  ASSERT_EQ(server.Count("users/device"), 1);
  const Request created = server.Find("users/device")[0];
  // With no account yet, the request carries the id 0 and no authorization.
  EXPECT_EQ(created.headers["X-QVA-ID"], "0");
  EXPECT_EQ(created.headers["Authorization"], "");
  EXPECT_EQ(Json::Parse(*created.postData)["DeviceId"].AsText(), created.headers["X-Device-ID"]);

  // Drops all services and builds them anew, while the server keeps its list of requests. The
  // count of users/device therefore stays at 1 if the stored account is used.
  context.reset();
  StartContext();
  Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  Ask();
  frames.RunFor(1);
  EXPECT_EQ(server.Count("users/device"), 1);
  ASSERT_EQ(server.Count("session"), 1);
  const Request session = server.Find("session")[0];
  EXPECT_EQ(session.headers["X-QVA-ID"], "1001");
  EXPECT_EQ(session.headers["X-Device-ID"], created.headers["X-Device-ID"]);
  EXPECT_TRUE(session.headers["Authorization"].starts_with("Basic "));
  EXPECT_EQ(Get<SessionController>().Session().sessionId, "abc");
}

TEST_F(AccountTest, AskingForAnAccountSlowsDownAndThenTellsThePlayer) {
  std::vector<int> times;
  server.answers["users/device"] = [&](auto&) {
    times.push_back(static_cast<int>(frames.Clock().RealTime()));
    // The time is recorded first, so five replies are without an account and the sixth has one.
    return times.size() < 6 ? JsonReply(R"({"Password":"","QvaId":""})") : JsonReply(R"({"Password":"a","QvaId":"7"})");
  };
  TaskHandle creating = Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  frames.RunFor(20);
  EXPECT_FALSE(creating.IsRunning());
  // The waits double: 1, 2, 4 and 8 seconds. The sixth request follows the fifth in the same
  // second, and one error has been shown by then.
  EXPECT_THAT(times, ElementsAre(0, 1, 3, 7, 15, 15));
  EXPECT_THAT(dialogs, ElementsAre("error"));
}

TEST_F(AccountTest, AHeartbeatFollowsEachIdleInterval) {
  Get<StoredCredentials>().StoreAnonymousCredentials("1001", "password");
  Ask();
  frames.RunFor(200);
  Ask();
  // The second Ask at 200 starts the interval of 300 again, so nothing is due at 300, and 299
  // seconds after it is still just too early.
  frames.RunFor(299);
  EXPECT_EQ(server.Count("heartbeat"), 0);
  frames.RunFor(2);
  EXPECT_EQ(server.Count("heartbeat"), 1);
  EXPECT_EQ(Get<ServerTime>().GetServerTime().Hour(), 13);
  server.answers["heartbeat"] = [](auto&) { return HttpReply{204}; };
  // Room for two more heartbeats, which makes three in all.
  frames.RunFor(600);
  EXPECT_EQ(server.Count("heartbeat"), 3) << "a reply without the time extends the session, too";
  server.answers["heartbeat"] = [](auto&) { return HttpReply{500}; };
  // Three intervals pass, but the first heartbeat fails and the others aren't sent.
  frames.RunFor(900);
  EXPECT_EQ(server.Count("heartbeat"), 4) << "a dead session isn't kept alive";
  // A call that needs a session gets a new one, and the heartbeats start over with it.
  Ask();
  frames.RunFor(301);
  EXPECT_EQ(server.Count("heartbeat"), 5);
  EXPECT_THAT(dialogs, IsEmpty());
}

// The reply is written through a pointer, so it has to outlive the coroutine.
Task<> CoKeep(ApiCall<AuthResponse> call, ApiReply<AuthResponse>* reply) { *reply = co_await call; }

TEST_F(AccountTest, LinkingKeepsTheAccountWhateverHappens) {
  StoredCredentials& credentials = Get<StoredCredentials>();
  credentials.StoreAnonymousCredentials("1001", "password");
  int attempts = 0;
  server.answers["auth"] = [&](auto&) {
    // The first attempt fails and the second succeeds, so the anonymous credentials have to last
    // through a failure and be replaced after it.
    return ++attempts == 1 ? HttpReply{500} : JsonReply(R"({"QvaIdAfterMigration":2002,"CreditsAwarded":50})");
  };
  ApiReply<AuthResponse> reply;
  context->Runner().Start(CoKeep(Get<SocialAuthApiController>().LinkToSocialAccount("7", "social"), &reply));
  Ask();  // meanwhile: a session for the old account would be wrong
  // Short enough that the linking is still going on, and the session has to wait for its outcome.
  frames.RunFor(0.05);
  EXPECT_EQ(server.Count("session"), 0);
  EXPECT_TRUE(credentials.HasAnonymousCredentials());
  frames.RunFor(5);
  ASSERT_TRUE(reply);
  EXPECT_TRUE(reply->hasChangedAccount);
  EXPECT_EQ(credentials.GetQvaId(), "2002");
  EXPECT_FALSE(credentials.HasAnonymousCredentials());
  Ask();
  frames.RunFor(1);
  EXPECT_EQ(server.Find("session").back().headers["Authorization"], "Facebook social");
}

TEST_F(AccountTest, TheAccountAfterLinkingHasAnIdOfAnyKind) {
  // The first of a pair goes into the reply as raw JSON, the second is the id expected afterwards.
  // 9007199254740993 is 2^53 + 1, which a double can't hold, so the id must not pass through one.
  // With 0, null or an empty text the old account stays.
  const std::pair<const char*, const char*> kCases[] = {{R"("player-7f3a")", "player-7f3a"},
                                                        {"9007199254740993", "9007199254740993"},
                                                        {"0", "1001"},
                                                        {"null", "1001"},
                                                        {R"("")", "1001"}};
  StoredCredentials& credentials = Get<StoredCredentials>();
  for (const auto& [sent, id] : kCases) {
    // Each round needs an anonymous account again, since the linking before it has replaced the
    // credentials with social ones.
    credentials.StoreAnonymousCredentials("1001", "password");
    server.answers["auth"] = [sent](auto&) {
      // Doubled braces come out as single ones: for 0 the body is {"QvaIdAfterMigration": 0,
      // "CreditsAwarded": 50}.
      return JsonReply(fmt::format(R"({{"QvaIdAfterMigration": {}, "CreditsAwarded": 50}})", sent));
    };
    std::move(Get<SocialAuthApiController>().LinkToSocialAccount("7", "social")).Detach();
    frames.RunFor(1);
    EXPECT_TRUE(credentials.HasSocialAuthCredentials()) << sent;
    EXPECT_EQ(credentials.GetQvaId(), id) << sent;
  }
}

TEST_F(AccountTest, LinkingNeedsNoBonusAndNoOtherAccount) {
  StoredCredentials& credentials = Get<StoredCredentials>();
  credentials.StoreAnonymousCredentials("1001", "password");
  // Neither a new id nor a bonus is in the reply: the player keeps the id and changes just the way
  // to sign in.
  server.answers["auth"] = [](auto&) { return JsonReply("{}"); };
  ApiReply<AuthResponse> reply;
  Run(CoKeep(Get<SocialAuthApiController>().LinkToSocialAccount("7", "social"), &reply));
  ASSERT_TRUE(reply);
  EXPECT_FALSE(reply->hasChangedAccount);
  EXPECT_EQ(credentials.GetQvaId(), "1001");
  EXPECT_TRUE(credentials.HasSocialAuthCredentials());
}

TEST_F(AccountTest, ALoginWithoutAnAccountLosesNothing) {
  StoredCredentials& credentials = Get<StoredCredentials>();
  credentials.StoreAnonymousCredentials("1001", "password");
  // An id that is empty and one that is absent both count as no account, and the anonymous
  // credentials stay in use.
  for (const char* reply : {R"({"QvaId":""})", "{}"}) {
    server.answers["login"] = [reply](auto&) { return JsonReply(reply); };
    std::move(Get<LoginApiController>().Login("7", "social")).Detach();
    frames.RunFor(5);
    EXPECT_EQ(credentials.GetQvaId(), "1001");
    EXPECT_TRUE(credentials.HasAnonymousCredentials());
  }
}

Task<> CoStart(StartupApiController& api, bool& hasStarted) { hasStarted = co_await api.CoStartup(); }

TEST_F(AccountTest, ANewAccountIsRequestedWithTheDevicesHeaders) {
  server.answers["users/device"] = [](auto&) { return JsonReply(R"({"QvaId": "7", "Password": "secret"})"); };
  Get<AnonymousAccountCreater>().CreateAnonymousAccount();
  frames.RunFor(1);
  const Request request = server.Find("users/device").at(0);
  EXPECT_EQ(request.headers["X-Device-ID"], Get<Device>().Id());
  EXPECT_THAT(std::string(request.headers["X-Client-Version"]), testing::StartsWith(kAppVersion));
  EXPECT_EQ(request.headers["X-Device-Type"], "Phone");
  EXPECT_EQ(request.headers["X-Game-ID"], "1");
  // These depend on the platform, so it is enough that they are filled in.
  for (const char* name : {"X-Platform-Type", "X-Store-Type"}) EXPECT_NE(request.headers[name], "") << name;
  EXPECT_TRUE(Json::Parse(request.postData.value())["DeviceAdId"].IsNull()) << "a desktop has no advertising id";
}

TEST_F(AccountTest, TheStartUpTellsWhereThePlayerIs) {
  Get<StoredCredentials>().StoreAnonymousCredentials("1001", "password");
  std::string reported;
  Subscription reports = Get<NetworkEvents>().reportSignal.AddListener([&](NetworkEvent event, auto& details) {
    reported += fmt::format("{} {}, ", EnumName(event), details.errorCode);
  });
  // Starts as true, so the false below must have come from the failed start.
  bool hasStarted = true;
  server.answers["initial/"] = [](auto&) { return HttpReply{500}; };
  Run(CoStart(Get<StartupApiController>(), hasStarted));
  EXPECT_FALSE(hasStarted);

  // In POSIX notation MST7 is seven hours west of Greenwich without summer time, hence the offset
  // -07:00:00, whose signs are percent-encoded in the address. The C library rereads TZ at tzset,
  // which is why it is called after each change.
  setenv("TZ", "MST7", 1);
  tzset();
  server.answers["initial/"] = [](auto&) { return JsonReply("{}"); };
  Run(CoStart(Get<StartupApiController>(), hasStarted));
  // The environment belongs to the whole process, so later tests would otherwise run in this zone.
  unsetenv("TZ");
  tzset();
  EXPECT_TRUE(hasStarted);
  EXPECT_THAT(server.requests.back().uri, EndsWith("/initial/?language_code=en&utcoffset=%2D07%3A00%3A00"));
  EXPECT_EQ(server.requests.back().headers["X-Client-Version"], "1.0.0.1");
  // A success has no error code, which leaves the blank before its comma.
  EXPECT_EQ(reported, "StartupInfoFailure 500, StartupInfoSuccess , ");
}

}  // namespace
}  // namespace velkor::network
