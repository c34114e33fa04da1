/*
 * Spins a small slot, lets the feature present the multipliers of the reply, and checks the events
 * raised and their parameters. The fixture is itself the factory of those parameters, which is how
 * the test gets to see them after the run.
 */
#include "games/slots/features/win_line_multiplier_feature.h"

#include "sequencer/params/event_params_factory.h"
#include "tests/games/slots/model/slot_context_fixture.h"
#include "tests/games/slots/reels/reels_fixture.h"

namespace velkor::slots::test {
namespace {

struct WinLineMultiplierFeatureTest : SlotRulesTest, sequencer::ICommonEventParamsFactory {
  using ICommonEventParamsFactory::CreateEventParams;
  std::shared_ptr<sequencer::EventParams> CreateEventParams() override {
    // The feature gets the same object that the list keeps, so values it fills in later can be
    // read here.
    return params.emplace_back(std::make_shared<sequencer::EventParams>());
  }

  std::vector<std::shared_ptr<sequencer::EventParams>> params;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), [](const std::exception_ptr& error) { FAIL() << MessageOf(error); }};
  RecordedSlotEvents events{runner};
  FakeSymbolLookup symbols;
  WinLineMultiplierModel model{latest};
  WinLineMultiplierFeature feature{model, latest, symbols, *this, events, runner};
};

TEST_F(WinLineMultiplierFeatureTest, EachMultiplierIsPresentedBetweenStartAndEnd) {
  Configure({1, 2});
  Spin("A | B W");
  EXPECT_FALSE(feature.ShouldExecute(""));

  // One cell has two multipliers, one in each win line. The model answers with the first, 3, while
  // both are presented, so the last parameters hold 5. `Orig` 0 names the symbol under the wild,
  // "A".
  Spin("A | B W", 0, R"("ReelSpinEvents": [
      {"Type": "TransformSymbol", "Value": [{"Pos": [1, 1], "Orig": 0}]},
      {"Type": "WinLineMultiplier", "Value": [[
        {"Pos": [1, 1], "SelectedChoiceIndices": [0], "Choices": [{"Awards": [{"Type": "Multiplier", "Value": 3}]}]},
        {"Pos": [1, 1], "SelectedChoiceIndices": [0], "Choices": [{"Awards": [{"Type": "Multiplier", "Value": 5}]}]}]]}])");
  EXPECT_EQ(model.GetSymbolMultiplier({1, 1}), 3);
  events.seconds = {{"Start", 0}, {"Cell", 1}, {"End", 0}};
  using enum FeatureEventKey;
  const TaskHandle run =
      feature.Execute("", {SlotsFeatureType::WinLineMultiplier, {{Start, "Start"}, {Symbol, "Cell"}, {End, "End"}}});
  // No frame has run yet: the start takes no time, and both cells begin together. Each lasts a
  // second, which holds back the end.
  EXPECT_EQ(events.raised.size(), 3u) << "the end waits for the cells";
  // At most five seconds, so a run that never ends fails the checks below instead of hanging.
  for (int frame = 0; frame < 100 && run.IsRunning(); ++frame) frames.Run(0.05);
  EXPECT_THAT(events.raised, testing::ElementsAre("Start 0", "Cell 1,0 W", "Cell 1,0 W", "End 0"));
  EXPECT_EQ(params.back()->multiplier, 5);
  EXPECT_EQ(params.back()->overlaidSymbol, "A");
  EXPECT_EQ(params.back()->target, "Reel1/Row1");
}

}  // namespace
}  // namespace velkor::slots::test
