#include "network/mobile_server.h"

#include "network/account/stored_credentials.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "network/session_controller.h"
#include "network/transport/network_manager.h"
#include "tests/network/network_fixture.h"

namespace velkor::network {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

struct Win {
  int amount = 0;
  std::optional<CommonResponseBlock> common;
};
void Describe(Fields& f, Win& w) { f("Amount", w.amount)("Common", w.common); }

class Slot : public ApiController {
 public:
  INJECT(Slot(ApiDependencies& api)) : ApiController(api, api.endPoints.velkor) {}
  ApiCall<Win> Spin() {
    return Send<Win>(Essential, Request::Post(GetPath("fruits", "spin"), Json::Object({{"Bet", 5}})));
  }
  ApiCall<Win> Buy(std::string_view what) { return Send<Win>(Interactive, Request::Post(GetPath("buy", what))); }
  ApiCall<Win> GetState(CallOptions options = {}) {
    return Send<Win>(Essential, Request::Get(GetPath("fruits", "state")), std::move(options));
  }
  using ApiController::GetPath;
};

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
  for (auto& reply : replies) context->Runner().Start(CoKeep(slot.GetState(), &reply));
  frames.RunFor(1);
  for (auto& reply : replies) EXPECT_TRUE(reply && *reply);
  EXPECT_EQ(server.Count("session"), 1);
  EXPECT_EQ(server.Find("Velkor/fruits/state")[0].headers["Authorization"], "Token s3cret-token-1");
}

TEST_F(MobileServerTest, AnExpiredSessionIsReplacedOnceForAll) {
  Spin();
  server.answers["Velkor/fruits/state"] = [](const Request& request) {
    const bool isOld = request.headers["Authorization"] == "Token s3cret-token-1";
    return isOld ? JsonReply("{}", 401) : JsonReply(R"({"Amount":1})");
  };
  std::optional<ApiReply<Win>> first, second;
  context->Runner().Start(CoKeep(slot.GetState(), &first));
  context->Runner().Start(CoKeep(slot.GetState(), &second));
  frames.RunFor(5);
  EXPECT_TRUE(first && *first && second && *second);
  EXPECT_EQ(server.Count("session"), 2);
}

