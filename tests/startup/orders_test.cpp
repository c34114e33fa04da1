/*
 * Plays each kind of order against each kind of spoiled reply and checks that client and server
 * agree afterwards. The interceptor lets the server carry out the order and then alters its reply,
 * or refuses in its place. Each case restarts the program on the same saved account, asks once
 * with the spoiled reply and once with the server's own, and then compares messages, balances and
 * the number of orders done. Those are counted by request id, so a repeated request with the same
 * id counts once.
 */
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "server/inventory.h"
#include "tests/support/slot_fixture.h"

#include <cctype>
#include <set>

namespace velkor::startup {
namespace {

using server::HttpReply;

/// What a player can ask the server for, and how often the server has done it when the player asks twice.
struct Order {
  const char* name;
  std::string_view path;  // a part of it
  std::string game;       // where it is asked for; empty for the lobby
  // Pressed in this order. In a game, the first one also shows that the game is open, as the test
  // waits for it to appear.
  std::vector<std::string> taps;
  // A roll has 1 and 2: after an unknown result the second tap sends the same request id again,
  // and after a settled one it is a new roll. The booster has 2 and 2, so there the second use is
  // a new order either way.
  int ifUnknown, ifSettled;  // by the first reply
};
void PrintTo(const Order& order, std::ostream* out) { *out << order.name; }

const Order kOrders[] = {
    {"Roll", "/roll", "LuckyDice", {"RollButton"}, 1, 2},
    {"Capsule", "/draw", "Gacha", {"MoorMachine/DrawOne"}, 1, 2},
    {"Gift", "hourlybonus/collect", "", {"HourlyBonus"}, 1, 1},
    {"Booster", "/trigger", "LanternMoor", {"Boosters/Toggle", "Rows/FoxFire/Use"}, 2, 2},
    {"Challenge", "saga/z1/z1_n1/d1", "LanternMoor", {"SagaWidget/Tasks", "SagaChallengeDialog/Ok"}, 1, 1},
};

/// With other letters, or with values of another type.
Json Change(const Json& json, bool changesValues) {
  // Arrays and plain values come back as they are; only the members of objects, and of objects
  // directly within them, are renamed.
  if (!json.IsObject()) return json;
  Json changed = Json::Object();
  for (const auto& [key, value] : json.Members()) {
    std::string name(key);
    name[0] = static_cast<char>(std::tolower(name[0]));
    // "Balances" becomes "balances". When values are changed too, each member becomes the text
    // "many" and the recursion stops there, so nested objects vanish.
    changed.Set(name, changesValues ? Json("many") : Change(value, false));
  }
  return changed;
}

// What the first reply lets the client conclude: nothing certain, that the order is over, or that
// it was turned down. Only with Refused does the server never see the order.
enum class Kind { Unknown, Settled, Refused };

struct Reply {
  const char* name;
  Kind kind;
  std::string_view notice;  // its title
  std::function<void(HttpReply& reply)> change;
};

// Status, type and body are captured by copy, so the same function can replace any number of
// replies.
std::function<void(HttpReply&)> Instead(int status, std::string type, std::string body) {
  return [=](HttpReply& reply) { reply = {status, {{"Content-Type", type}}, body}; };
}

constexpr std::string_view kUnanswered = "DIALOG/REQUEST_UNANSWERED_TITLE", kFailed = "DIALOG/REQUEST_FAILED_TITLE";
const Reply kReplies[] = {
    {"cut", Kind::Unknown, kUnanswered, [](HttpReply& r) { r.delivery = server::Delivery::Dropped; }},
    {"a web page", Kind::Unknown, kUnanswered, Instead(200, "text/html", "<html>")},
    {"an empty object", Kind::Unknown, kUnanswered, Instead(200, "application/json", "{}")},
    {"a gateway's JSON", Kind::Unknown, kFailed, Instead(502, "application/json", R"({"message":"Bad gateway"})")},
    {"a refusal", Kind::Refused, kFailed, Instead(400, "application/json", R"({"Error":"Not today."})")},
    {"half of the JSON each time", Kind::Settled, kFailed, [](HttpReply& r) { r.body.resize(r.body.size() / 2); }},
    {"another spelling", Kind::Settled, "", [](HttpReply& r) { r.body = Change(Json::Parse(r.body), false).ToText(); }},
    {"unusable values", Kind::Settled, kFailed,
     [](HttpReply& r) { r.body = Change(Json::Parse(r.body), true).ToText(); }},
};

struct OrdersTest : SlotTest, testing::WithParamInterface<Order> {
  OrdersTest() {
    frameTime = std::chrono::milliseconds(100);
    interceptor = [this](const server::HttpRequest& request) {
      // Everything else, such as loading and the fetching of balances, passes through unaltered.
      if (request.method != "POST" || request.path.find(GetParam().path) == std::string::npos)
        return server.Answer(request);
      HttpReply answer;
      // The server acts first and the reply is spoiled afterwards: the order is done although the
      // client can't read that. For a refusal the answer is still empty here, and the change below
      // fills it in.
      if (!reply || reply->kind != Kind::Refused) {
        answer = server.Answer(request);
        if (answer.status == 200) done.emplace(request.headers["X-Request-ID"]);
      }
      if (reply) reply->change(answer);
      return answer;
    };
  }

