/*
 * Plays spins through the server's requests and checks how the campaign and single challenges
 * count, pay and end. Tests set levels, chances and milestones directly in the running world, then
 * let the cheat request decide how a spin turns out. Spin returns the quest event and keeps the
 * full answer in reply, where the tests look for payments and quest states. Challenges that end
 * are collected in ended through the world's callback.
 */
#include "server/quests/quest_engine.h"
#include "tests/server/server_fixture.h"

namespace velkor::server {
namespace {

using namespace std::chrono_literals;

struct QuestsTest : ServerTest {
  QuestsTest() {
    GetWorld().onChallengeEnded = [this](Player&, const EndedChallenge& challenge) { ended.push_back(challenge); };
  }
  World& GetWorld() { return server->GetWorld(); }
  // Looked up anew on each call, by the account that joined last.
  Account& GetAccount() { return *GetWorld().accounts.Find(accountId); }
  void Start(std::string_view rules) {
    Player self(GetWorld(), GetAccount());
    StartChallenge(self, {"z", "n", "d"}, Read<ChallengeRules>(Json::Parse(rules)));
  }
  // A status other than the expected one fails the test, so a refusal is checked by passing its
  // status.
  Json Participate(int status = 200) {
    return Ask(Request::Post("quest/v2/participate", Json::Object({{"QuestId", "WispTrail1"}}), player), status);
  }
  /// The first quest event of a spin at a bet of 1,000.
  Json Spin(std::string_view outcome = "NoWin") {
    // The bet of 1000 is 20 times the multiplier 50.
    reply = Ask(Request::Post("Velkor/LanternMoor/cheat",
                              Json::Object({{"CLP", Json::Array({1000, 20, 50})}, {"CHEAT", outcome}}), player));
    for (const Json& event : reply["ReelSpinEvents"].Items()) {
      // Without a quest event the empty value below is returned, which counts as false; tests use
      // that to see that a spin did not count.
      if (event["Type"] == "Quest") return event["Value"][0];
    }
    return {};
  }

