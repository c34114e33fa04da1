/*
 * Sends API calls through the real client services to the scripted server and checks what becomes
 * of sessions, failures and the player's state. Slot is a small controller, and CoKeep awaits one
 * of its calls and stores the reply. The tests set answers by path, start tasks and run frames,
 * then read the server's request counts and the dialogs and signals that the fixture noted. The
 * constructor's answers hold until a test replaces them.
 */
#include "network/mobile_server.h"

#include "network/account/stored_credentials.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "network/session_controller.h"
#include "network/transport/network_manager.h"
#include "tests/network/network_fixture.h"

namespace velkor::network {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;

struct Win {
  int amount = 0;
  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, Win& w) { f("Amount", w.amount)("Common", w.common); }

// Its calls differ in what matters to the tests: Essential or Background, with or without a reply
// that may be empty, and GET or POST. GetPath is made public for the test of paths.
class Slot : public ApiController {
 public:
  INJECT(Slot(ApiDependencies& api)) : ApiController(api, api.endPoints.velkor) {}
  ApiCall<Win> Spin() {
    return Send<Win>(Essential, NeverEmpty, Request::Post(GetPath("fruits", "spin"), Json::Object({{"Bet", 5}})));
  }
  ApiCall<Win> GetState(CallOptions options = {}) {
    return Send<Win>(Essential, MayBeEmpty, Request::Get(GetPath("fruits", "state")), std::move(options));
  }
  ApiCall<Win> GetMessages() { return Send<Win>(Background, MayBeEmpty, Request::Get(GetPath("fruits", "messages"))); }
  using ApiController::GetPath;
};

// The optional stays empty until the call has ended, so a test can tell a call without an answer
// from one that failed. The pointer must outlive the task.
Task<> CoKeep(ApiCall<Win> call, std::optional<ApiReply<Win>>* reply) { *reply = co_await call; }

struct MobileServerTest : NetworkTest {
  MobileServerTest() {
    server.answers["Velkor/fruits/state"] = [](auto&) { return JsonReply(R"({"Amount":1})"); };
    server.answers["Velkor/fruits/spin"] = [](auto&) { return JsonReply(R"({"Amount":250})"); };
    Get<StoredCredentials>().StoreAnonymousCredentials("1001", "s3cret-password");
  }

  ApiReply<Win> Spin() {
    std::optional<ApiReply<Win>> reply;
    EXPECT_EQ(Run(CoKeep(slot.Spin(), &reply)), TaskOutcome::Finished) << "nobody answered the player";
    return reply.value_or(ApiReply<Win>());
  }

