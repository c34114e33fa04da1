/*
 * Plays the saga through the server's requests and checks which challenges are open, what they
 * pay, how they are scored and when a zone is complete. A challenge is joined, brought to the
 * brink of completion by a cheat and finished by one real spin, whose common block reports the
 * result. Other cheats complete nodes or zones outright to set the scene. The expected prizes come
 * from the saga's own rules.
 */
#include "server/saga/saga_rules.h"
#include "tests/server/server_fixture.h"

namespace velkor::server {
namespace {

struct SagaTest : ServerTest {
  Json Post(std::string_view path, int status = 200) {
    return Ask(Request::Post(fmt::format("saga/{}", path), Json::Object(), player), status);
  }
  Json Get(std::string_view rest) { return Ask(Request::Get(fmt::format("saga{}", rest), player)); }
  // The bet is 20 times the multiplier, so 50 makes 1000 and 5000 makes 100,000.
  Json Spin(std::string_view outcome, int multiplier = 50) {
    const Json bet = Json::Object({{"CLP", Json::Array({20 * multiplier, 20, multiplier})}, {"CHEAT", outcome}});
    return Ask(Request::Post("Velkor/LanternMoor/cheat", bet, player));
  }
  /// For a challenge that can be played in that game. Returns the last common block.
  Json Win(std::string_view challenge) {
    Post(challenge);
    Post("task/cheat");
    return Spin("NoWin")["Common"];
  }
  Decimal Credits() { return Ask(Request::Get("balances", player))["Credits"].AsDecimal(); }

