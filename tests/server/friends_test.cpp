/*
 * Checks how friends meet on one server: on leaderboards, among jackpot winners, and through gifts
 * and invitations. Anna joins with the fixture; the tests let Ben or another friend join later and
 * compare what is seen before and after. Friends who have not joined are simulated, and joining
 * replaces the simulation with what the player really did.
 */
#include "server/app_requests.h"
#include "server/players/people.h"
#include "server/saga/journey.h"
#include "tests/server/server_fixture.h"

namespace velkor::server {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Anna and Ben play on this server, signed in at the publishing partner.
struct FriendsTest : ServerTest {
  // Links the account that Join has just made to the partner's user. The fixture remembers only
  // the latest account id, so the link must come before anybody else joins.
  network::HttpHeaders JoinAs(std::string_view user) {
    network::HttpHeaders player = Join();
    server->GetWorld().accounts.Link(AccountOfLast(), user, TokenOf(user));
    return player;
  }
  Account& AccountOfLast() { return *server->GetWorld().accounts.Find(accountId); }
  /// What Anna's boards say of Ben.
  std::vector<Json> BensRows(std::string_view path, std::string_view field) {
    const Json reply = Ask(Request::Get(fmt::format("saga/z1/{}?sendingFriends=true&ids=1002,1003,1004", path), anna));
    std::vector<Json> values;
    // The two boards answer in different shapes: one lists its rows under Friends, the batch under
    // the node. An empty result means that Ben has no row at all, not that his value is zero.
    const Json rows = reply["Friends"] ? reply["Friends"] : reply["NodeLeaderboards"]["z1_n1"];
    for (const Json& row : rows.Items()) {
      if (row["ExternalPlayerId"].AsInt() == 1002) values.push_back(row[field]);
    }
    return values;
  }
  std::vector<int64_t> SendersOfAnnasGifts() {
    std::vector<int64_t> senders;
    for (const AppRequest& request : AppRequests(server->GetWorld(), "1001").List()) senders.push_back(request.from);
    return senders;
  }

