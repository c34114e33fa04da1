#include "network/transport/mobile_server.h"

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
  INJECT(Slot(ApiServices& api)) : ApiController(api, api.endPoints.velkor) {}
  ApiCall<Win> Spin() { return Send<Win>(Request::Post(GetPath("fruits", "spin"), Json::Object({{"Bet", 5}}))); }
  ApiCall<Win> GetState(CallOptions options = {}) {
    return Send<Win>(Request::Get(GetPath("fruits", "state")), std::move(options));
  }
  using ApiController::GetPath;
};

Task<> CoKeep(ApiCall<Win> call, std::optional<ApiReply<Win>>* reply) { *reply = co_await call; }

struct MobileServerTest : NetworkTest {
  MobileServerTest() {
    Listen(events.fatalFailureSignal, "fatal failure");
    Listen(events.accountResetSignal, "account reset");
    Listen(events.upgradeRequiredSignal, "upgrade");
    Listen(events.serverMaintenanceSignal, "maintenance");
    listening += events.multipleDeviceActivitySignal.AddListener([this] {
      signals.push_back("other device");
      return TaskHandle();
    });
    listening += events.networkRequestStartSignal.AddListener([this] { ++requestsShown; });
    listening += events.networkRequestCompleteSignal.AddListener([this] { --requestsShown; });
    listening += events.showWaitingAlertSignal.AddListener([this](auto&...) { ++alertsShown; });
    listening += events.hideWaitingAlertSignal.AddListener([this](auto&) { --alertsShown; });
    server.answers["Velkor/fruits/state"] = [](auto&) { return JsonReply(R"({"Amount":1})"); };
    Get<StoredCredentials>().StoreAnonymousCredentials("1001", "s3cret-password");
  }
  void Listen(Signal<>& signal, std::string name) {
    listening += signal.AddListener([this, name] { signals.push_back(name); });
  }

  ApiReply<Win> Spin() {
    std::optional<ApiReply<Win>> reply;
    EXPECT_EQ(Run(CoKeep(slot.Spin(), &reply)), TaskOutcome::Finished) << "nobody answered the player";
    return reply.value_or(ApiReply<Win>());
  }

  EventManager& events = Get<EventManager>();
  Slot slot{Get<ApiServices>()};
  std::vector<std::string> signals;
  int requestsShown = 0, alertsShown = 0;
  Subscriptions listening;
};

struct Misbehaviour {
  const char* name;
  std::optional<HttpReply> reply;  // none: no answer
  int times;                       // afterwards the server behaves
  bool playerRetries;
  // What comes of it.
  int requests;
  bool playerWins;
  std::vector<std::string> dialogs, signals;
};

constexpr int kAlways = 1000;

const Misbehaviour kMisbehaviours[] = {
    {"no answer, given up", {}, kAlways, false, 1, false, {"timeout"}, {}},
    {"no answer at first", {}, 2, true, 3, true, {"timeout", "timeout"}, {}},
    {"lost connection", HttpReply{.error = "reset by peer"}, 1, true, 2, true, {"timeout"}, {}},
    {"a web page instead of JSON",
     HttpReply{200, {{"Content-Type", "text/html"}}, "<html>"},
     1,
     true,
     2,
     true,
     {"timeout"},
     {}},
    {"broken JSON", JsonReply(R"({"Amount":)"), kAlways, true, 1, false, {}, {"fatal failure"}},
    {"an error once", HttpReply{500}, 1, true, 2, true, {}, {}},
    {"an error always", HttpReply{500}, kAlways, true, 5, false, {}, {"fatal failure"}},
    {"a redirect", HttpReply{302, {{"Location", "https://elsewhere.example/"}}}, 1, true, 2, true, {}, {}},
    {"unavailable", HttpReply{503}, kAlways, true, 1, false, {}, {"fatal failure"}},
    {"forbidden", JsonReply("{}", 403), kAlways, true, 1, false, {}, {"fatal failure"}},
    {"too old a client", JsonReply(R"({"UpgradeRequired":true})", 403), kAlways, true, 1, false, {}, {"upgrade"}},
    {"maintenance", HttpReply{418}, kAlways, true, 1, false, {}, {"maintenance"}},
    {"session expired", JsonReply("{}", 401), 1, true, 2, true, {}, {}},
    {"session refused always", JsonReply("{}", 401), kAlways, true, 5, false, {}, {"fatal failure"}},
    {"a proxy's 401", HttpReply{401}, 1, true, 2, true, {}, {}},
    {"account gone",
     JsonReply(R"({"ShouldCreateNewAccount":true})", 401),
     kAlways,
     true,
     1,
     false,
     {},
     {"account reset"}},
    {"taken over",
     JsonReply(R"({"SessionAcquiredElsewhere":true})", 401),
     kAlways,
     true,
     1,
     false,
     {},
     {"other device"}},
    {"sign in again", JsonReply(R"({"ShouldAuthenticateFacebook":true})", 401), 1, true, 2, true, {}, {}},
    {"refresh the partner's key", JsonReply(R"({"ShouldRefreshBraskSessionKey":true})", 401), 1, true, 2, true, {}, {}},
};

TEST_F(MobileServerTest, WhateverTheServerDoesTheCallEnds) {
  for (const Misbehaviour& fault : kMisbehaviours) {
    SCOPED_TRACE(fault.name);
    server.requests.clear();
    dialogs.clear();
    signals.clear();
    playerRetries = fault.playerRetries;
    int left = fault.times;
    server.answers["Velkor/fruits/spin"] = [&](auto&) {
      return left-- > 0 ? fault.reply : JsonReply(R"({"Amount":250})");
    };

    const ApiReply<Win> reply = Spin();

    EXPECT_EQ(reply ? reply->amount : 0, fault.playerWins ? 250 : 0);
    EXPECT_EQ(dialogs, fault.dialogs);
    EXPECT_EQ(signals, fault.signals);
    const std::vector<Request> spins = server.Find("Velkor/fruits/spin");
    EXPECT_EQ(spins.size(), fault.requests);
    for (const Request& spin : spins) {
      EXPECT_EQ(spin.headers[kRequestIdHeader], spins[0].headers[kRequestIdHeader]) << "a second bet";
    }
    EXPECT_EQ(requestsShown, 0);
    EXPECT_EQ(alertsShown, 0);
    EXPECT_EQ(server.InFlight(), 0);
  }
  for (const LogCapture::Line& line : log.Take()) EXPECT_THAT(line.text, Not(HasSubstr("s3cret")));
}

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
