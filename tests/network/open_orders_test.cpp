/*
 * Checks what becomes of an order, a request that wins or costs something, when its reply is lost,
 * broken or refused. The tests with the fixture send through the Fair controller, let the server
 * give prepared replies and compare request ids: the same id means the same order again, a new one
 * means another. They also watch the look-ups of "initial/" and "balances" by which the game finds
 * out what has happened. The tests on disk use OpenOrders directly and check that an order is
 * stored before its request may leave.
 */
#include "network/open_orders.h"

#include "base/containers/collections.h"
#include "framework/prefs/preference_store.h"
#include "framework/prefs/stored_text.h"
#include "framework/server_time.h"
#include "network/account/stored_credentials.h"
#include "network/controllers/api_controller.h"
#include "network/models/common_response.h"
#include "player/player_progress_manager.h"
#include "tests/network/network_fixture.h"

#include <future>

namespace velkor::network {
namespace {

using testing::HasSubstr;

struct Prize {
  int amount = 0;
  std::optional<CommonResponseBlock> common;
};
// The expected log texts in kCases quote these two keys in this order, so a change here changes
// them too.
void Describe(Fields& f, Prize& p) { f("Amount", p.amount)("Common", p.common); }

/// Its dice, capsules and wheels show at once what the player gets; who joins sees it in the player's state.
class Fair : public ApiController {
 public:
  INJECT(Fair(ApiDependencies& api)) : ApiController(api, "fair") {}
  // Send's second argument decides what follows an unclear reply. In the tests below, a Result is
  // asked for again under the same id, a NeverEmpty is looked up in the player's state instead,
  // and a MayBeEmpty accepts "{}" as an answer.
  ApiCall<Prize> Roll() { return Send<Prize>(Interactive, Result, Request::Post(GetPath("dice"))); }
  ApiCall<Prize> Draw() { return Send<Prize>(Interactive, Result, Request::Post(GetPath("capsule"))); }
  ApiCall<Prize> Join() { return Send<Prize>(Interactive, NeverEmpty, Request::Post(GetPath("join"))); }
  ApiCall<Prize> Enter() { return Send<Prize>(Background, MayBeEmpty, Request::Post(GetPath("welcome"))); }
  ApiCall<Prize> Look() { return Send<Prize>(Interactive, MayBeEmpty, Request::Post(GetPath("preview"))); }
  // The bet is in the body, so spins for 5 and for 9 share a path but are different orders.
  ApiCall<Prize> SpinFor(int bet) {
    return Send<Prize>(Essential, Result, Request::Post(GetPath("spin"), Json::Object({{"Bet", bet}})));
  }
  // Ask takes a pointer to a method without parameters, hence one method for each bet.
  ApiCall<Prize> SpinForFive() { return SpinFor(5); }
  ApiCall<Prize> SpinForNine() { return SpinFor(9); }
  ApiCall<Prize> SignIn() {
    return Send<Prize>(Interactive, NeverEmpty, Request::Post(GetPath("login")), {.unauthenticated = HttpHeaders()});
  }
};

using Replies = std::vector<std::optional<HttpReply>>;

struct OpenOrdersTest : NetworkTest {
  // Both look-ups succeed unless a test replaces these answers, so a failed order doesn't fail a
  // second time while its outcome is looked up.
  OpenOrdersTest() {
    Get<StoredCredentials>().StoreAnonymousCredentials("1001", "s3cret-password");
    server.answers["initial/"] = [](auto&) { return JsonReply("{}"); };
    server.answers["balances"] = [](auto&) { return JsonReply(R"({"Credits":5})"); };
  }
  void Restart() {
    Quit();
    StartContext();
  }
  /// "initial/, balances, " when both have been asked for since the last call.
  std::string TakeLookUps() {
    std::string taken;
    for (const std::string path : {"initial/", "balances"}) {
      // The exchange stores the new count while it compares with the old one. With 2 remembered
      // and 3 now, the path is reported and 3 is kept, so a second call reports nothing. A path
      // not seen before starts at 0.
      if (server.Count(path) > std::exchange(lookUps_[path], server.Count(path))) taken += path + ", ";
    }
    return taken;
  }

