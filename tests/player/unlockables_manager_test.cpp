/*
 * Asks which games, features and bet tiers are open at a level, using a small set of unlock items
 * written for the purpose. The items overlap on purpose: one key appears twice among the games and
 * once among the features. The manager works on top of a running context with its configuration,
 * so both are set up first and the manager goes before the context.
 */
#include "player/unlockables_manager.h"

#include "tests/config/config_program.h"
#include "tests/network/network_fixture.h"
#include "tests/support/given_unlocks.h"

namespace velkor::player {
namespace {

using testing::ElementsAre;
using testing::Field;

struct UnlockablesTest : network::NetworkTest {
  UnlockablesTest() {
    StartContext();
    given.emplace(*context, R"({
      "SlotGames": [{"Key": "Belfry", "LevelMin": 5, "LevelMax": 10}, {"Key": "Belfry", "LevelMin": 1, "LevelMax": 2}],
      "MetaFeatures": [{"Key": "Saga", "LevelMin": 5, "LevelMax": 99}, {"Key": "Belfry", "LevelMin": 2, "LevelMax": 99}],
      "BetTiers": [{"Key": "4", "LevelMin": 5}, {"Key": "9", "LevelMin": 6}, {"Key": "4x", "LevelMin": 7}]})");
    unlocks = &given->manager;
  }
  ~UnlockablesTest() override {
    // The manager was built on the context, so it is released before the context quits.
    given.reset();
    Quit();
  }
  void AddModules(Context& root) override { configProgram.AddTo(root); }

  config::ConfigProgram configProgram;
  std::optional<GivenUnlocks> given;
  UnlockablesManager* unlocks = nullptr;
};

TEST_F(UnlockablesTest, TheFirstItemOfAKeyDecidesAndGamesComeBeforeFeatures) {
  // Level 2 fits the second "Belfry" game and the feature, yet it is closed because the first game
  // item covers only 5 to 10. Level 11 is closed for the same reason.
  for (const auto& [level, isOpen] : {std::pair{2, false}, {5, true}, {10, true}, {11, false}}) {
    EXPECT_EQ(unlocks->IsGameOrMetaFeatureUnlock("Belfry", level), isOpen) << level;
  }
  EXPECT_TRUE(unlocks->IsMetaFeatureUnlock("Belfry", 2));
  // Keys are matched exactly, and 99999 is the answer for a key that is not found.
  EXPECT_EQ(unlocks->GetUnlockLevelForGameOrMetaFeature("belfry"), 99999);
  EXPECT_THAT(unlocks->GetUnlockingGamesOrMetaFeatures(5), ElementsAre("Belfry", "Saga"));
  const auto key = [](const char* text) { return Field(&UnlockableItemInfo::key, text); };
  // Three items have a LevelMin of 5. Here the feature comes before the game, unlike in the list
  // above.
  EXPECT_THAT(unlocks->GetAllUnlockedItems(5), ElementsAre(key("Saga"), key("Belfry"), key("4")));
}

TEST_F(UnlockablesTest, ABetTierThatCannotBeFoundIsMinusOne) {
  // Tier 9 exists but has no line bet, "4x" is not a number, and level 8 unlocks no tier.
  for (const auto& [level, tier, lineBet] : {std::tuple{5, 4, 250}, {6, 9, -1}, {7, -1, -1}, {8, -1, -1}}) {
    EXPECT_EQ(unlocks->GetUnlockingBetTier(level), tier) << level;
    EXPECT_EQ(unlocks->GetUnlockingBetLine(level), lineBet) << level;
  }
}

TEST_F(UnlockablesTest, ADocumentThatChangesIsLoadedAgain) {
  given->configs.documents["Tiers"] = Json::Parse(R"({"BettingTiers": [{"BettingTier": 4, "LineBetCredits": 300}]})");
  // The line bet was 250 before. The signal and the frame after it must make the manager read the
  // new 300.
  given->configs.configsUnloadedSignal.Dispatch({"Tiers"});
  frames.Run(0.1);
  EXPECT_EQ(unlocks->GetUnlockingBetLine(5), 300);
}

}  // namespace
}  // namespace velkor::player
