/*
 * Checks how tumble replies become moves for the reels, with the place where a symbol starts and
 * the one where it lands. `TumbleFactory` works on the current spin and on the refill origins in
 * the config, which say for a cell from which side new symbols come. `TumbleStateModel` is tested
 * apart from it: it holds the state taken over by `UpdateState`, while `latest` may already have a
 * newer reply.
 */
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/tumbles/tumble_factory.h"
#include "games/slots/model/tumbles/tumble_state_model.h"
#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

using testing::ElementsAre;

struct TumbleTest : SlotRulesTest {
  static constexpr const char* kReels = "P A B C | Q A B C";
  TumbleTest() {
    BasicSlotsConfig document = MakeConfig({3, 3});
    document.symbolRefillOrigins.emplace();
    for (const int reel : {0, 1}) {
      for (const int row : {-1, 0, 1, 2}) document.symbolRefillOrigins->push_back({{reel, row}, {0, -1}});
    }
    config.Set(std::move(document));
  }

  TumbleFactory factory{config, latest};
};

TEST_F(TumbleTest, ConnectedRefillsStartAsOneBlockInAnyOrder) {
  Spin(kReels, 1);
  // Three stacked refills move three rows together, so rows 0, 1, 2 start at -3, -2, -1, and the
  // starts keep the order of the refills. Neighbours on different reels don't lengthen the path,
  // since it runs upwards: both start at -1.
  const std::pair<Cells, Cells> kCases[] = {
      {{}, {}},
      {{{0, 0}, {0, 1}, {0, 2}}, {{0, -3}, {0, -2}, {0, -1}}},
      {{{0, 0}, {0, 2}, {0, 1}}, {{0, -3}, {0, -1}, {0, -2}}},
      {{{0, 0}, {1, 0}}, {{0, -1}, {1, -1}}},
  };
  for (const auto& [cells, starts] : kCases) {
    games::TumbleEvent event;
    for (const SymbolCoordinate cell : cells) event.symbolRefills.push_back({cell, 1});
    EXPECT_EQ(factory.CreateTumbleUpdate(event).symbolTumbleRefills, starts);
  }
  // Origins exist for rows -1 to 2, so row 3 has no direction to look up.
  EXPECT_THAT([&] { factory.GetRefillDirection({0, 3}); },
              FailsWith("Cannot get refill direction for SymbolCoordinate(0, 3)."));
}

TEST_F(TumbleTest, AStepHasFallsThenRefillsAndThePaddingFollows) {
  const std::string summary =
      R"({"Type": "TumblingReel", "Value": {"EventId": "TumbleSummary", "TumbleSummary": {"TotalTumbles": 2}}})";
  Spin(kReels, 1, fmt::format(R"("ReelSpinEvents": [{}])", summary));
  EXPECT_THAT([&] { factory.CreateTumble(); }, FailsWith("at least one non-TumbleSummary"));

  Spin(kReels, 1, fmt::format(R"("ReelSpinEvents": [{}, {}])", summary, R"({"Type": "TumblingReel", "Value": {
      "Reels": [[0, 3, 0, 0], [4, 1, 2, 3]], "SymbolRemovals": [[0, 1], [0, 2]],
      "SymbolTumbles": [{"From": [0, 0], "To": [0, 2]}],
      "SymbolRefills": [{"Pos": [0, 0], "Target": 1}, {"Pos": [0, 1], "Target": 2}]}})"));
  const Tumble tumble = factory.CreateTumble();
  using Update = SymbolTumbleUpdate;
  // The C in row 0 falls two rows and carries no symbol id. The refills start two rows above their
  // cells, with targets 1 and 2 read as A and B.
  EXPECT_THAT(
      tumble.tumbleUpdate.symbolTumbleUpdates,
      ElementsAre(Update{{0, 0}, {0, 2}, std::nullopt}, Update{{0, -2}, {0, 0}, "A"}, Update{{0, -1}, {0, 1}, "B"}));
  EXPECT_THAT(tumble.paddingUpdates, ElementsAre(Update{{0, -2}, {0, -1}, "P"}));
  EXPECT_EQ(Text(tumble.preTumbleReels), "P C P P | Q A B C");
  EXPECT_EQ(tumble.tumbleSummary.value().totalTumbles, 2);
}

TEST_F(TumbleTest, TheStateLagsBehindTheLatestReplyUntilItIsUpdated) {
  Configure({1});
  TumbleStateModel state(latest);
  Spin("A", 0, R"("TumblingReelState": {"Reels": [[0]], "TumbleMultiplier": 3})");
  EXPECT_FALSE(state.IsTumbling());
  EXPECT_TRUE(state.IsNextTumbling());
  state.UpdateState();
  state.SetIsTumbleRecovery(true);
  state.UpdateState();
  EXPECT_TRUE(state.IsTumbleRecovery()) << "the same reply";
  EXPECT_FALSE(state.WasTumbling());

  Spin("A");
  // The new reply has no tumble, but the model holds the old state until the next `UpdateState`,
  // so the multiplier of 3 stays readable in between.
  EXPECT_TRUE(state.WasTumbling());
  EXPECT_EQ(state.CumulativeMultiplier(), 3);
  state.UpdateState();
  EXPECT_FALSE(state.IsTumbling() || state.WasTumbling() || state.IsTumbleRecovery());
}

}  // namespace
}  // namespace velkor::slots::test
