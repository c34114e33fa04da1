/*
 * Follows free spin sets from a server reply through the model's states. Stage converts a reply
 * and leaves it as the new state, UpdateState makes it current when the spin ends, and the state
 * it replaces becomes the previous one. Where sets are nested, the first in the list is the one
 * being played.
 */
#include "games/slots/model/free_spins_model.h"

#include "tests/games/slots/model/model_fixture.h"

namespace velkor::slots::test {
namespace {

struct FreeSpinsModelTest : SlotRulesTest {
  // The model is constructed from config before this body runs, so it can't rely on any reels
  // during its own construction.
  FreeSpinsModelTest() { Configure({1}); }
  static std::string Set(const char* id, int remaining, int total) {
    return fmt::format(R"({{"FreeSpinID": "{}", "NumRemainingFreeSpins": {}, "OriginalTotalFreeSpins": {}}})", id,
                       remaining, total);
  }
  // The extra members follow the array directly, so a non-empty text has to begin with a comma.
  void Stage(const std::string& sets, const char* more = "") {
    model.SetNewFreeSpinStates(Spin("A", 0, fmt::format(R"("FreeSpinStates": [{}]{})", sets, more)));
  }

  FreeSpinsModel model{config};
};

TEST_F(FreeSpinsModelTest, AReplyIsStagedUntilItsSpinEnds) {
  Stage(Set("", 7, 10));
  // The round is the total less the remaining spins: 10 - 7.
  EXPECT_EQ(model.NewState().freeSpinRound, 3);
  EXPECT_EQ(model.GetSpinModeId(), "Normal");
  model.UpdateState();
  model.UpdateState();
  EXPECT_EQ(model.GetSpinModeId(), "FreeSpin");
  EXPECT_FALSE(model.PreviousState().isFreeSpinMode) << "the second update changes nothing";

  Stage(Set("", 11, 15));
  // The total rose from 10 to 15, so 5 spins were added. The same numbers under another id are a
  // different set and add none.
  EXPECT_EQ(model.NewState().retriggeredFreeSpins, 5);
  Stage(Set("Night", 11, 15));
  EXPECT_EQ(model.NewState().retriggeredFreeSpins, 0);
  Stage(Set("", 0, 10));
  EXPECT_TRUE(model.NewState().IsFinished());
  EXPECT_EQ(model.NewState().freeSpinRound, 0);
  Stage(Set("", 4, 10), R"(, "TumblingReelState": {"Reels": [[0]]})");
  // While a tumble is in progress the view shows one spin fewer than the reply: 4 - 1.
  EXPECT_EQ(model.NewState().freeSpinsRemainingView, 3);

  model.StopFreeSpinMode();
  EXPECT_FALSE(model.CurrentState().NextSpinIsFree());
}

TEST_F(FreeSpinsModelTest, AFinishedNestedSetUncoversTheOneBelow) {
  Stage(Set("Inner", 1, 3) + "," + Set("Outer", 4, 8));
  model.UpdateState();
  Stage(Set("Inner", 0, 3) + "," + Set("Outer", 4, 8));
  model.UpdateState();
  EXPECT_EQ(model.NextState().freeSpinId, "Outer");

  // The finished inner set is still current here, with the outer one only waiting as the next
  // state. The move makes the outer set current and puts the finished one in place of the latest
  // previous state.
  model.MoveFinishedStateToPrevious();
  EXPECT_EQ(model.GetSpinModeId(), "Outer");
  EXPECT_EQ(model.PreviousStates().size(), 2u) << "replaced, not added";
  EXPECT_TRUE(model.PreviousState().IsFinished());
}

TEST_F(FreeSpinsModelTest, ASetBringsItsReelsAndTheEmptyStateStaysEmpty) {
  model.EditCurrentState().isFreeSpinMode = true;
  EXPECT_FALSE(model.CurrentState().isFreeSpinMode);

  Stage(R"({"FrozenReels": [2], "InitialReels": [[0, 0]]})");
  model.UpdateState();
  EXPECT_TRUE(model.IsReelFrozen(2));
  EXPECT_FALSE(model.IsReelFrozen(0));
  EXPECT_EQ(Text(model.CurrentState().initialReels), "A A");
}

}  // namespace
}  // namespace velkor::slots::test
