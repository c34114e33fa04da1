/*
 * Builds single sequence actions by name from JSON parameters and runs them in an open slot,
 * without a sequence around them. Most run at once, while the speed ramp runs as a task over
 * simulated time and is then interrupted. Their effects are read from the reels, the bet, the lock
 * and the texts.
 */
#include "framework/source.h"
#include "games/core/i_bet_model.h"
#include "games/slots/model/config/basic_slots_config.h"
#include "games/slots/model/slots_locking_model.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/views/view_lookup.h"
#include "tests/support/slot_fixture.h"

namespace velkor::slots {
namespace {

struct SlotActionsTest : SlotTest {
  void SetUp() override {
    game = "OwlHours";
    ASSERT_TRUE(OpenSlot());
  }
  // Creates the action with the views of the open slot but doesn't run it, so a test can start,
  // watch and interrupt it.
  std::unique_ptr<sequencer::SequenceAction> Make(std::string_view name, std::string_view params = "{}") {
    return InSlot<sequencer::EventSequencerActionMap>().Get(
        name, sequencer::ActionParams(Json::Parse(params), InSlot<sequencer::ViewLookup>()), *SlotContext());
  }
  void Do(std::string_view name, std::string_view params = "{}") { Make(name, params)->ExecuteInstant(); }
};

TEST_F(SlotActionsTest, ASpeedRampStartsAtEachReelsSpeedAndAnInterruptEndsIt) {
  const auto speed = [&](int reel) { return InSlot<ReelsView>().GetReel(reel).TargetSpinSpeed(); };
  Do("SetReelSpeed", R"({"ReelIndices": [1], "Speed": 2000})");
  // Both reels need one second to reach 1000. Reel 0 starts at 0 and reel 1 at 2000, so halfway
  // they turn at 500 and 1500.
  const auto ramp = Make("SetReelSpeed", R"({"ReelIndices": [0, 1], "Speed": 1000, "Duration": 1000})");
  TaskScope tasks(InSlot<CoroutineRunner>());
  const TaskHandle execution = tasks.Start(ramp->CoExecute());
  RunFor(0.5);
  EXPECT_NEAR(speed(0), 500, 60);
  EXPECT_NEAR(speed(1), 1500, 60);
  EXPECT_NEAR(ramp->GetDurationRemainingMS(), 500, 60);
  // The interrupt doesn't stop the ramp where it is but puts both reels at their final 1000. Reel
  // 2 wasn't named and stays at 0.
  tasks.Start(ramp->CoInterrupt(execution));
  RunFor(0.1);
  EXPECT_THAT((std::array{speed(0), speed(1), speed(2)}), testing::ElementsAre(1000, 1000, 0));
}

TEST_F(SlotActionsTest, TheBetTierIsClampedAndSelectsTheAward) {
  BasicSlotsConfig config = InSlot<Source<BasicSlotsConfig>>().Get();
  // The awards are keyed by the bet index as text. Tiers 0 and 3 have one, while tier 1 has none
  // and must throw below.
  config.betTierAward.emplace()["Prize"]["0"] = "1500";
  (*config.betTierAward)["Prize"]["3"] = "none";
  InSlot<Source<BasicSlotsConfig>>().Set(config);
  const auto showAward = [&] {
    Do("SetBetTierAwardText", R"({"Target": "Name", "Text": "SLOT/AMOUNT", "Args": ["Prize"]})");
  };
  // 99 is clamped to the highest index 3, whose "none" is shown as 0. -4 is clamped to 0 and shows
  // 1,500.
  for (const auto& [asked, index, text] : {std::tuple(99, 3, "0"), {-4, 0, "1,500"}}) {
    Do("SetBetTier", fmt::format(R"({{"BetTier": {}}})", asked));
    EXPECT_EQ(InSlot<games::IBetModel>().CurrentBetIndex(), index);
    showAward();
    EXPECT_EQ(TextOf("Name"), text);
  }
  Do("SetBetTier", R"({"BetTier": 1})");
  EXPECT_ANY_THROW(showAward());
}

TEST_F(SlotActionsTest, ALockCountsOnceAndEndsWithItsContext) {
  // Two locks and one unlock leave the slots unlocked, so locks aren't counted.
  for (const char* action : {"LockSlots", "LockSlots", "UnlockSlots"}) Do(action);
  EXPECT_FALSE(Get<SlotsLockingModel>().IsLocked());
  Do("LockSlots");
  EXPECT_TRUE(Get<SlotsLockingModel>().IsLocked());
  ASSERT_TRUE(LeaveSlot());
  EXPECT_FALSE(Get<SlotsLockingModel>().IsLocked());
}

TEST_F(SlotActionsTest, SymbolActionsTakeAllTargetsAndRefuseOtherObjects) {
  const auto& symbols = InSlot<SlotSymbolLookup>();
  Do("FlagSymbolDirty", fmt::format(R"({{"Targets": ["{}", "{}"]}})", symbols.GetCurrentSymbolFullName({0, 0}),
                                    symbols.GetCurrentSymbolFullName({4, 3})));
  EXPECT_TRUE(symbols.GetSymbol({0, 0}).isDirty && symbols.GetSymbol({4, 3}).isDirty);
  // The cabinet is a view but not a symbol, so each of these actions must refuse it.
  for (const char* action : {"FlagSymbolDirty", "CreateStickySymbol", "RemoveStickySymbol", "UpdateStickySymbol"}) {
    EXPECT_ANY_THROW(Do(action, R"({"Target": "Cabinet"})")) << action;
  }
}

}  // namespace
}  // namespace velkor::slots