  network::HttpHeaders player = Join();
  Json reply;
  std::vector<EndedChallenge> ended;
};

TEST_F(QuestsTest, TheCampaignPaysEachMilestoneOnceAndOffersTheNextRound) {
  Participate(403);
  EXPECT_FALSE(Spin());
  GetAccount().level = 9;
  // The entry at place n is the chance of n symbols, so each spin now brings exactly 4 points.
  GetWorld().questRules.symbolChances = {0, 0, 0, 1};
  for (size_t milestone = 0; const int points : {7, 16, 28, 45})
    GetWorld().questRules.milestones.at(milestone++).points = points;
  EXPECT_EQ(Participate()["Actives"].Size(), 1);
  std::string paid;
  for (int spin = 0; spin < 13; ++spin) {
    // Points go 4, 8, 12, 16 and so on. Spin 1 reaches 8 and passes 7, spin 3 reaches 16, spin 6
    // reaches 28, and spin 11 reaches 48 and passes 45. The thirteenth spin shows that nothing is
    // paid or completed again.
    EXPECT_EQ(Spin()["Completed"].AsBool(false), spin == 11);
    for (const Json& delta : reply["Common"]["Balances"]["Deltas"].Items()) {
      if (delta["Reason"] == "Quest" && delta["CurrencyType"] == "Credits")
        paid += fmt::format("{} at {}; ", delta["MetaData"].AsText(), spin);
    }
  }
  EXPECT_EQ(paid, "Gate at 1; Bridge at 3; Mill at 6; Beacon at 11; ");
  // The 48 points collected are reported as 45, the last milestone.
  EXPECT_EQ(reply["QuestsV2"]["Completed"][0]["Progress"]["Points"].AsInt(), 45);
  EXPECT_EQ(reply["Common"]["PreviewQuests"][0]["QuestCampaignRoundCount"].AsInt(), 2);
}

TEST_F(QuestsTest, WhoeverPlaysALittleEachDayUsuallyCompletesTheCampaign) {
  constexpr int kSpinsADay = 150;
  const CampaignQuest::Rules& rules = GetWorld().questRules;
  float symbolsInASpin = 0;
  // Adds up the average number of symbols in a spin: chances of 0.2 for one and 0.1 for two would
  // give 0.2 + 2 * 0.1 = 0.4.
  for (int count = 1; const float chance : rules.symbolChances) symbolsInASpin += chance * static_cast<float>(count++);
  // A part of a day counts as a whole one: six and a half days become 7, which makes 1050 spins.
  // The check below asks for a fifth more points than the last milestone needs.
  const auto days = static_cast<int>(std::chrono::ceil<std::chrono::days>(rules.duration).count());
  EXPECT_GE(symbolsInASpin * static_cast<float>(days * kSpinsADay), rules.milestones.back().points * 1.2f);
}

TEST_F(QuestsTest, TheCampaignsPrizesGrowWithTheLevelAndPayWhatWasToldLast) {
  GetAccount().level = 9;
  GetWorld().questRules.symbolChances = {0, 0, 0, 1};
  Participate();
  Decimal told[2], paid[2];
  for (const int milestone : {0, 1}) {
    while (paid[milestone] == 0) {
      // There is no answer before the first spin. Later on, this takes the prize from the answer
      // to the spin before, so told holds what the player saw last when the milestone is paid.
      if (reply)
        told[milestone] = reply["QuestsV2"]["Actives"][0]["Milestones"][milestone]["Awards"][0]["Value"].AsDecimal();
      // Raising the level between the answer and the spin would change a prize worked out anew, so
      // the comparison below holds only if the prize already told is paid.
      GetAccount().level += 20;
      Spin();
      for (const Json& delta : reply["Common"]["Balances"]["Deltas"].Items()) {
        if (delta["Reason"] == "Quest" && delta["CurrencyType"] == "Credits")
          paid[milestone] = delta["Amount"].AsDecimal();
      }
    }
    EXPECT_EQ(paid[milestone], told[milestone]);
  }
  EXPECT_GT(paid[1], paid[0]);
}

TEST_F(QuestsTest, TasksCountWhatTheyName) {
  // The order of the rows matters. The Scatter row wins free spins, and the two rows after it are
  // played with them: such a spin counts for FreeSpins but not for Spin. The goal of 5000 is out
  // of reach, so no row ends its challenge.
  const struct {
    std::string_view task, outcome;
    int count;
  } cases[] = {{R"("Type": "Spin")", "NoWin", 1},      {R"("Type": "WinAmount")", "NoWin", 0},
               {R"("Type": "Win")", "NoWin", 0},       {R"("Type": "Win")", "BigWin", 1},
               {R"("Type": "BigWin")", "BigWin", 1},   {R"("Type": "BigWin", "Times": 9999)", "BigWin", 0},
               {R"("Type": "FreeSpins")", "NoWin", 0}, {R"("Type": "Symbol", "Symbol": "Scatter")", "FreeSpins", 3},
               {R"("Type": "FreeSpins")", "NoWin", 1}, {R"("Type": "Spin")", "NoWin", 0}};
  for (const auto& [task, outcome, count] : cases) {
    Start(fmt::format(R"({{"Tasks": [{{"TaskId": "t", "Goal": 5000, {}}}]}})", task));
    // When nothing was counted the task may be missing from the event, which reads as 0.
    EXPECT_EQ(Spin(outcome)["UpdatedTasks"][0]["Counters"][0]["Total"].AsInt(0), count) << task;
  }
  Start(R"({"Tasks": [{"TaskId": "t", "Goal": 5000, "Type": "WinAmount"}]})");
  EXPECT_GE(Spin("BigWin")["UpdatedTasks"][0]["Counters"][0]["Total"].AsInt(0), 10) << "in bets";
}

TEST_F(QuestsTest, AChallengeEndsWithItsTasksItsSpinsOrItsTime) {
  // The wild that is certain here counts as one more, so the only spin allowed brings 2 of 2.
  // Without it, the next challenge stops at 1 of 2, a progress of 0.5.
  Start(R"({"Spins": 1, "WildChance": 1, "Tasks": [{"TaskId": "t", "Type": "Spin", "Goal": 2}]})");
  const Json event = Spin();
  EXPECT_TRUE(event["Completed"].AsBool());
  EXPECT_EQ(event["UpdatedTasks"][0]["Counters"][0]["ChallengeWildDelta"].AsInt(), 1);

  Start(R"({"Spins": 1, "Tasks": [{"TaskId": "t", "Type": "Spin", "Goal": 2}]})");
  EXPECT_TRUE(Spin()["Ended"].AsBool());

  Start(R"({"Duration": "00:00:10", "Tasks": [{"TaskId": "t", "Type": "Spin", "Goal": 2}]})");
  clock.Advance(11s);
  EXPECT_EQ(Ask(Request::Get("quest/v2/state", player))["Actives"].Size(), 0);

  ASSERT_EQ(ended.size(), 3);
  EXPECT_TRUE(ended[0].isCompleted && !ended[1].isCompleted && !ended[2].isCompleted);
  EXPECT_EQ(ended[1].progress, 0.5);
}

TEST_F(QuestsTest, AChallengeIsOverWhenTheMapNoLongerHasItOrHasNothingToDoThere) {
  const auto read = [](std::string_view rules) { return Read<ChallengeRules>(Json::Parse(rules)); };
  const ChallengeRules first = read(R"({"Tasks": [{"TaskId": "t", "Goal": 2}]})");
  const ChallengeRules withoutTasks = read("{}"), withoutGoal = read(R"({"Tasks": [{"TaskId": "t", "Goal": 0}]})");
  Player self(GetWorld(), GetAccount());
  for (const ChallengeRules* latest : {&withoutTasks, &withoutGoal, static_cast<const ChallengeRules*>(nullptr)}) {
    const ChallengeRules* known = &first;
    // Captures known by reference, so that assigning to it below changes the map under a challenge
    // that is already running.
    GetWorld().findChallenge = [&known](const ChallengeId&) { return known; };
    // One spin of the goal of 2 leaves the challenge running, so if the second spin has no event,
    // that is due to the changed map.
    StartChallenge(self, {"z", "n", "d", 1}, first);
    EXPECT_TRUE(Spin());
    known = latest;
    EXPECT_FALSE(Spin());
  }
}

TEST_F(QuestsTest, SpinsOutsideTheLimitsDoNotCountAndWonFreeSpinsDo) {
  for (const std::string_view limit : {R"("MinBet": 1001)", R"("Game": "OwlHours")"}) {
    // The bet of 1000 is one short of the first limit, and the spins are played in LanternMoor,
    // not in the game of the second.
    Start(fmt::format(R"({{{}, "Spins": 1, "Tasks": [{{"TaskId": "t", "Type": "Spin"}}]}})", limit));
    EXPECT_FALSE(Spin()) << limit;
  }
  Start(R"({"Spins": 1, "Tasks": [{"TaskId": "t", "Type": "FreeSpins"}]})");
  // This uses up the only spin allowed, but the challenge stays open for the free spins it has
  // won, and the first of them completes it.
  EXPECT_FALSE(Spin("FreeSpins")["Ended"].AsBool());
  EXPECT_TRUE(Spin()["Completed"].AsBool());
}

}  // namespace
}  // namespace velkor::server