  EventManager& events = Get<EventManager>();
  Slot slot{Get<ApiDependencies>()};
};

TEST_F(MobileServerTest, CallsShareOneSession) {
  std::optional<ApiReply<Win>> replies[3];
  // All three start before a frame has run, so none of them finds a session and they have to share
  // the request for one.
  for (auto& reply : replies) context->Runner().Start(CoKeep(slot.GetState(), &reply));
  frames.RunFor(1);
  for (auto& reply : replies) EXPECT_TRUE(reply && *reply);
  EXPECT_EQ(server.Count("session"), 1);
  EXPECT_EQ(server.Find("Velkor/fruits/state")[0].headers["Authorization"], "Token s3cret-token-1");
}

// The same status with a JSON body, with nothing, with HTML and with another JSON type: the status
// alone must decide.
const HttpReply kUnauthorized[] = {
    JsonReply("{}", 401),
    {401},
    {401, {{"Content-Type", "text/html"}}, "<html>"},
    {401, {{"Content-Type", "application/problem+json"}}, R"({"title":"Unauthorized"})"},
};

TEST_F(MobileServerTest, AnExpiredSessionIsReplacedOnceForAllWhateverTheServerWrites) {
  for (const HttpReply& unauthorized : kUnauthorized) {
    SCOPED_TRACE(unauthorized.body);
    // Makes sure that there is a session, whose token then counts as expired. Each session gets a
    // new number in its token, so a renewed one is accepted.
    Spin();
    const std::string old(Get<NetworkManager>().GetAuthentication()["Authorization"]);
    // Holds references to this round's variables. The next round replaces it before asking for
    // this path again; the Spin in between uses another path.
    server.answers["Velkor/fruits/state"] = [&](const Request& request) {
      return request.headers["Authorization"] == old ? unauthorized : JsonReply(R"({"Amount":1})");
    };
    const int before = sessions;
    std::optional<ApiReply<Win>> first, second;
    context->Runner().Start(CoKeep(slot.GetState(), &first));
    context->Runner().Start(CoKeep(slot.GetState(), &second));
    frames.RunFor(5);
    EXPECT_TRUE(first && *first && second && *second);
    EXPECT_EQ(sessions, before + 1);
    EXPECT_TRUE(Get<StoredCredentials>().HasAnonymousCredentials());
  }
}

TEST_F(MobileServerTest, ACallThatIsNeverAuthorizedTakesOneNewSession) {
  for (const HttpReply& unauthorized : kUnauthorized) {
    SCOPED_TRACE(unauthorized.body);
    Spin();
    server.answers["Velkor/fruits/messages"] = [&](auto&) { return unauthorized; };
    const int before = sessions;
    std::optional<ApiReply<Win>> reply;
    Run(CoKeep(slot.GetMessages(), &reply));
    EXPECT_TRUE(reply && !*reply);
    Spin();
    // The refused call takes one new session, is refused again and ends. That session is good for
    // the Spin after it, which therefore needs no other.
    EXPECT_EQ(sessions, before + 1);
  }
}

TEST_F(MobileServerTest, ADemandCountsInAnyJson) {
  server.answers["Velkor/fruits/spin"] = [](auto&) {
    return HttpReply{401, {{"Content-Type", "application/problem+json"}}, R"({"ShouldCreateNewAccount":true})"};
  };
  EXPECT_FALSE(Spin());
  EXPECT_THAT(signals, ElementsAre("account reset"));
}

TEST_F(MobileServerTest, AServerWithoutSessionsIsLeftToThePlayer) {
  server.answers["session"] = [](auto&) { return HttpReply{500}; };
  playerRetries = false;
  EXPECT_FALSE(Spin());
  // Five failed attempts lead to one dialog. The player gives up there, so the spin itself is
  // never sent.
  EXPECT_EQ(server.Count("session"), 5);
  EXPECT_THAT(dialogs, ElementsAre("timeout"));
  EXPECT_EQ(server.Count("Velkor/fruits/spin"), 0);
}

TEST_F(MobileServerTest, NothingIsSentWhileOffline) {
  device.SetOnline(false);
  playerRetries = false;
  EXPECT_FALSE(Spin());
  EXPECT_THAT(dialogs, ElementsAre("unreachable"));
  EXPECT_THAT(server.requests, IsEmpty());
}

TEST_F(MobileServerTest, WhoeverPlaysOfflineIsAskedOnceWhileASessionIsRenewed) {
  server.answers["session"] = [this](auto&) {
    // The device goes offline in the middle of the renewal that the background call began. The
    // spin then joins the wait, and both calls fail with a single dialog.
    device.SetOnline(false);
    return HttpReply{500};
  };
  playerRetries = false;
  std::optional<ApiReply<Win>> messages;
  context->Runner().Start(CoKeep(slot.GetMessages(), &messages));
  EXPECT_FALSE(Spin());
  EXPECT_THAT(dialogs, ElementsAre("unreachable"));
  EXPECT_TRUE(messages && !*messages);
}

TEST_F(MobileServerTest, LeavingTakesBackQuestionsButNoBets) {
  // Gets a session first, so that the two calls below are sent themselves instead of waiting for
  // one.
  Spin();
  server.answers["Velkor/fruits/state"] = server.answers["Velkor/fruits/spin"] = [](auto&) { return std::nullopt; };
  {
    TaskScope screen(context->Runner());
    std::optional<ApiReply<Win>> state, win;
    screen.Start(CoKeep(slot.GetState(), &state));
    screen.Start(CoKeep(slot.Spin(), &win));
    frames.RunFor(1);
    EXPECT_EQ(server.InFlight(), 2);
  }
  // Ending the scope ends both tasks. The GET is withdrawn, but the POST stays in flight, since
  // the server may already have taken the bet, and it still counts as a shown request.
  EXPECT_EQ(server.InFlight(), 1);
  EXPECT_EQ(requestsShown, 1);
}

TEST_F(MobileServerTest, CallersCanDealWithFailures) {
  server.answers["Velkor/fruits/state"] = [](auto&) { return JsonReply(R"("too late")", 462); };
  std::optional<ApiReply<Win>> reply;
  // Returning true for 462 leaves the failure to the caller: no signal follows and nothing is sent
  // again, though the error is still logged. The error text is the raw body, with its quotes.
  Run(CoKeep(slot.GetState({.onFailure = [](const Transaction& failed) { return failed.ErrorCode() == 462; }}),
             &reply));
  ASSERT_TRUE(reply);
  EXPECT_EQ(reply->status, 462);
  EXPECT_EQ(reply->errorText, R"("too late")");
  EXPECT_THAT(log.Take(), Contains(AllOf(Field(&LogCapture::Line::level, LogLevel::Error),
                                         Field(&LogCapture::Line::text, HasSubstr("ErrorCode[462]")))));
  EXPECT_THAT(signals, IsEmpty());
  EXPECT_EQ(server.Count("Velkor/fruits/state"), 1);
}

// Adds its word after the await, so the order in the text shows whether the listeners ran before
// the caller went on. Both references must outlive the task.
Task<> CoSpinAndLook(Slot& slot, std::string& seen) {
  if (co_await slot.Spin()) seen += "caller";
}

TEST_F(MobileServerTest, ThePlayersStateIsUpToDateBeforeTheCallerGoesOn) {
  server.answers["Velkor/fruits/spin"] = [](auto&) {
    return JsonReply(R"({"Common":{"Balances":{"Credits":12.50,"Level":3},"LevelUpEvent":{"Level":3}}})");
  };
  std::string seen;
  CommonResponseProcessor& common = Get<CommonResponseProcessor>();
  // The listeners are added in the order level up, levels, balances, but must run by step:
  // balances first. The one that throws in between must not keep the level up from being told. The
  // hour 12 is that of the session's ServerTime.
  listening += common.At(CommonStep::LevelUp).AddListener([&](auto& block, DateTime time) {
    seen += fmt::format("level {} at {}, ", block.levelUpEvent->level, time.Hour());
  });
  listening += common.At(CommonStep::Levels).AddListener([](auto&...) { throw std::runtime_error("a broken meter"); });
  listening += common.At(CommonStep::Balances).AddListener([&](auto& block, DateTime) {
    seen += block.balances->credits.ToText() + " chips, ";
  });
  Run(CoSpinAndLook(slot, seen));
  Run(CoSpinAndLook(slot, seen));
  EXPECT_THAT(seen, EndsWith("12.50 chips, level 3 at 12, caller"));

  server.answers["Velkor/fruits/spin"] = [](auto&) { return JsonReply(R"({"Common":{"IsLoyaltyAvailable":true}})"); };
  seen.clear();
  listening += events.loyaltyAccumulatorSignal.AddListener(
      [&](auto* meters, bool isAvailable) { seen += meters || !isAvailable ? "" : "loyalty, "; });
  Run(CoSpinAndLook(slot, seen));
  // The earlier listeners are still there and add nothing, so steps whose part is missing from the
  // block are left out.
  EXPECT_EQ(seen, "loyalty, caller");
}

TEST_F(MobileServerTest, PathsStayBelowTheirController) {
  EXPECT_EQ(slot.GetPath(), "Velkor");
  EXPECT_EQ(slot.GetPath("fruits", 7, std::optional<std::string>(), "state"), "Velkor/fruits/7/state");
  // The slash, "?", "=", "&" and "#" are escaped, so one argument stays one segment. Dots aren't,
  // which is why ".." alone has to be refused. An empty optional above is left out of the path.
  EXPECT_EQ(slot.GetPath("../session?a=b&c#d"), "Velkor/..%2Fsession%3Fa%3Db%26c%23d");
  EXPECT_THROW(slot.GetPath(".."), std::invalid_argument);
}

}  // namespace
}  // namespace velkor::network