  // Runs while the fixture is built, so Anna's is the first account in each test. After another
  // JoinAs, AccountOfLast and accountId no longer mean hers.
  network::HttpHeaders anna = JoinAs("1001");
};

TEST_F(FriendsTest, AFriendWhoPlaysHereShowsWhatTheyHaveReached) {
  EXPECT_EQ(BensRows("leaderboard/batch", "HighScore").size(), 1u) << "simulated";
  JoinAs("1002");
  EXPECT_THAT(BensRows("leaderboard/batch", "HighScore"), IsEmpty());
  EXPECT_THAT(BensRows("leaderboard", "NumCompletedNodes"), ElementsAre(Json(0)));

  Player ben(server->GetWorld(), AccountOfLast());
  // Only d2 is marked, yet the profile below counts one d1 and one d2: the harder one includes the
  // easier.
  Journey(ben).MarkCompleted({"z1", "z1_n1", "d2"});
  const Json score = Journey(ben).ZoneState("z1")["CompletedNodes"]["z1_n1"]["HighScore"];
  EXPECT_THAT(BensRows("leaderboard/batch", "HighScore"), ElementsAre(score));
  EXPECT_THAT(BensRows("leaderboard", "NumCompletedNodes"), ElementsAre(Json(1)));
  const Json profile = Ask(Request::Get("saga/profile/1002", anna));
  EXPECT_EQ(profile["Level"], 1);
  EXPECT_EQ(profile["NumCompletedDifficulties"], Json::Parse(R"({"d1": 1, "d2": 1})"));
}

TEST_F(FriendsTest, NobodyReadsThatTheyHaveWonAJackpotOfOthers) {
  JackpotPools& pools = server->GetWorld().jackpots;
  const auto annasWins = [&] {
    std::vector<Json> amounts;
    const Json reply = Ask(Request::Get("progressive/state", anna));
    for (const Json& winner : reply["ProgressivePools"]["OwlPot"]["LastWinners"].Items()) {
      if (winner["FirstName"] == "Anna") amounts.push_back(winner["WinAmount"]);
    }
    return amounts;
  };
  // One win under another name would prove little, so it is tried fifty times, with a look at the
  // winners after each.
  for (int win = 0; win < 50; ++win) {
    pools.LetSomebodyWin("OwlPot", false);
    ASSERT_THAT(annasWins(), IsEmpty());
  }
  // Nobody has joined since Anna, so accountId is still hers. That her real win is found also
  // shows that the empty lists above were not due to a wrong filter.
  pools.RecordWin("OwlPot", accountId, "1001", 777);
  EXPECT_THAT(annasWins(), ElementsAre(777));
}

TEST_F(FriendsTest, AFriendWhoPlaysHereSendsOnlyTheirOwnGifts) {
  const network::HttpHeaders ben = JoinAs("1002");
  EXPECT_THAT(SendersOfAnnasGifts(), ElementsAre(1003, 1004));
  const Json gift = Json::Object({{"Recipients", Json::Array({1001})}});
  Ask({network::HttpMethod::Put, "gifts/bens-session/FriendChips", ben, gift.ToText()});
  // The request carries the same session id as the gift put before it, and Anna collects the gift
  // under that id.
  AppRequests(server->GetWorld(), "1002").Send(Json::Array({1001}), "FriendChips", "bens-session");
  EXPECT_THAT(SendersOfAnnasGifts(), ElementsAre(1003, 1004, 1002));
  EXPECT_EQ(Ask(Request::Post("gifts/bens-session/FriendChips", Json::Object(), anna))["Code"], "Collected");
}

TEST_F(FriendsTest, AGiftSentBeforeAFriendsFirstSignInArrivesOnceWithIt) {
  const Json gift = Json::Object({{"Recipients", Json::Array({1002})}});
  Ask({network::HttpMethod::Put, "gifts/annas-session/FriendChips", anna, gift.ToText()});
  const network::HttpHeaders ben = JoinAs("1002");
  AppRequests bens(server->GetWorld(), "1002");
  const auto isAnnas = [](const AppRequest& request) { return request.from == 1001; };
  // The list needs a name of its own, since found points into it and is used further down.
  const std::vector<AppRequest> requests = bens.List();
  const auto found = std::ranges::find_if(requests, isAnnas);
  ASSERT_NE(found, requests.end());
  // The request's data becomes one segment of the path, so characters such as a slash must be
  // escaped.
  const std::string path = fmt::format("gifts/{}/FriendChips", network::EscapeUri(found->data));
  EXPECT_EQ(Ask(Request::Post(path, Json::Object(), ben))["Code"], "Collected");
  bens.Delete(found->id);
  clock.Advance(std::chrono::hours(4));
  EXPECT_TRUE(std::ranges::none_of(bens.List(), isAnnas));
}

TEST_F(FriendsTest, AnInvitationReachesEachFriendOnceADay) {
  // The list of recipients is empty, yet the reply names who was reached: the choice is left to
  // the server.
  const auto invite = [this] { return AppRequests(server->GetWorld(), "1001").Send(Json::Array(), "Invite", ""); };
  EXPECT_EQ(invite(), Json::Array({"1005"}));
  EXPECT_EQ(invite(), Json::Array());
  clock.Advance(std::chrono::hours(24));
  // Only asks who could be invited and sends nothing, so the new day's invitation is still open.
  // The empty reply at the end is therefore due to the friend's joining and not to the daily
  // limit.
  EXPECT_EQ(AppRequests(server->GetWorld(), "1001").DescribeInvitable()["Names"], Json::Array({"Emil Novak"}));
  JoinAs("1005");
  EXPECT_EQ(invite(), Json::Array()) << "he plays now";
}

}  // namespace
}  // namespace velkor::server