  network::HttpHeaders player = Join();
};

TEST_F(SagaTest, OnlyChallengesThatThePlayerHasReachedCanBeJoined) {
  // Refuses alike what is not reached yet, a node named under the wrong zone, such as z2/z1_n1,
  // and a difficulty that does not exist, such as d9.
  for (const char* locked : {"z1/z1_n2/d1", "z1/z1_n1/d2", "z1/z1_b1/d1", "z2/z2_n1/d1", "z2/z1_n1/d1", "z1/z1_n1/d9"})
    Post(locked, 400);
  Post("z2/z2_n1/d1/cheat");
  // Completing the third node at d1 opens one step each way: the fourth node but not the fifth,
  // and d2 of the third but not d3.
  Post("z1/z1_n3/d1/complete/cheat");
  for (const char* open : {"z1/z1_n1/d1", "z1/z1_n2/d1", "z1/z1_n3/d2", "z1/z1_b1/d1", "z1/z1_n4/d1"}) Post(open);
  for (const char* locked : {"z1/z1_n5/d1", "z1/z1_n3/d3"}) Post(locked, 400);
}

TEST_F(SagaTest, ACompletedChallengePaysWhatItReportsAndLessWhenReplayed) {
  const World& world = server->GetWorld();
  const auto& rules = world.Rules<SagaRules>("Saga");
  const Decimal prize = rules.zones[0].nodes[0].challenges.At("d1").bets * world.levels.At(1).bet;
  Decimal paid;
  // The first round pays the full prize, the second a share of it rounded down, as the challenge
  // is then complete already.
  for (const Decimal& completionAward : {prize, (prize * rules.replayShare).Floor()}) {
    Post("z1/z1_n1/d1");
    Post("task/cheat");
    // Read after joining and cheating, so that only the spin lies between the two balances: it
    // costs 1000, wins nothing itself and brings the award.
    const Decimal before = Credits();
    const Json award = Spin("NoWin")["Common"]["CompletedSagaQuest"]["Award"];
    EXPECT_EQ(award["CompletionAward"].AsDecimal(), completionAward);
    const Decimal chips = award["CompletionAward"].AsDecimal() + award["SpeedBonusCoinAward"].AsDecimal() +
                          award["BetUpBonusCoinAward"].AsDecimal();
    EXPECT_EQ(award["AwardEvent"]["Items"][0]["Items"][0]["Amount"].AsDecimal(), chips);
    EXPECT_EQ(Credits(), before - 1000 + chips);
    paid += chips;
  }
  const Json state = Get("");
  EXPECT_EQ(state["CurrentZone"]["CurrentSagaZoneNodeId"], "z1_n2");
  EXPECT_EQ(state["CurrentZone"]["CompletedNodes"]["z1_n1"]["CompletedDifficulties"]["d1"]["TotalAward"].AsDecimal(),
            paid);
  // The replay adds to the total award above but not to the number of completed difficulties.
  EXPECT_EQ(state["Stats"]["NumCompletedDifficulties"]["d1"].AsInt(), 1);
}

TEST_F(SagaTest, FreeSpinsFromAHigherBetScoreLikeAnyOthers) {
  const auto score = [&](int multiplier) {
    player = Join();
    // A new player could not pay for the higher bet.
    Player(server->GetWorld(), *server->GetWorld().accounts.Find(accountId))
        .Add(Currency::Credits, 1'000'000'000, "Unknown");
    // The free spins are won before the challenge is joined, so they are played within it at the
    // bet they came from.
    Spin("FreeSpins", multiplier);
    Post("z1/z1_n1/d1");
    Json reply = Spin("FourFoxes");
    // Makes sure that the spin really won something; without a win the scores would be equal for
    // any bet.
    EXPECT_GT(reply["Common"]["Balances"]["Deltas"][0]["Amount"].AsDecimal(), 0);
    while (reply["FreeSpinStates"][0]["NumRemainingFreeSpins"].AsInt(0) > 0) reply = Spin("NoWin");
    Post("task/cheat");
    return Spin("NoWin")["Common"]["CompletedSagaQuest"]["Award"]["Score"].AsDecimal();
  };
  // The bets differ a hundredfold, so the scores agree only if wins are measured against the bet.
  EXPECT_EQ(score(5000), score(50));
}

TEST_F(SagaTest, AScoreThatNobodyCanReachGivesWayToTheNext) {
  Win("z1/z1_n1/d1");
  const auto score = [&] { return Get("")["CurrentZone"]["CompletedNodes"]["z1_n1"]["HighScore"].AsDecimal(); };
  const Decimal reached = score();
  Account& account = *server->GetWorld().accounts.Find(accountId);
  Json saga = account.areas["Saga"], nodes = saga["CompletedNodes"], node = nodes["z1_n1"];
  // Puts the score in from the inside out and stores the whole area back in the account.
  account.areas["Saga"] = saga.Set("CompletedNodes", nodes.Set("z1_n1", node.Set("HighScore", 40'802'132)));
  EXPECT_LT(score(), reached);
  Win("z1/z1_n1/d1");
  // The second win is played just as the first, so it reaches the same score, which now replaces
  // the impossible one.
  EXPECT_EQ(score(), reached);
}

TEST_F(SagaTest, TheLastMainNodeCompletesItsZoneOnce) {
  for (const char* zone : {"z1", "z2", "z3", "z4"}) Post(fmt::format("{}/d1/complete/cheat", zone));
  for (const char* node : {"z5_n1", "z5_n2", "z5_n3", "z5_n4"}) Post(fmt::format("z5/{}/d1/complete/cheat", node));
  const Json first = Win("z5/z5_n5/d1");
  EXPECT_TRUE(first["SagaZoneComplete"].AsBool());
  EXPECT_FALSE(first["UnlockedSagaZone"].AsBool()) << "it is the last zone";
  EXPECT_EQ(first["AwardEvents"][0]["SourceType"], "Saga");
  // The other nodes are not yet completed at d2, so this win does not complete the zone at that
  // difficulty.
  EXPECT_TRUE(Win("z5/z5_n5/d2")["SagaZoneComplete"].IsMissing());
  for (const char* node : {"z5_n1", "z5_n3", "z5_n4"}) Post(fmt::format("z5/{}/d2/complete/cheat", node));
  // The second node is the last one open at d2, which shows that the zone's completion does not
  // depend on the order of its nodes.
  const Json silver = Win("z5/z5_n2/d2");
  EXPECT_TRUE(silver["SagaZoneComplete"].AsBool());
  EXPECT_FALSE(silver["UnlockedSagaZone"].AsBool());
  // The unknown z0 is left out of the answer instead of failing it.
  const Json zones = Get("?sagaZoneIds=z0,z5");
  ASSERT_EQ(zones.Size(), 1);
  EXPECT_TRUE(zones[0]["CurrentSagaZoneNodeId"].IsMissing());
}

}  // namespace
}  // namespace velkor::server
