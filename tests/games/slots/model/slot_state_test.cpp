/*
 * Checks the state that a slot hands to its event sequences, along with the models that supply it:
 * free spins, automatic plays, symbol groups, the intro and the locks. Most spins are published
 * directly from a made-up reply, without a server request. The parameters are then created through
 * the slot's factories and compared with that reply, the config and the server state. Models
 * fetched with Get belong to the program and outlive a single slot, which the intro and locking
 * tests rely on.
 */
#include "games/slots/model/automatic_plays_model.h"
#include "games/slots/model/free_spins_model.h"
#include "games/slots/model/latest_spin_publisher.h"
#include "games/slots/model/params/symbol_group_count_events.h"
#include "games/slots/model/params/tumble_event_params_factory.h"
#include "games/slots/model/slots_intro_model.h"
#include "games/slots/model/slots_locking_model.h"
#include "sequencer/playback/event_sequence_meta.h"
#include "tests/games/slots/model/slot_context_fixture.h"

namespace velkor::slots::test {
namespace {

using testing::ElementsAre;
using testing::Pair;

struct SlotStateTest : SlotContextTest {
  // Cell (1, 1) gets 3 from its win line and 2 from the scatter, together 6, while (0, 0) gets
  // just the 2. The nudges of reel 1 add up to 2 - 1 = 1. "Orig" 0 is the first symbol of the
  // mapping, A, and (1, 1) is the second scatter position, hence index 1.
  static constexpr const char* kMultipliers = R"("ReelSpinEvents": [
      {"Type": "WinLineMultiplier", "Value": [[{"Pos": [1, 1], "SelectedChoiceIndices": [0],
                                                "Choices": [{"Awards": [{"Type": "Multiplier", "Value": 3}]}]}]]},
      {"Type": "ScatterTriggeredAllWinLinesMultiplier", "Value": {"TriggerLocations": [[1, 1], [0, 0]],
          "SelectedChoiceIndices": [0], "Choices": [{"Awards": [{"Type": "Multiplier", "Value": 2}]}]}},
      {"Type": "NudgingReel", "Value": [{"Reel": 1, "Steps": 2}]}, {"Type": "NudgingReel", "Value": [{"Reel": 1, "Steps": -1}]},
      {"Type": "TransformSymbol", "Value": [{"Pos": [1, 1], "Orig": 0}]}],
      "ScatterPayWins": [{"Pos": [[0, 1], [1, 1]]}])";

  void Publish(const std::string& reels, std::string_view members = "") {
    Slot<LatestSpinPublisher>().Publish(
        Slot<LatestSpinConverter>().GetLatestSlotsSpin(Read<BasicSlotsSpin>(MakeReply(reels, 0, members))));
    // The counts are taken from the latest spin, so they are updated after it has been published.
    Slot<SymbolGroupCountEvents>().UpdateSymbolCounts();
  }
  SlotsCommonEventParamsFactory& Params() { return Slot<SlotsCommonEventParamsFactory>(); }
};

// The reply leaves free spins open, so the cost is 0 in place of the state's 30. Inner is listed
// first and is the current one, with Outer next. At level 5 tier 3 has just unlocked and tier 4
// needs level 10; tier 2 is absent because the slot does not accept its line bet of 3.
TEST_F(SlotStateTest, EveryEventKnowsTheSlotsState) {
  api.state.Set("BonusGame", "Wheel");
  ASSERT_TRUE(Open(MakeConfig({1}, R"("BetTierAward": {"Grand": {"1": "500"}})")));
  EXPECT_EQ(Params().CreateSymbolEventParams(SymbolCoordinate{0, 0})->target, "Reel0/Row0") << "also before any spin";

  Publish("A", R"("FreeSpinStates": [{"FreeSpinID": "Inner", "NumRemainingFreeSpins": 2}, {"FreeSpinID": "Outer"}])");
  Slot<FreeSpinsModel>().UpdateState();
  Get<AutomaticPlaysModel>().ChangeSpinMode(SpinMode::Turbo);
  Player().UpdateUserLevel(5);
  const auto params = Slot<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  EXPECT_TRUE(params->isFreeSpin && params->isAutoPlay && !params->wasFreeSpin);
  EXPECT_EQ(params->freeSpinId, "Inner");
  EXPECT_EQ(params->nextFreeSpinId, "Outer");
  EXPECT_EQ(params->spinCost, 0);
  EXPECT_EQ(params->recoveryBonusGame, "Wheel");
  EXPECT_EQ(params->recoveryBonusId, "");
  EXPECT_EQ(params->betTierAward.At("Grand").At("1"), "500");
  EXPECT_FALSE(params->spinEventSymbolsCount) << "the reply has no events";
  const sequencer::DictionaryParam::Map available{{"0", "True"}, {"1", "True"}, {"3", "True"}, {"4", "False"}};
  EXPECT_EQ(params->availableBetTiers->Items(), available);
}