TEST_F(MobileServerTest, AServerWithoutSessionsIsLeftToThePlayer) {
  server.answers["session"] = [](auto&) { return HttpReply{500}; };
  playerRetries = false;
  EXPECT_FALSE(Spin());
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

TEST_F(MobileServerTest, LeavingTakesBackQuestionsButNoBets) {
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
  EXPECT_EQ(server.InFlight(), 1);
  EXPECT_EQ(requestsShown, 1);
}

TEST_F(MobileServerTest, APlayerWhoTriesAgainAfterALostReplyPaysOnce) {
  std::optional<HttpReply> answer;
  server.answers["Velkor/buy/capsule"] = server.answers["Velkor/buy/dice"] = [&](auto&) { return answer; };
  const auto buy = [&](std::string_view what, std::optional<HttpReply> reply) {
    answer = std::move(reply);
    std::optional<ApiReply<Win>> won;
    Run(CoKeep(slot.Buy(what), &won));
    return std::string(server.Find(fmt::format("Velkor/buy/{}", what)).back().headers[kRequestIdHeader]);
  };
  const HttpReply good = JsonReply(R"({"Amount":1})");
  const std::optional<HttpReply> kLost[] = {std::nullopt, HttpReply{504}, JsonReply("{"), JsonReply("[]"),
                                            JsonReply(R"({"error":"Bad Request"})")};
  for (const auto& lost : kLost) {
    const std::string id = buy("dice", lost);
    EXPECT_EQ(buy("dice", lost), id);
    EXPECT_EQ(buy("dice", good), id);
    EXPECT_NE(buy("dice", good), id) << "the next one is to be paid";
  }

  std::string id = buy("dice", HttpReply{504});
  frames.RunFor(3600);
  EXPECT_NE(buy("dice", good), id) << "the next hour's gift isn't this one's";

  const HttpReply old = JsonReply(R"({"Amount":1,"Common":{"Balances":{"Credits":100}}})");
  id = buy("dice", HttpReply{504});
  buy("capsule", JsonReply(R"({"Amount":1,"Common":{"Balances":{"Credits":90}}})"));
  buy("dice", HttpReply{504});
  Decimal chips;
  listening += Get<CommonResponseProcessor>().At(CommonStep::Balances).AddListener([&](auto& common, DateTime) {
    chips = common.balances->credits;
  });
  EXPECT_EQ(buy("dice", old), id) << "it may have been paid before the capsule";
  EXPECT_EQ(chips, 0) << "the reply brings back the balances from before the capsule";
  buy("dice", old);
  EXPECT_EQ(chips, 100);
}

TEST_F(MobileServerTest, AnOrderThatARestartInterruptsIsPaidOnce) {
  server.answers["Velkor/buy/dice"] = [](auto&) { return std::nullopt; };
  std::optional<ApiReply<Win>> won;
  context->Runner().Start(CoKeep(slot.Buy("dice"), &won));
  frames.RunFor(1);
  Quit();
  StartContext();
  server.answers["Velkor/buy/dice"] = [](auto&) { return JsonReply(R"({"Amount":1})"); };
  Slot restarted(Get<ApiDependencies>());
  for (int i = 0; i < 2; ++i) Run(CoKeep(restarted.Buy("dice"), &won));
  std::vector<std::string> ids;
  for (const Request& sent : server.Find("Velkor/buy/dice")) ids.emplace_back(sent.headers[kRequestIdHeader]);
  EXPECT_THAT(ids, ElementsAre(ids[0], ids[0], Not(ids[0])));
}

TEST_F(MobileServerTest, ARefusedRepetitionDoesNotSettleALostOrder) {
  std::vector<HttpReply> replies;  // the last one again and again
  server.answers["Velkor/buy/dice"] = [&](auto&) {
    const HttpReply next = replies.front();
    if (replies.size() > 1) replies.erase(replies.begin());
    return next;
  };
  const auto buy = [&](std::vector<HttpReply> answers) {
    replies = std::move(answers);
    std::optional<ApiReply<Win>> won;
    Run(CoKeep(slot.Buy("dice"), &won));
    return std::string(server.Find("Velkor/buy/dice").back().headers[kRequestIdHeader]);
  };
  const HttpReply good = JsonReply(R"({"Amount":1})");
  for (const HttpReply& refusal : {HttpReply{429}, HttpReply{302}, HttpReply{401}, JsonReply("{}", 401),
                                   JsonReply(R"({"error":"Bad Request"})", 400)}) {
    const std::string id = buy({HttpReply{504}, refusal});
    EXPECT_EQ(buy({refusal}), id) << refusal.status;
    EXPECT_EQ(buy({good}), id) << refusal.status;
  }
  HttpReply repeated = JsonReply("{}", 402);
  repeated.wasRepeated = true;
  std::string id = buy({repeated});
  EXPECT_EQ(buy({good}), id) << "the transport has lost the first reply";
  id = buy({JsonReply("{}", 402)});
  EXPECT_NE(buy({good}), id) << "what was never lost is a new order";
}

TEST_F(MobileServerTest, CallersCanDealWithFailures) {
  server.answers["Velkor/fruits/state"] = [](auto&) { return JsonReply(R"("too late")", 462); };
  std::optional<ApiReply<Win>> reply;
  Run(CoKeep(slot.GetState({.onFailure = [](const Transaction& failed) { return failed.ErrorCode() == 462; }}),
             &reply));
  ASSERT_TRUE(reply);
  EXPECT_EQ(reply->status, 462);
  EXPECT_EQ(reply->errorText, R"("too late")");
  EXPECT_THAT(signals, IsEmpty());
  EXPECT_EQ(server.Count("Velkor/fruits/state"), 1);
}

Task<> CoSpinAndLook(Slot& slot, std::string& seen) {
  if (co_await slot.Spin()) seen += "caller";
}

TEST_F(MobileServerTest, ThePlayersStateIsUpToDateBeforeTheCallerGoesOn) {
  server.answers["Velkor/fruits/spin"] = [](auto&) {
    return JsonReply(R"({"Common":{"Balances":{"Credits":12.50,"Level":3},"LevelUpEvent":{"Level":3}}})");
  };
  std::string seen;
  CommonResponseProcessor& common = Get<CommonResponseProcessor>();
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
  EXPECT_EQ(seen, "loyalty, caller");
}

TEST_F(MobileServerTest, PathsStayBelowTheirController) {
  EXPECT_EQ(slot.GetPath(), "Velkor");
  EXPECT_EQ(slot.GetPath("fruits", 7, std::optional<std::string>(), "state"), "Velkor/fruits/7/state");
  EXPECT_EQ(slot.GetPath("../session?a=b&c#d"), "Velkor/..%2Fsession%3Fa%3Db%26c%23d");
  EXPECT_THROW(slot.GetPath(".."), std::invalid_argument);
}

}  // namespace
}  // namespace velkor::network
