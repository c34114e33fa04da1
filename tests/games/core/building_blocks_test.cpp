/*
 * Tests small parts that games are built from, each on its own and without a client or server.
 * Most cases pin down what happens at the edges: equal thresholds, an empty pool, no free
 * position, an unknown id. The choreographer gets a frame loop that is advanced by hand, so its
 * timing is exact.
 */
#include "base/exceptions.h"
#include "base/reflect/fields.h"
#include "engine/scene/frame_loop.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_config.h"
#include "games/core/game_transfer_resolver.h"
#include "games/core/indexed_event_choreographer.h"
#include "games/core/pool.h"
#include "games/core/position_availability_list.h"
#include "games/core/win_celebration_resolver.h"

namespace velkor::games {
namespace {

using testing::AnyOf;
using testing::ElementsAre;
using testing::UnorderedElementsAre;

TEST(WinCelebrationResolverTest, AWinMustExceedATiersThreshold) {
  Source<GameConfig> config;
  config.Set(Read<GameConfig>(Json::Parse(R"({"WinCelebrationTiers": {"MinimumFreeSpinWinCycles": 2, "Tiers": [
    {"WinCelebrationTier": "Big", "MinMultiplier": 10}, {"WinCelebrationTier": "Epic", "MinMultiplier": 50},
    {"WinCelebrationTier": "Mega", "MinMultiplier": 25}, {"WinCelebrationTier": "Twin", "MinMultiplier": 10}]}})")));
  const WinCelebrationResolver tiers(config);
  // The threshold itself isn't enough: 25 still gives Big, and 25.01 gives Mega. The tiers are
  // unsorted on purpose, and of two with the same threshold the first one listed wins.
  const std::pair<float, std::string> cases[] = {
      {10, ""}, {10.5f, "Big"}, {25, "Big"}, {25.01f, "Mega"}, {1000, "Epic"}};
  for (const auto& [multiplier, tier] : cases) EXPECT_EQ(tiers.GetTier(multiplier), tier) << multiplier;
  // Here the later of the two tiers at 10 is taken, unlike in GetTier().
  EXPECT_EQ(tiers.GetMinimumTier(), "Twin");
  EXPECT_EQ(tiers.GetMinimumFreeSpinWinCycles(), 2);

  // The resolver reads the config at each call, so a new one takes effect without building it
  // again.
  config.Set(GameConfig());
  EXPECT_EQ(tiers.GetTier(1000), "");
  EXPECT_EQ(tiers.GetMinimumTier(), "");
}

TEST(PoolTest, HandsOutTheEarliestFreeObjectAndGrowsOnlyWhenAllowed) {
  int objects[4];
  Pool<int*> pool;
  EXPECT_THROW(pool.GetPooled(), std::logic_error);
  pool.Populate({&objects[0], &objects[1]});
  EXPECT_EQ(pool.GetPooled(), &objects[0]);
  EXPECT_EQ(pool.GetPooled(), &objects[1]);
  EXPECT_THROW(pool.GetPooled(), std::logic_error);

  // An object that the pool has never seen joins it at the end. Object 1 is handed out first
  // although it came back later, because the place in the pool decides.
  pool.ReturnToPool(&objects[2]);
  pool.ReturnToPool(&objects[1]);
  EXPECT_THROW(pool.ReturnToPool(&objects[1]), std::invalid_argument);
  EXPECT_EQ(pool.GetPooled(), &objects[1]);

  pool.RemoveFromPool(&objects[2]);
  pool.SetAutoExpanding([&] { return &objects[3]; });
  EXPECT_EQ(pool.GetPooled(), &objects[3]);
  // This asks whether the object is free, whereas GetAll() also lists those handed out.
  EXPECT_FALSE(pool.IsInPool(&objects[3]));
  EXPECT_THAT(pool.GetAll(), ElementsAre(&objects[0], &objects[1], &objects[3]));
}

TEST(PositionAvailabilityListTest, RepeatsPositionsOnlyWhenAllAreTaken) {
  Random random(1);
  PositionAvailabilityList<int> positions(random);
  for (const int position : {1, 2, 3}) positions.AddAvailablePosition(position);
  EXPECT_EQ(positions.UsePosition(2, true), 2);
  // A position asked for by name is granted even if it was never added.
  EXPECT_EQ(positions.UsePosition(9, true), 9);
  // Without a wish and without leave to pick at random there is no position.
  EXPECT_EQ(positions.UsePosition({}, false), std::nullopt);
  EXPECT_THAT((std::vector{positions.UseRandomPosition(), *positions.UsePosition({}, true)}),
              UnorderedElementsAre(1, 3));
  EXPECT_THAT(positions.UseRandomPosition(), AnyOf(1, 2, 3));
}

TEST(IndexedEventChoreographerTest, EveryRunKeepsToTheClock) {
  FrameLoop frames;
  CoroutineRunner runner(frames.Tasks(), [](const std::exception_ptr&) { FAIL(); });
  IndexedEventChoreographer choreographer(runner);
  frames.Run(0.03);
  for (int run = 0; run < 2; ++run) {
    int frame = 0;
    std::vector<int> frameOfIndex;
    choreographer.AddListener([&](int) { frameOfIndex.push_back(frame); });
    // Index 1 is due at 0.1 s, reached in frame 4 at 0.12 s, and index 2 at 0.2 s, reached in
    // frame 7 at 0.21 s. Counting from the late frame instead would give 0.22 s and thus frame 8.
    for (const TaskHandle task = choreographer.Run({.interval = 100}, 3); task.IsRunning(); frames.Run(0.03)) ++frame;
    EXPECT_THAT(frameOfIndex, ElementsAre(0, 4, 7));
  }
}

TEST(FindBonusGameTest, TheBonusIdWinsOverTheTrigger) {
  sequencer::GameManifestItem game;
  game.bonusGames = {{"Picker", {}}, {"Wheel", {}}};
  EXPECT_EQ(FindBonusGame(game, "Picker", "Wheel"), &game.bonusGames[1]);
  // An unknown bonus id falls back to the trigger.
  EXPECT_EQ(FindBonusGame(game, "Picker", "Unknown"), &game.bonusGames[0]);
  EXPECT_EQ(FindBonusGame(game, "Unknown", ""), nullptr);
}

TEST(GameCheatResolverTest, ALockedCheatStaysAndMenuTextsMustDiffer) {
  GameCheatResolver resolver{.upcomingCheat = "BigWin", .isLocked = true};
  resolver.TryClearCheat();
  EXPECT_EQ(resolver.upcomingCheat, "BigWin");
  resolver.isLocked = false;
  resolver.TryClearCheat();
  EXPECT_EQ(resolver.upcomingCheat, std::nullopt);
  // The text is the key in the menu, so two cheats with the same text are refused even if their
  // calls differ.
  EXPECT_THROW(ViewSpecificCheat(resolver, {{"Win", "BigWin"}, {"Win", "EpicWin"}}), ConfigException);
}

}  // namespace
}  // namespace velkor::games