  void Ask() {
    for (const std::string& button : GetParam().taps) {
      // Ask() runs twice in each case, and what the first run left open needs no further tap.
      if (button == "Boosters/Toggle" && FindActive("Boosters/Panel")) continue;
      if (button == "SagaWidget/Tasks" && FindActive("SagaChallengeDialog")) continue;
      // A failed ASSERT leaves only this function; the test itself goes on to its checks.
      ASSERT_TRUE(Tap(button));
      RunFor(3);
    }
  }
  // Written in the same form as ServerBalances(), so that the two texts can be compared directly.
  std::string Balances() {
    const auto& player = Get<player::PlayerProgressManager>();
    return fmt::format("{} chips, {} gems", player.CreditsBalance(), player.PremiumBalance());
  }
  std::string ServerBalances() {
    return fmt::format("{} chips, {} gems", ServerChips(), ServerAccount().balances["Premium"]);
  }

  const Reply* reply = nullptr;  // of the next requests; null for the server's own
  std::set<std::string> done;    // ids of what the server has done
};

TEST_P(OrdersTest, ThePlayerLearnsWhatHasHappenedAndPaysForNothingTwice) {
  const Order& order = GetParam();
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  server::Account& account = ServerAccount();
  account.level = 20;
  account.balances["Premium"] = 100;
  server::Player player{server.GetWorld(), account};
  server::AddConsumable(player, "FoxFire", 9);
  // A copy, whereas the account is a reference into the server's world. Assigning the copy back in
  // the loop therefore undoes all that the case before has done.
  const server::Account fresh = account;

  for (const Reply& tried : kReplies) {
    SCOPED_TRACE(tried.name);
    // The client has to be gone before the account is reset, so that it neither shows nor sends
    // anything from the old state.
    StopProgram();
    account = fresh;
    game = order.game;
    StartProgram();
    ASSERT_TRUE(ArriveHome());
    if (!game.empty()) {
      Get<sequencer::IActionRouter>().StartAction(sequencer::EventAction(sequencer::EventActionSystem::Game, "", game));
      ASSERT_TRUE(RunUntil([&] { return FindActive(order.taps[0]); }));
    }
    RunFor(2);
    // Messages and requests of the arrival don't count; from here on only the order is measured.
    messages.clear();
    done.clear();

    // Set after the arrival, so that the first request for the order is the one that meets the
    // spoiled reply.
    reply = &tried;
    Ask();
    RunFor(5);
    EXPECT_THAT(messages, testing::ElementsAreArray(
                              std::vector<std::string>(tried.notice.empty() ? 0 : 1, std::string(tried.notice))));
    // Holds for every kind of reply: even if the client could not read the result, it must show
    // what the server has booked.
    EXPECT_EQ(Balances(), ServerBalances());

    // From now on the server's own replies get through, so the second attempt must succeed without
    // a message.
    reply = nullptr;
    messages.clear();
    while (FindActive("PrizeDialog")) ASSERT_TRUE(Tap("PrizeDialog/Ok"));
    RunFor(1);
    Ask();
    RunFor(5);
    EXPECT_THAT(messages, testing::IsEmpty());
    EXPECT_EQ(Balances(), ServerBalances());
    // The ids of both attempts are counted together. After a refusal only the second attempt
    // reached the server, which makes 1.
    EXPECT_EQ(done.size(), tried.kind == Kind::Refused   ? 1
                           : tried.kind == Kind::Settled ? order.ifSettled
                                                         : order.ifUnknown);
  }
}

// The parameter names come from PrintTo() above, so each order's name must be unique and a valid
// part of a test name.
INSTANTIATE_TEST_SUITE_P(, OrdersTest, testing::ValuesIn(kOrders), testing::PrintToStringParamName());

}  // namespace
}  // namespace velkor::startup
