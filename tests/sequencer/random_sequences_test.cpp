#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

/// Sequences that nobody would write, to see that they end, and that fast-forward does what waiting would have done.
class RandomSequencesTest : public SequencerTest {
 protected:
  /// With rings, an item may be followed by any other, otherwise only by later ones.
  std::shared_ptr<const EventSequence> Draw(bool hasRings) {
    auto sequence = std::make_shared<EventSequence>();
    sequence->rootItem = "0";
    const int size = random.Between(1, 9);
    for (int i = 0; i < size; ++i) {
      EventSequenceItem& item = sequence->items[std::to_string(i)];
      // Times never meet, since those that do may come in any order.
      item.delayMS = random.Between(0, 2) ? 0 : random.Between(1, 90) * 10 + i;
      constexpr const char* kMethods[] = {"", "Note", "NoteLater", "Fail", "Skip", "Load"};
      item.method = kMethods[random.Between(0, hasRings ? 5 : 3)];
      item.methodParams =
          MethodParams(Json::Object({{"Text", std::to_string(i)}, {"Duration", random.Between(0, 500)}}));
      for (int j = random.Between(0, 2); j > 0; --j) {
        item.nextItems.push_back(std::to_string(random.Between(hasRings ? 0 : i + 1, size)));
      }
    }
    return sequence;
  }
  Random random{7};
};

TEST_F(RandomSequencesTest, AlwaysEnd) {
  actions.AddInstant("Skip", [this] { sequencer.FastForwardEvent("Open"); });
  for (int i = 0; i < 100; ++i) {
    const TaskHandle run = sequencer.DoEvent("Open", Draw(true), Params());
    for (int j = random.Between(0, 30); j > 0; --j) frames.Run(0.03);
    if (random.Between(0, 1)) {
      sequencer.DoEventInstantly("Open", Draw(true), Params());
    } else {
      sequencer.FastForwardEvent("Open");
    }
    frames.RunFor(0.2);
    ASSERT_FALSE(run.IsRunning()) << i;
    TakeNotes();
    log.Take();
  }
}

TEST_F(RandomSequencesTest, FastForwardDoesWhatWaitingWould) {
  for (int i = 0; i < 200; ++i) {
    const auto sequence = Draw(false);
    const TaskHandle run = sequencer.DoEvent("Open", sequence, Params());
    for (int frame = 0; frame < 10'000 && run.IsRunning(); ++frame) frames.Run(0.005);
    ASSERT_FALSE(run.IsRunning()) << Write(*sequence).ToText(1);
    const std::vector<std::string> played = TakeNotes();
    sequencer.DoEvent("Open", sequence, Params());
    for (int j = random.Between(0, 100); j > 0; --j) frames.Run(0.005);
    sequencer.FastForwardEvent("Open");
    ASSERT_EQ(TakeNotes(), played) << Write(*sequence).ToText(1);
    log.Take();
  }
}

}  // namespace
}  // namespace velkor::sequencer