// An overlay may fill a field that the slot leaves open, such as the symbol. Where both have a
// value the slot's wins, so the cost stays 30 and not 7.
TEST_F(SlotStateTest, AnOverlayAddsToTheSlotsStateButCannotChangeIt) {
  ASSERT_TRUE(Open());
  const auto params = Params().CreateEventParamsWithCustomOverlay([](sequencer::EventParams& overlaid) {
    overlaid.symbol = "Wild";
    overlaid.spinCost = 7;
  });
  EXPECT_EQ(params->symbol, "Wild");
  EXPECT_EQ(params->spinCost, 30);
}

TEST_F(SlotStateTest, ASymbolsEventDescribesItsCell) {
  ASSERT_TRUE(Open(MakeConfig({2, 2, 2}, R"("TallSymbols": [{"Id": "Tall", "Symbols": ["T1", "T2"]}])")));
  Publish("A B | C W | T1 T2", kMultipliers);
  const auto wild = Params().CreateSymbolEventParams(SymbolCoordinate{1, 1});
  EXPECT_EQ(wild->symbol, "W");
  EXPECT_EQ(wild->overlaidSymbol, "A");
  EXPECT_EQ(wild->multiplier, 6);
  EXPECT_EQ(wild->nudgeSteps, 1);
  EXPECT_EQ(wild->scatterSymbolIndex, 1);
  EXPECT_EQ(Params().CreateSymbolEventParams(SymbolCoordinate{0, 0})->multiplier, 2);

  // The cell holds T2, but the event aims at the main symbol. The config gives no MainIndex and
  // the first part is used, so the target is T1 in row 0.
  const auto tall = Params().CreateTallSymbolEventParams({2, 1});
  EXPECT_EQ(tall->symbol, "Tall");
  EXPECT_EQ(tall->target, "Reel2/Row0");

  Tumble tumble;
  tumble.tumbleUpdate.symbolRemovals = {{1, 1}};
  // Removals are described from the reels before the tumble. In the landing playfield the cell
  // still shows A, the symbol that W replaced.
  tumble.preTumbleReels = Slot<LatestSpinSource>().Get().landingPlayfield;
  const auto removed = Slot<TumbleEventParamsFactory>().CreateSymbolRemovalEventParams(tumble).at(0);
  EXPECT_EQ(removed->preTumbleSymbol, "A");
  EXPECT_EQ(removed->targetLocalPosition, Vector3(0, -100, 0));
}

// Glow reads only the target and the multiplier, so these are filled in. The overlaid symbol stays
// empty although the reply transforms this very cell, and so do the bet tiers. The option is given
// before Open so that the slot loads it.
TEST_F(SlotStateTest, TheOptimisationKeepsWhatASequenceReads) {
  Give("ClientMeta", R"({"RequiredParamOptimizationEnabled": true})");
  ASSERT_TRUE(Open(MakeConfig({2, 2})));
  Publish("A B | C W", kMultipliers);
  Slot<sequencer::EventSequenceMetaModel>().ParseEventSequences(
      "MoorConfig",
      {{"Glow",
        Read<sequencer::EventSequence>(Json::Parse(
            R"({"Root": "a", "Items": [{"Id": "a", "Method": "SetText", "MethodParams": {"Target": "@Target", "Text": "@Multiplier"}}]})"))}});
  const auto params = Params().CreateSymbolEventParams(SymbolCoordinate{1, 1}, "Glow");
  EXPECT_EQ(params->multiplier, 6);
  EXPECT_EQ(params->target, "Reel1/Row1");
  EXPECT_FALSE(params->availableBetTiers || params->overlaidSymbol);
}

