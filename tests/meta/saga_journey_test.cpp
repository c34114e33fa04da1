/*
 * Feeds a small map and lists of completed challenges to the saga's models and compares what they
 * conclude: locks, target, offered challenge, play order and limits. Load gives the map and the
 * challenges to SagaMap, Complete or a parsed reply gives progress to SagaMetaModel, and
 * SagaMapMetaModel answers from both. The rows of a table share one running program, so a row that
 * depends on progress calls Complete first, which wipes what the row before has left.
 */
#include "base/text/text.h"
#include "framework/event_manager.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "network/controllers/common_response_processor.h"
#include "network/models/common_response.h"
#include "tests/support/program_fixture.h"

namespace velkor::meta {
namespace {

using testing::ElementsAre;

// A node's id begins with its zone's. "A2b" is a branch of "A2", and "B1" awards boosters.
constexpr std::string_view kMap = R"({
  "StartNode": {"ZoneId": "A", "NodeId": "A1"},
  "Zones": [
    {"ZoneId": "Below"},
    {"ZoneId": "A", "FirstNodeId": "A1", "LastNodeId": "A3", "ZonePresetId": "Row", "Nodes": [
      {"NodeId": "A1"}, {"NodeId": "A2", "NextNodeId": "A3"},
      {"NodeId": "A2b", "ParentNodeId": "A2", "OverridePreset": true, "Offset": [9, 0, 0]}, {"NodeId": "A3"}]},
    {"ZoneId": "Between"},
    {"ZoneId": "B", "FirstNodeId": "B1", "LastNodeId": "B2", "ZonePresetId": "Row",
     "Nodes": [{"NodeId": "B1"}, {"NodeId": "B2"}]},
    {"ZoneId": "Above"}],
  "ZonePresets": {"Row": {"NodePresets": [{"Offset": [1, 0, 0]}, {"Offset": [2, 0, 0]}, {}, {"Offset": [4, 0, 0]}]}},
  "LockedNodePrefab": {"Asset": "-"}, "UnlockedNodePrefab": {"Asset": "o"},
  "Difficulties": [{"DifficultyId": "d1", "Prefab": {"Asset": "1"}}, {"DifficultyId": "d2", "Prefab": {"Asset": "2"}},
                   {"DifficultyId": "d3", "Prefab": {"Asset": "3"}}],
  "BoosterRewardNodes": [{"NodeId": "B1", "PairId": "Gift"}],
  "MapNodeOverridePrefabsPairs": {"Gift": {"Active": "Open", "Locked": "Shut"}},
  "MapNodeOverridePrefabs": {"Open": {"Asset": "G"}, "Shut": {"Asset": "g"}},
  "ChallengeLeaderboardBlacklist": [{"ZoneId": "A", "NodeId": "A1"}, {"ZoneId": "B", "NodeId": "A2"}]
})";

// Zone "B" has no such document.
constexpr std::string_view kChallenges = R"({
  "Nodes": {
    "A1": {"ChallengeDisplayString": "1", "Difficulties": {
      "d1": {"QuestDefinitionId": "Easy"}, "d2": {"QuestDefinitionId": "Dear"}, "d3": {"QuestDefinitionId": "Gone"}}},
    "A2": {"Difficulties": {"d2": {}, "d1": {}}}},
  "QuestDefinitions": {"Easy": {}, "Dear": {"Limits": [{"Type": "Spins", "Values": ["9"]},
                                                       {"Type": "MinBet", "Values": ["5000000000.75"]},
                                                       {"Type": "Game", "Values": ["Falls"]}]}}
})";

// Takes the first letter as the zone, so "A2b" lies in zone "A". An empty id gives a node with two
// empty ids, which the tables use for "no location".
SagaNode At(std::string_view nodeId) { return {std::string(nodeId.substr(0, 1)), std::string(nodeId)}; }