  /// The request id under which the server gets the call; empty when nothing was sent. Each attempt takes the next of
  /// these replies, and all after them the last one.
  std::string Ask(ApiCall<Prize> (Fair::*order)(), Replies replies) {
    const size_t before = server.requests.size();
    for (const char* path :
         {"fair/dice", "fair/capsule", "fair/spin", "fair/join", "fair/preview", "fair/login", "fair/welcome"}) {
      // The paths share one queue of replies, which is enough because one order is sent at a time.
      server.answers[path] = [&replies](auto&) {
        const std::optional<HttpReply> next = replies.front();
        // The last reply stays in the queue, so it serves however many further attempts there are.
        if (replies.size() > 1) replies.erase(replies.begin());
        return next;
      };
    }
    Fair fair(Get<ApiDependencies>());
    dialogs.clear();
    Run(CoAsk((fair.*order)()));
    // Gives a look-up that follows the answer the time to reach the server, so that TakeLookUps
    // can count it.
    frames.RunFor(1);
    std::vector<std::string> ids;
    for (size_t i = before; i < server.requests.size(); ++i) {
      // Look-ups are left out here. Attempts with the same id fold into one entry, so a second
      // entry would mean that a repeat was sent as a new order.
      if (server.requests[i].uri.find("/fair/") != std::string::npos)
        AddDistinct(ids, std::string(server.requests[i].headers[kRequestIdHeader]));
    }
    EXPECT_LE(ids.size(), 1) << "all attempts ask for the same";
    return ids.empty() ? "" : ids[0];
  }
  // A call's result converts to true when it holds a usable prize. The outcome goes to a member
  // because Ask already returns the id.
  Task<> CoAsk(ApiCall<Prize> call) { isAnswered = bool(co_await call); }

  bool isAnswered = false;