// W belongs to both groups, yet its cells appear once in the combined list. Row 3 of reel 0 comes
// before row 0 of reel 1, since the reel is compared first.
TEST_F(SlotStateTest, GroupedCellsComeByReelThenByRow) {
  ASSERT_TRUE(Open(MakeConfig({4, 1}, R"("SymbolGroupBindings": [{"Group": "Wild", "Symbols": ["W"]},
                                                                 {"Group": "Special", "Symbols": ["S", "W"]}])")));
  BasicSlotsModel& model = Slot<BasicSlotsModel>();
  EXPECT_EQ(model.FindSymbolsByGroup("Wild"), Cells());
  Publish("S A A W | W");
  EXPECT_EQ(model.FindSymbolsByGroup("Wild"), (Cells{{0, 3}, {1, 0}}));
  EXPECT_EQ(model.GetAllGroupedSymbolCoordinates(), (Cells{{0, 0}, {0, 3}, {1, 0}}));

  std::vector<std::pair<SpinState, SpinState>> changes;
  const Subscription listening = Slot<BasicSlotsSignals>().spinStateChangedSignal.AddListener(
      [&](SpinState from, SpinState to) { changes.emplace_back(from, to); });
  model.SetCurrentSpinState(SpinState::Spinning);
  // Setting the state it already has sends no signal, so one change is recorded for the two calls.
  model.SetCurrentSpinState(SpinState::Spinning);
  EXPECT_THAT(changes, ElementsAre(Pair(SpinState::Init, SpinState::Spinning)));
}

TEST_F(SlotStateTest, TheIntroShowsAsOftenAsTheClientIsConfiguredTo) {
  // Returns the second of two answers, which shows that asking again within one visit does not use
  // up the intro.
  const auto visit = [&](const char* option) {
    Give("ClientMeta", fmt::format(R"({{"SlotGameIntroOption": "{}"}})", option));
    Open();
    Slot<SlotsIntroModel>().ShouldShowIntro();
    return Slot<SlotsIntroModel>().ShouldShowIntro();
  };
  // The order of these visits matters. The first one uses up the install's intro and enters the
  // game in this session, so OncePerSession is refused right after it. Clearing the session's list
  // brings back the session's intro but not the install's.
  EXPECT_TRUE(visit("OncePerInstall"));
  EXPECT_FALSE(visit("OncePerSession"));
  EXPECT_TRUE(visit("Whenever"));
  EXPECT_FALSE(visit("AlwaysOff"));
  Get<SessionGamesEntered>().gameIds.clear();
  EXPECT_TRUE(visit("OncePerSession"));
  EXPECT_FALSE(visit("OncePerInstall"));
}

TEST_F(SlotStateTest, SlotsStayLockedUntilTheLastContextUnlocksOrCloses) {
  ASSERT_TRUE(Open());
  Context& first = *context;
  ASSERT_TRUE(Open());
  // The first slot locks twice and the second once, all before anyone listens, so none of these
  // calls is heard.
  first.Get<SlotsLock>().Lock();
  first.Get<SlotsLock>().Lock();
  Slot<SlotsLock>().Lock();

  std::string heard;
  Subscriptions listening;
  listening += Get<SlotsLockingModel>().LockSlotsSignal().AddListener([&] { heard += "lock "; });
  listening += Get<SlotsLockingModel>().UnlockSlotsSignal().AddListener([&] { heard += "unlock "; });
  // One Unlock drops both locks of the first slot, as they are not counted. The second slot still
  // holds its own, so listeners hear "lock" again; destroying that slot releases the last one and
  // sends "unlock".
  first.Get<SlotsLock>().Unlock();
  EXPECT_EQ(heard, "lock ");
  Slot<ContextView>().Object().Destroy();
  RunFrame();
  EXPECT_EQ(heard, "lock unlock ");
}

}  // namespace
}  // namespace velkor::slots::test