struct SagaJourneyTest : ProgramTest {
  void SetUp() override {
    // Only the services are started, as no test here needs a screen. This must be set before
    // StartProgram.
    start = [](startup::Program& client) { client.StartServices(); };
    StartProgram();
    Load(kMap);
  }

  void Load(std::string_view map) {
    SagaDocuments documents;
    documents.map = std::make_shared<SagaMapClientConfig>(Read<SagaMapClientConfig>(Json::Parse(map)));
    // Only zone "A" gets challenges. The nodes of "B" are on the map but have no difficulties to
    // play.
    documents.challenges["A"] =
        std::make_shared<SagaChallengeZoneConfig>(Read<SagaChallengeZoneConfig>(Json::Parse(kChallenges)));
    Map().SetDocuments(std::move(documents));
  }

  SagaMap& Map() { return Get<SagaMap>(); }
  SagaMetaModel& Progress() { return Get<SagaMetaModel>(); }
  SagaMapMetaModel& Journey() { return Get<SagaMapMetaModel>(); }

  /// "A1:d1 A1:d2 B1:d1" are all that a new player has completed; "A2:" is listed without a difficulty.
  void Complete(std::string_view challenges) {
    // Progress is merged rather than replaced when new state arrives, so without the reset the
    // challenges of an earlier row would still count.
    Get<EventManager>().resetSagaStateSignal.Dispatch();
    // The order matters: the test for a leading 'B' below is used as the index, 0 for "A" and 1
    // for "B".
    std::vector<SagaZoneState> zones{{"A"}, {"B"}};
    for (const std::string_view challenge : Split(challenges, ' ')) {
      if (challenge.empty()) continue;
      const std::vector<std::string_view> ids = Split(challenge, ':');
      // The node is created here even if no difficulty follows. "A1:d3 A1:d1" gives one node with
      // two difficulties, and "A2:" a node with none.
      SagaZoneNodeState& node = zones[challenge.starts_with('B')].completedNodes[ids[0]];
      if (!ids[1].empty()) node.completedDifficulties[ids[1]].starRating = "OneStar";
    }
    // These zones name no current node. A row that needs the server's location sets it afterwards.
    Progress().SetOtherZonesState(zones);
  }

  /// A character for each node: the name of its template.
  std::string Look() {
    std::string look;
    // The order of the characters. '-' is a locked node and 'o' an open one, a digit is the
    // highest completed difficulty, and 'g' and 'G' are the locked and the open booster node.
    // "12oog-" thus has A1 and A2 completed, A2b and A3 open, and B1 and B2 locked.
    for (const char* id : {"A1", "A2", "A2b", "A3", "B1", "B2"}) {
      const SagaMapNodeClientState state = Journey().GetNodeClientState(At(id));
      // The flag and the template are chosen separately from each other's view, so they are
      // checked to agree: '-' and 'g' are the locked looks.
      EXPECT_EQ(state.isLocked, state.currentPrefab.asset == "-" || state.currentPrefab.asset == "g") << id;
      look += state.currentPrefab.asset;
    }
    return look;
  }
};

