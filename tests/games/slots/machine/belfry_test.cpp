/*
 * Plays forced outcomes in the Belfry slot and checks the parameters that its features give to
 * their events. `Record` listens while one spin runs and returns the matching events in the order
 * they started. The slot must be open before that, since the signals belong to it.
 */
#include "games/slots/model/basic_slots_model.h"
#include "games/slots/model/latest_slots_spin.h"
#include "games/slots/reels/slot_symbol_lookup.h"
#include "sequencer/params/event_params.h"
#include "sequencer/playback/event_sequence_signals.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"

namespace velkor::slots {
namespace {

using sequencer::EventParams;
using testing::ElementsAre;

struct BelfryTest : SlotTest {
  BelfryTest() {
    game = "Belfry";
    // Steps of 0.05 seconds.
    frameTime = std::chrono::milliseconds(50);
  }

  /// Plays the outcome, and returns the parameters of each event of that name.
  std::vector<EventParams> Record(std::string_view outcome, std::string_view event) {
    std::vector<EventParams> raised;
    const Subscription listening = InSlot<sequencer::EventSequenceSignals>().startedEventSequence.AddListener(
        [&](const auto& info, const EventParams& params) {
          if (info.eventName == event) raised.push_back(params);
        });
    // The outcome is set before the spin that is to use it, and the listener is in place before
    // both.
    Force({outcome});
    EXPECT_TRUE(Spin());
    return raised;
  }
};

TEST_F(BelfryTest, RowsAppearInTheirReelsOrderAndEndAtFullSize) {
  ASSERT_TRUE(OpenSlot());
  for (int spin = 0; spin < 3; ++spin) {  // from the second on, the positions have disappeared before
    // New lists for each spin, so every spin has to give the full order by itself.
    std::vector<int> rows[3];
    for (const EventParams& params : Record("NoWin", "SymbolAppear")) rows[params.reelIndex].push_back(params.rowIndex);
    // The visible rows are 0 to 2. They come bottom up on reel 0 and top down on reel 1, and the
    // rows just outside, -1 and 3, come last on both.
    EXPECT_THAT(rows[0], ElementsAre(2, 1, 0, -1, 3));
    EXPECT_THAT(rows[1], ElementsAre(0, 1, 2, -1, 3));
    // The last rows may still be growing when the spin ends, so this gives them time to reach full
    // size.
    RunFor(0.3);
    for (const SymbolCoordinate cell : InSlot<BasicSlotsModel>().GetAllSymbolCoordinates())
      EXPECT_NEAR(InSlot<SlotSymbolLookup>().GetCurrentSymbol(cell).WorldScale().y, 1, 0.01) << cell.ToString();
  }
}

TEST_F(BelfryTest, TheFeaturesDescribeTheirCells) {
  ASSERT_TRUE(OpenSlot());
  // One for each visible cell: three reels of three rows.
  EXPECT_EQ(Record("NoWin", "SymbolSpinStart").size(), 9);

  const std::vector<EventParams> ropes = Record("Ropes", "SymbolConnectSymbol");
  // Stops the test here if there are fewer, since the loop reads the first three. They come in
  // reel order: the first is the primary trigger, the last the secondary, and all three count 3
  // connected.
  ASSERT_GE(ropes.size(), 3);
  for (int reel = 0; reel < 3; ++reel) {
    EXPECT_EQ(ropes[reel].isPrimaryTrigger, reel == 0);
    EXPECT_EQ(ropes[reel].isSecondaryTrigger, reel == 2);
    EXPECT_EQ(ropes[reel].connectCount, 3);
  }

  const std::vector<EventParams> scatters = Record("ScatterMultiplier", "SymbolScatterWinMultiplier");
  ASSERT_EQ(scatters.size(), 2);
  EXPECT_EQ(scatters[0].symbol, "Weathercock");
  EXPECT_GT(scatters[0].multiplier, 1);
  // The banner must show the same multiplier that the event carried.
  EXPECT_EQ(TextOf("Banner/Text"), fmt::format("All lines ×{}", scatters[0].multiplier));

  EXPECT_GE(Record("ThreeBells", "SymbolFillPaylineCelebration").size(), 3);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(BelfryTest, AMultiplierMayStillBePlayingWhenTheNextReplyArrives) {
  EditedDocuments documents(*this);
  // Adds a step that presents the scatter multiplier again at `PostSpinStart`. The next spin then
  // begins by playing the multiplier of the spin before it.
  documents.EditText("Belfry", R"("RevealEnd"}}},"FeatureDefinitionIds":{)",
                     R"("RevealEnd"}}, "Again": {"Feature": "ScatterWinMultiplier", "EventSequenceIds": {
                       "Start": "ScatterWinMultiplierEnd", "Symbol": "SymbolScatterWinMultiplier",
                       "End": "RevealEnd"}}}, "FeatureDefinitionIds": {"PostSpinStart": ["Again"],)");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());
  // Only plays the outcome, as the events it would return aren't used.
  Record("ScatterMultiplier", "");
  server.Misbehave({.path = "Velkor/Belfry", .trouble = server::Trouble::Delay, .seconds = 0.2});
  // The reply, held back by 0.2 seconds, has no win, so both events come from the former outcome,
  // which had two scatters.
  EXPECT_EQ(Record("NoWin", "SymbolScatterWinMultiplier").size(), 2);
  // `bind` refers to the local `documents`, so the program has to stop while they still exist.
  StopProgram();
}

}  // namespace
}  // namespace velkor::slots