 private:
  std::map<std::string, size_t> lookUps_;
};

const HttpReply kPrize = JsonReply(R"({"Amount":1})");

HttpReply Plain(int status, std::string type, std::string body) {
  return {status, {{"Content-Type", std::move(type)}}, std::move(body)};
}

struct Case {
  const char* name;
  std::optional<HttpReply> reply;
  // What is known of the order after this reply: Done and Refused settle it, Unknown leaves it
  // open. It is separate from isUsable, as an order can be done although its reply can't be read.
  OrderState state;
  bool isUsable = false;
  const char* cause = "";  // in the log
};

// The state doesn't follow from the status alone. {"Amount":"many"} with 200 is Done but not
// usable, since the server has answered this very order, while {} or a web page with 200 is
// Unknown. A 409 with JSON is Refused, but a 404 with a web page is Unknown.
const Case kCases[] = {
    {"a prize", kPrize, OrderState::Done, true},
    {"another spelling", JsonReply(R"({"amount":1})"), OrderState::Done, true},
    {"yet another", JsonReply(R"({"AMOUNT":1,"COMMON":{}})"), OrderState::Done, true},
    {"a value that the game doesn't know", JsonReply(R"({"Amount":"many"})"), OrderState::Done, false, "Amount"},
    {"a refusal", JsonReply(R"({"Error":"No funds."})", 402), OrderState::Refused},
    {"a refusal without a word", JsonReply("{}", 409), OrderState::Refused},
    {"no answer", std::nullopt, OrderState::Unknown, false, "no answer in time"},
    {"the same cut reply each time", JsonReply(R"({"Amount":1,"Com)"), OrderState::Done, false,
     "200, but the JSON is broken or cut"},
    {"nothing but an empty common block", JsonReply(R"({"common":{}})"), OrderState::Unknown, false,
     "200, but the object is empty"},
    {"the reply to another order",
     HttpReply{200, {{"Content-Type", "application/json"}, {"X-QVA-Request-ID", "7"}}, kPrize.body},
     OrderState::Unknown, false, "the reply is for the request 7"},
    {"an empty object", JsonReply("{}"), OrderState::Unknown, false, "200, but the object is empty"},
    {"a list", JsonReply("[]"), OrderState::Unknown, false, "200, but none of the keys Amount, Common is there"},
    {"a gateway's JSON", JsonReply(R"({"message":"OK"})"), OrderState::Unknown, false,
     "200, but none of the keys Amount, Common is there"},
    {"a web page", Plain(200, "text/html", "<html>"), OrderState::Unknown, false,
     "200, but the media type is \"text/html\""},
    {"a media type in capitals", Plain(200, "Application/JSON", R"({"Amount":1})"), OrderState::Unknown, false,
     "200, but the media type is \"Application/JSON\""},
    {"an error page", Plain(404, "text/html", "<html>"), OrderState::Unknown},
    {"a redirect", HttpReply{302}, OrderState::Unknown},
    {"a refusal as a problem", Plain(409, "application/problem+json", R"({"title":"No funds."})"), OrderState::Refused},
    {"an expired session", JsonReply(R"({"SessionExpired":true})", 401), OrderState::Unknown},
    {"a pause", JsonReply(R"({"message":"Too many requests"})", 429), OrderState::Unknown},
    {"a failure", JsonReply(R"({"Error":"It has failed."})", 500), OrderState::Unknown},
    {"a gateway's timeout", HttpReply{504}, OrderState::Unknown},
};

TEST_F(OpenOrdersTest, WhatMayBeDoneIsTheSameOrderTheNextTime) {
  for (const Case& one : kCases) {
    for (const bool isSecond : {false, true}) {
      SCOPED_TRACE(fmt::format("{}{}", one.name, isSecond ? " after a lost reply" : ""));
      // Drops what earlier rounds have left behind, as is done with the log below, so that the
      // checks see this round only.
      TakeLookUps();
      log.Take();
      // In the second round the first attempt gets 504 and the next one the case's reply, all
      // within one Ask and thus under one id.
      const std::string id = Ask(&Fair::Roll, isSecond ? Replies{HttpReply{504}, one.reply} : Replies{one.reply});
      EXPECT_EQ(isAnswered, one.isUsable);
      EXPECT_EQ(dialogs, std::vector<std::string>(one.isUsable ? 0 : 1, "notice"));
      // A usable prize needs no look-up. An order that is done but unreadable needs the whole
      // state from "initial/", because the prize is in it; for the rest the balances are enough.
      EXPECT_EQ(TakeLookUps(), one.isUsable ? "" : one.state == OrderState::Done ? "initial/, " : "balances, ");
      std::string logged;
      for (const LogCapture::Line& line : log.Take()) logged += line.text + "\n";
      EXPECT_THAT(logged, HasSubstr(one.cause));

      // After a lost reply, a proxy may have written the refusal.
      const bool isSame = one.state == OrderState::Unknown || (one.state == OrderState::Refused && isSecond);
      // From here on the id can't come from memory; it must have been stored.
      Restart();
      if (isSame) EXPECT_EQ(Ask(&Fair::Roll, {one.reply}), id);
      // A capsule is another order, so it gets an id of its own and leaves the open roll as it is,
      // which the next line proves.
      EXPECT_NE(Ask(&Fair::Draw, {kPrize}), id);
      // This prize settles the order, and so the roll after it must have a new id.
      EXPECT_EQ(Ask(&Fair::Roll, {kPrize}) == id, isSame);
      EXPECT_TRUE(isAnswered);
      EXPECT_NE(Ask(&Fair::Roll, {kPrize}), id) << "the next one is to be paid";
    }
  }
}

TEST_F(OpenOrdersTest, WhatShowsInThePlayersStateIsLookedUpThereAndNeverRepeated) {
  for (const Case& one : kCases) {
    SCOPED_TRACE(one.name);
    const size_t sent = server.Count("fair/join");
    TakeLookUps();
    const std::string id = Ask(&Fair::Join, {one.reply});
    if (one.state == OrderState::Refused) EXPECT_EQ(server.Count("fair/join") - sent, 1) << "the player needn't wait";
    // Unlike a roll, an unclear join leads to "initial/", since the player's state shows whether
    // it has happened. The next join then has a new id, even after no answer at all.
    EXPECT_EQ(TakeLookUps(), one.isUsable ? "" : one.state == OrderState::Refused ? "balances, " : "initial/, ");
    EXPECT_NE(Ask(&Fair::Join, {kPrize}), id);
    EXPECT_TRUE(isAnswered);
  }

  // With the look-up failing too, the join stays open, and the next one is held back: Ask returns
  // an empty id because no request has left.
  server.answers["initial/"] = [](auto&) { return HttpReply{500}; };
  Ask(&Fair::Join, {std::nullopt});
  EXPECT_EQ(Ask(&Fair::Join, {kPrize}), "") << "nobody knows yet whether it is done";
  EXPECT_EQ(dialogs, std::vector<std::string>{"notice"});
  EXPECT_NE(Ask(&Fair::SignIn, {kPrize}), "") << "it has no state to look up";
  EXPECT_NE(Ask(&Fair::Look, {JsonReply("{}")}), "") << "looking changes nothing";
  EXPECT_TRUE(isAnswered) << "there may be nothing to see";
  // The look-up works again, but this join still isn't sent. It brings the state up to date
  // without a notice, and the one after it goes out.
  server.answers["initial/"] = [](auto&) { return JsonReply("{}"); };
  EXPECT_EQ(Ask(&Fair::Join, {kPrize}), "") << "the player sees first what is done";
  EXPECT_EQ(dialogs, std::vector<std::string>());
  EXPECT_NE(Ask(&Fair::Join, {kPrize}), "");

  server.answers["initial/"] = [](auto&) { return HttpReply{500}; };
  Ask(&Fair::Join, {std::nullopt});
  server.answers["initial/"] = [](auto&) { return JsonReply("{}"); };
  // Nobody asks in this time, so the look-up has to be repeated by itself for the next join to go
  // out at once.
  frames.RunFor(40);
  EXPECT_NE(Ask(&Fair::Join, {kPrize}), "") << "the player has seen the state by now";
}

TEST_F(OpenOrdersTest, AServerWithoutBalancesIsAskedOnceForThePlayersState) {
  server.answers.erase("balances");
  Ask(&Fair::Roll, {HttpReply{404}});
  frames.RunFor(60);
  // A minute's worth of frames shows that the missing path isn't asked for again and that
  // "initial/" takes its place a single time.
  EXPECT_EQ(server.Count("balances"), 1);
  EXPECT_EQ(server.Count("initial/"), 1);
}

TEST_F(OpenOrdersTest, AGiftThatTheGameHasAskedForIsSeenAlsoWhenItsReplyIsLost) {
  // The second value is the expected look-up. "{}" is a valid answer for this call, and a refusal
  // needs none, not even a 404 in plain text. A 502 or an unreadable amount may hide a gift, so
  // the balances are asked for.
  const std::pair<HttpReply, const char*> cases[] = {{kPrize, ""},
                                                     {JsonReply("{}"), ""},
                                                     {HttpReply{502}, "balances, "},
                                                     {JsonReply(R"({"Amount":"many"})"), "balances, "},
                                                     {JsonReply(R"({"Error":"Not today."})", 409), ""},
                                                     {Plain(404, "text/plain", "No such page."), ""}};
  for (const auto& [reply, lookUps] : cases) {
    Ask(&Fair::Enter, {reply});
    EXPECT_EQ(TakeLookUps(), lookUps) << reply.status << reply.body;
  }
}

/// Such as a spin's, which has the chips only.
TEST_F(OpenOrdersTest, BalancesAreAskedForUntilNoReplyHasOvertakenThem) {
  const auto& player = Get<player::PlayerProgressManager>();
  auto& common = Get<CommonResponseProcessor>();
  for (const bool isLost : {false, true}) {
    int asked = 0;
    server.answers["balances"] = [&](auto&) -> std::optional<HttpReply> {
      // Acts as if another reply had brought newer balances while this one was on its way. The
      // first answer is thereby outdated, and a second request has to follow.
      if (++asked == 1) common.NoteBalances(common.BalancesVersion());
      if (asked == 1 && isLost) return std::nullopt;
      // The doubled braces are literal ones, so the first round gets "Premium":10 and the second
      // 11. The different numbers show that the second round has taken its own answer and not kept
      // the old balance.
      return JsonReply(fmt::format(R"({{"Credits":5,"Premium":{}}})", 10 + isLost));
    };
    // A refusal settles the order but still leads to a look-up of the balances, which is what this
    // test needs.
    Ask(&Fair::Roll, {JsonReply("{}", 409)});
    frames.RunFor(60);
    EXPECT_EQ(player.PremiumBalance(), 10 + isLost);
    EXPECT_EQ(asked, 2);
  }
}

TEST_F(OpenOrdersTest, ALaterSpinOfAGameSettlesALostOne) {
  playerRetries = false;
  const std::string lost = Ask(&Fair::SpinForFive, {std::nullopt});
  EXPECT_EQ(Ask(&Fair::SpinForFive, {std::nullopt}), lost);
  // The spin for nine has another body but the same path. Once it has succeeded, the lost spin for
  // five is no longer repeated.
  Ask(&Fair::SpinForNine, {kPrize});
  EXPECT_NE(Ask(&Fair::SpinForFive, {kPrize}), lost) << "the game has gone on";
}

TEST_F(OpenOrdersTest, AnHourLaterItIsANewOrderHoweverOftenItWasRepeated) {
  ServerTime& time = Get<ServerTime>();
  // Moves the server's clock and leaves the frames alone.
  const auto wait = [&time] { time.SetServerTime(time.GetServerTime() + std::chrono::seconds(500)); };
  const std::string id = Ask(&Fair::Roll, {HttpReply{504}});
  for (int i = 0; i < 3; ++i) {
    wait();
    EXPECT_EQ(Ask(&Fair::Roll, {HttpReply{504}}), id);
  }
  // The waits now add up to 2000 seconds since the first roll but just 500 since the last repeat.
  // A gap of 500 was no obstacle before, so the age must count from the first roll.
  wait();
  EXPECT_NE(Ask(&Fair::Roll, {kPrize}), id) << "the next hour's gift isn't this one's";
}

TEST_F(OpenOrdersTest, TheBalancesOfAnEarlierReplyAreOutdated) {
  const HttpReply old = JsonReply(R"({"Amount":1,"Common":{"Balances":{"Credits":100}}})");
  Ask(&Fair::Roll, {HttpReply{504}});
  Ask(&Fair::Draw, {JsonReply(R"({"Amount":1,"Common":{"Balances":{"Credits":90}}})")});
  Decimal chips;
  // Added after the capsule, so its 90 isn't seen here and chips stays 0 until a roll's balances
  // are let through.
  listening += Get<CommonResponseProcessor>().At(CommonStep::Balances).AddListener([&](auto& common, DateTime) {
    chips = common.balances->credits;
  });
  // This repeats the lost roll, whose reply may be older than the capsule's. Its 100 must not
  // replace the 90, so the listener isn't called.
  Ask(&Fair::Roll, {old});
  EXPECT_EQ(chips, 0) << "it may have been paid before the capsule";
  // The same reply now belongs to a new order, sent after the capsule, and its balances count.
  Ask(&Fair::Roll, {old});
  EXPECT_EQ(chips, 100);
}

Task<> CoKeep(Task<OpenOrders::Order> beginning, OpenOrders::Order& order) { order = co_await std::move(beginning); }

TEST(OpenOrdersOnDiskTest, AnOrderIsThereBeforeItsRequestLeavesAndGoneOnceItIsSettled) {
  TemporaryFolder folder;
  FrameLoop frames;
  // Each call reads the two files afresh, as a restarted game would, and so sees just what has
  // reached the disk.
  const auto open = [&] {
    return PlayerPrefs(frames.Tasks(),
                       std::make_unique<PreferenceStore>(std::make_unique<TextFile>(folder / "plain"),
                                                         std::make_unique<TextFile>(folder / "secret"), 0));
  };
  CoroutineRunner runner(frames.Tasks(), nullptr);
  const DateTime now(2024, 3, 5, 12, 0, 0, DateTimeKind::Utc);
  // No frames run between the start and the return, so the order is filled in only if CoBegin ends
  // within Start.
  const auto begin = [&](OpenOrders& orders, const Request& request) {
    OpenOrders::Order order;
    runner.Start(CoKeep(orders.CoBegin("1001", request, now), order));
    return order;
  };
  PlayerPrefs prefs = open();
  OpenOrders orders(prefs);
  // Both spins and the bonus belong to the same game by the beginning of their paths; the dice
  // don't.
  const Request fives = Request::Post("Velkor/LanternMoor/spin", Json::Object({{"Bet", 5}})),
                nines = Request::Post("Velkor/LanternMoor/spin", Json::Object({{"Bet", 9}})),
                dice = Request::Post("dice/roll"), bonus = Request::Post("Velkor/LanternMoor/bonus/BonusGame");
  const OpenOrders::Order spin = begin(orders, fives);
  const OpenOrders::Order roll = begin(orders, dice);
  EXPECT_FALSE(spin.isLost);
  {
    // The first store is still open and hasn't been told to save. That the id is found here shows
    // that beginning an order writes it at once.
    PlayerPrefs killed = open();
    OpenOrders restarted(killed);
    EXPECT_EQ(begin(restarted, fives).requestId, spin.requestId);
    EXPECT_NE(begin(restarted, nines).requestId, spin.requestId);
  }
  orders.End(roll.requestId, OrderState::Refused);
  orders.End(spin.requestId, OrderState::Unknown);
  // Neither another path nor another player's bonus settles the lost spin, as the check after
  // these two calls shows.
  orders.GoOn("1001", dice);
  orders.GoOn("2002", bonus);
  EXPECT_TRUE(begin(orders, fives).isLost);
  // Beginning the spin again has taken it up once more, so it is marked as lost again before the
  // bonus of the same player and game settles it.
  orders.End(spin.requestId, OrderState::Unknown);
  orders.GoOn("1001", bonus);
  // The settling must be on the disk before the files are opened again.
  prefs.SaveAndWait();
  PlayerPrefs killed = open();
  OpenOrders restarted(killed);
  EXPECT_FALSE(begin(restarted, dice).isLost);
  EXPECT_FALSE(begin(restarted, fives).isLost) << "the game has gone on from what the spin has won";
}

// Stands in for a disk that hangs: writing blocks until the future is ready, and reading finds
// nothing stored. The future is shared because two files wait for the same moment.
struct SlowFile final : StoredText {
  explicit SlowFile(std::shared_future<void> ready) : ready_(std::move(ready)) {}
  std::optional<std::string> Read() override { return std::nullopt; }
  void Write(std::string_view) override { ready_.wait(); }
  void SetAside() override {}

 private:
  std::shared_future<void> ready_;
};

TEST(OpenOrdersOnDiskTest, TheRequestWaitsForASlowDiskAndTheFramesDoNot) {
  FrameLoop frames;
  std::promise<void> ready;
  const std::shared_future<void> disk = ready.get_future().share();
  PlayerPrefs prefs(frames.Tasks(), std::make_unique<PreferenceStore>(std::make_unique<SlowFile>(disk),
                                                                      std::make_unique<SlowFile>(disk)));
  OpenOrders orders(prefs);
  CoroutineRunner runner(frames.Tasks(), nullptr);
  OpenOrders::Order order;
  const TaskHandle beginning = runner.Start(CoKeep(orders.CoBegin("1001", Request::Post("dice/roll"), {}), order));
  // If the frames did the writing themselves, this would never return.
  frames.RunFor(1);
  EXPECT_TRUE(beginning.IsRunning());
  // Must come before SaveAndWait, which would otherwise wait for a write that can't end.
  ready.set_value();
  prefs.SaveAndWait();
  // The write is done, but the coroutine needs frames to go on.
  frames.RunFor(1);
  EXPECT_FALSE(beginning.IsRunning());
}

}  // namespace
}  // namespace velkor::network