TEST_F(SagaJourneyTest, ProgressDecidesTheLocksAndTheTarget) {
  // The rows expect the target to be the furthest of three nodes: the one after the furthest
  // completed node, the server's location and the cheat. Nodes up to the target are open even if
  // they were skipped, but a branch opens only once its parent is completed. With "A3:d1" the look
  // is "oo-1G-": A1 and A2 are open, A2b is locked, and B1 is the target.
  const struct {
    const char *what, *completed, *current, *cheat, *look, *target;
  } cases[] = {
      {"a new player", "", "", "", "o---g-", "A1"},
      {"a node without difficulties doesn't count", "A1: A2:", "", "", "o---g-", "A1"},
      {"the highest difficulty shows", "A1:d3 A1:d1", "", "", "3o--g-", "A2"},
      {"a branch opens with its parent, and is passed over", "A1:d1 A2:d2", "", "", "12oog-", "A3"},
      {"a branch doesn't move the target", "A1:d1 A2:d1 A2b:d1", "", "", "111og-", "A3"},
      {"a branch stays locked behind a skipped parent", "A3:d1", "", "", "oo-1G-", "B1"},
      {"the next zone, over a filler", "A1:d1 A2:d1 A3:d1", "", "", "11o1G-", "B1"},
      {"a completed booster node is an ordinary one", "B1:d2 A1:d1", "", "", "1o-o2o", "B2"},
      {"the end of the map", "B1:d1 B2:d1", "", "", "oo-o11", "B2"},
      {"the server's location lies ahead", "A1:d1", "B1", "", "1o-oG-", "B1"},
      {"the server's location lies behind", "A1:d1 A2:d1", "A1", "", "11oog-", "A3"},
      {"nodes that this map doesn't have", "A1:d1 A9:d1", "B9", "", "1o--g-", "A2"},
      {"a cheat", "A1:d1", "", "B2", "1o-oGo", "B2"},
      {"a cheat locks nothing", "A1:d1", "", "A1", "1o--g-", "A2"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    Complete(c.completed);
    if (const SagaNode current = At(c.current); current.IsValid()) {
      // Starts from the state that Complete has just set, so that the zone keeps its completed
      // nodes. "B9" passes the check above too, since that doesn't ask whether the map has the
      // node.
      SagaZoneState zone = Progress().GetZoneState(current.zoneId);
      zone.currentSagaZoneNodeId = current.nodeId;
      Progress().SetSagaState({zone, {}});
    }
    // Assigned in every row, also to nothing, so that a cheat doesn't last into the next one.
    Journey().cheatUnlockedNode = *c.cheat ? std::optional(At(c.cheat)) : std::nullopt;
    EXPECT_EQ(Look(), c.look);
    EXPECT_EQ(Journey().TargetLocation(), At(c.target));
  }
}

TEST_F(SagaJourneyTest, TheNextDifficultyIsTheFirstOpenOneOrElseTheLast) {
  // First and last go by the order in the document, not by id. "A2" lists "d2" before "d1", so
  // once both are completed the answer is "d1". "A3" and "B1" have no challenges, and the answer
  // is empty.
  const struct {
    const char *node, *completed, *next;
  } cases[] = {{"A1", "", "d1"},      {"A1", "A1:d1 A1:d3", "d2"}, {"A1", "A1:d1 A1:d2 A1:d3", "d3"},
               {"A2", "A2:d2", "d1"}, {"A2", "A2:d1 A2:d2", "d1"}, {"A3", "", ""},
               {"B1", "B1:d1", ""}};
  for (const auto& c : cases) {
    Complete(c.completed);
    EXPECT_EQ(Journey().GetNodeMaxPlayableDifficultyId(At(c.node)), c.next) << c.node << " after " << c.completed;
  }
}

TEST_F(SagaJourneyTest, WhatIsOfferedIsUnfinishedWhileAnythingIs) {
  // A1 has three difficulties, A2 has two, and the other nodes have none. A location with
  // something left to play is kept. Otherwise the search looks ahead and behind: from B1 it finds
  // A2 before A1, though both are unfinished. If nothing is left, the location itself comes back.
  const struct {
    const char *completed, *location, *offered;
  } cases[] = {{"A1:d1 A2:d1", "A2", "A2"},
               {"A1:d1 A1:d2 A1:d3 A2:d1", "A1", "A2"},
               {"A1:d1 A2:d1 A2:d2", "A2", "A1"},
               {"A1:d1 A2:d1", "B1", "A2"},
               {"A1:d1 A1:d2 A1:d3 A2:d1 A2:d2", "A2", "A2"}};
  for (const auto& c : cases) {
    Complete(c.completed);
    EXPECT_EQ(Journey().FindUnfinishedLocation(At(c.location)), At(c.offered))
        << c.location << " after " << c.completed;
  }
}

TEST_F(SagaJourneyTest, WhatIsOfferedIsFoundWhereverTheNodesLead) {
  // These zones test that the search neither misses a node nor runs forever. In "a way back" A2
  // leads to A1 again and both are finished, so it has to stop by itself. In the last row A2 is
  // unfinished, but lies beyond the zone's last node and mustn't be offered.
  const struct {
    const char *what, *zone, *completed, *location, *offered;
  } cases[] = {
      {"a branch before its parent",
       R"("Nodes": [{"NodeId": "A1"}, {"NodeId": "A2b", "ParentNodeId": "A2"}, {"NodeId": "A2"}])", "A1:d1 A2:d1 A2:d2",
       "A2", "A1"},
      {"a branch far behind its parent",
       R"("Nodes": [{"NodeId": "A1"}, {"NodeId": "A2"}, {"NodeId": "A1b", "ParentNodeId": "A1"}, {"NodeId": "A3"}])",
       "A1:d1 A1:d2 A1:d3 A2:d1", "A3", "A2"},
      {"a way back", R"("Nodes": [{"NodeId": "A1"}, {"NodeId": "A2", "NextNodeId": "A1"}])",
       "A1:d1 A1:d2 A1:d3 A2:d1 A2:d2", "A1", "A1"},
      {"a node that can't be reached", R"("LastNodeId": "A1", "Nodes": [{"NodeId": "A1"}, {"NodeId": "A2"}])",
       "A1:d1 A1:d2 A1:d3", "A1", "A1"},
  };
  for (const auto& c : cases) {
    // Doubled braces are literal ones to fmt. The single pair takes the rest of the zone's object.
    Load(
        fmt::format(R"({{"StartNode": {{"ZoneId": "A", "NodeId": "A1"}}, "Zones": [{{"ZoneId": "A", {}}}]}})", c.zone));
    Complete(c.completed);
    EXPECT_EQ(Journey().FindUnfinishedLocation(At(c.location)), At(c.offered)) << c.what;
  }
}

TEST_F(SagaJourneyTest, PlayOrderPassesOverBranchesAndFillerZones) {
  // The way forward skips a branch, so A2 leads to A3, while the way back doesn't: before A3 comes
  // A2b. The x is taken from the preset at the node's index in its zone, so A3, the fourth node,
  // gets 4. A2b overrides its preset with its own 9.
  const struct {
    const char *node, *previous, *next;
    float x;
  } cases[] = {{"A1", "", "A2", 1},    {"A2", "A1", "A3", 2}, {"A2b", "A2", "A3", 9},
               {"A3", "A2b", "B1", 4}, {"B1", "A3", "B2", 1}, {"B2", "B1", "", 2}};
  for (const auto& c : cases) {
    EXPECT_EQ(Map().GetPreviousLocation(At(c.node)).value_or(SagaNode()), At(c.previous)) << c.node;
    EXPECT_EQ(Map().GetNextLocation(At(c.node)).value_or(SagaNode()), At(c.next)) << c.node;
    EXPECT_EQ(Map().GetNodeTransform(At(c.node)).offset.x, c.x) << c.node;
  }
  // Unlike the steps between nodes, this one stops at a filler zone. The filler above the last
  // zone with nodes isn't reported.
  EXPECT_EQ(Map().GetNextZoneId("A"), "Between");
  EXPECT_EQ(Map().GetNextZoneId("B"), std::nullopt);
}

TEST_F(SagaJourneyTest, ChallengesThatAreMissingHaveNoValues) {
  // The document has 5000000000.75. The fraction is dropped, and the rest is more than 32 bits can
  // hold.
  EXPECT_EQ(Journey().GetMinBet(At("A1"), "d2"), Decimal(5000000000));
  EXPECT_EQ(Journey().GetRequiredGame(At("A1"), "d2"), "Falls");
  // Three ways to have no value: "d1" has a definition without limits, the definition of "d3"
  // doesn't exist, and "d4" isn't a difficulty of the node.
  for (const char* difficulty : {"d1", "d3", "d4"}) {
    EXPECT_EQ(Journey().GetMinBet(At("A1"), difficulty), std::nullopt);
    EXPECT_EQ(Journey().GetRequiredGame(At("A1"), difficulty), std::nullopt);
  }
  EXPECT_EQ(Journey().GetChallengeDifficultyConfig(At("B1"), "d1"), nullptr);
  EXPECT_EQ(Map().GetNodeDisplayString(At("A1")), "1");
  EXPECT_EQ(Map().GetNodeDisplayString(At("B1")), "?");
  EXPECT_FALSE(Map().IsLeaderboardEnabled(At("A1")));
  // The blacklist has a node "A2", but in zone "B". An entry counts only if both zone and node
  // match.
  EXPECT_TRUE(Map().IsLeaderboardEnabled(At("A2")));
}

TEST_F(SagaJourneyTest, ALaterReplyTakesNoProgressAway) {
  const auto reply = [this](std::string_view json) { Progress().SetSagaState(Read<SagaState>(Json::Parse(json))); };
  reply(R"({"Stats": {"NumCompletedDifficulties": {"d1": 2, "d2": 2}}, "CurrentZone": {"SagaZoneId": "A",
      "CompletedNodes": {"A3": {"CompletedDifficulties": {"d1": {"StarRating": "TwoStars"}}}}}})");
  EXPECT_TRUE(Progress().IsZoneComplete("A"));
  // The reply names a current zone but no node in it, so there is no location, not even the start
  // of the map.
  EXPECT_EQ(Progress().CurrentLocation(), std::nullopt);

  // Now "d1" goes from 2 to 4, "d2" isn't mentioned and stays at 2, and "d3" is added. No
  // completed nodes are listed, so the zone isn't complete any more, but the stars of A3 and the
  // target behind it remain.
  reply(R"({"Stats": {"NumCompletedDifficulties": {"d1": 4, "d3": 1}}, "CurrentZone": {"SagaZoneId": "A"}})");
  EXPECT_THAT((std::vector{Progress().BronzeCount(), Progress().SilverCount(), Progress().GoldCount()}),
              ElementsAre(4, 2, 1));
  EXPECT_FALSE(Progress().IsZoneComplete("A"));
  EXPECT_EQ(Progress().GetNodeStarRatting("A3", "d1"), "TwoStars");
  EXPECT_EQ(Journey().TargetLocation(), At("B1"));

  Get<EventManager>().resetSagaStateSignal.Dispatch();
  EXPECT_EQ(Progress().BronzeCount(), 0);
  // After a reset the location is the map's start node.
  EXPECT_EQ(Progress().CurrentLocation(), At("A1"));
}

TEST_F(SagaJourneyTest, ZoneNewsStaysWhileOtherRepliesArrive) {
  for (const char* block : {R"({"SagaZoneComplete": true, "AwardEvents": [
                               {"SourceType": "Gacha"}, {"SourceType": "Saga", "Items": [{}]}, {"SourceType": "Saga"}]})",
                            R"({"AwardEvents": [{"SourceType": "Gacha"}]})"})
    Get<network::CommonResponseProcessor>().Process(Read<network::CommonResponseBlock>(Json::Parse(block)), {});
  EXPECT_TRUE(Journey().sagaZoneComplete);
  EXPECT_FALSE(Journey().unlockedSagaZone);
  // One item tells the first "Saga" award from the second, which has none. The second block, with
  // an award from elsewhere, has changed nothing.
  EXPECT_EQ(Journey().sagaZoneCompleteAward.value().items.size(), 1);

  Get<EventManager>().resetSagaStateSignal.Dispatch();
  EXPECT_FALSE(Journey().sagaZoneComplete || Journey().sagaZoneCompleteAward) << "It was another player's.";
}

}  // namespace
}  // namespace velkor::meta
