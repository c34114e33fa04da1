/*
 * Checks that cutting an event short leaves the same notes, in the same order, as letting it run
 * its course. Each test starts a sequence, moves time on only through the frame loop or a jump,
 * and reads the notes its actions left. Reading them also empties the list, so a comparison covers
 * what came both before and through the jump.
 */
#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

/// Each plays the same actions in the same order, however much of it is left out.
class FastForwardTest : public SequencerTest, public testing::WithParamInterface<const char*> {
 protected:
  std::shared_ptr<const EventSequence> sequence = Sequence(GetParam());
};

TEST_P(FastForwardTest, BringsAboutWhatWaitingWould) {
  sequencer.DoEvent("Open", sequence, Params());
  frames.RunFor(3);
  const std::vector<std::string> played = TakeNotes();
  // Two empty lists are equal, so without this the comparisons below could pass though nothing had
  // played.
  EXPECT_THAT(played, Not(IsEmpty()));

  sequencer.DoEventInstantly("Open", sequence, Params());
  EXPECT_EQ(TakeNotes(), played);
  // At 0.0 no frame has run yet; at 1.0 the last item is through, so the jump must add nothing.
  for (const double seconds : {0.0, 0.12, 0.25, 0.45, 1.0}) {
    const TaskHandle run = sequencer.DoEvent("Open", sequence, Params());
    for (double time = 0; time < seconds; time += 0.01) frames.Run(0.01);
    sequencer.FastForwardEvent("Open");
    EXPECT_EQ(TakeNotes(), played) << seconds;
    // What the jump already did must not come again when its old delay runs out.
    frames.RunFor(3);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_THAT(TakeNotes(), IsEmpty());
  }
}

// In the first sequence b is due at 100 ms, c at 150 and b2 at 100 + 100 = 200, so finishing one
// branch before the other would wrongly give b, b2, c. In the third, c is due at 200 ms, b ends at
// 400, and d runs from 450 to 490.
constexpr const char* kSequences[] = {
    // The later of two branches has the last word, though its items are short.
    R"({"Root": "a", "Items": [{"Id": "a", "NextItems": ["b", "c"]},
      {"Id": "b", "DelayMS": 100, "Method": "Note", "MethodParams": {"Text": "b"}, "NextItems": ["b2"]},
      {"Id": "b2", "DelayMS": 100, "Method": "Note", "MethodParams": {"Text": "b2"}},
      {"Id": "c", "DelayMS": 150, "Method": "Note", "MethodParams": {"Text": "c"}}]})",
    // What follows at once comes first.
    R"({"Root": "a", "Items": [{"Id": "a", "DelayMS": 100, "NextItems": ["b", "c"]},
      {"Id": "b", "NextItems": ["b1", "b2"]},
      {"Id": "b1", "Method": "Note", "MethodParams": {"Text": "b1"}},
      {"Id": "b2", "Method": "Note", "MethodParams": {"Text": "b2"}},
      {"Id": "c", "Method": "Note", "MethodParams": {"Text": "c"}}]})",
    // Actions count when they end.
    R"({"Root": "a", "Items": [{"Id": "a", "NextItems": ["b", "c"]},
      {"Id": "b", "Method": "NoteLater", "MethodParams": {"Text": "b", "Duration": 400}, "NextItems": ["d"]},
      {"Id": "c", "DelayMS": 200, "Method": "Note", "MethodParams": {"Text": "c"}},
      {"Id": "d", "DelayMS": 50, "Method": "NoteLater", "MethodParams": {"Text": "d", "Duration": "40"}}]})"};
INSTANTIATE_TEST_SUITE_P(All, FastForwardTest, testing::ValuesIn(kSequences));

TEST_F(SequencerTest, FastForwardEndsLoopsAfterOneRound) {
  const TaskHandle run = sequencer.DoEvent("Idle", Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "DelayMS": 100, "Method": "Note", "MethodParams": {"Text": "a"}, "NextItems": ["b"]},
    {"Id": "b", "DelayMS": 100, "Method": "Note", "MethodParams": {"Text": "b"}, "NextItems": ["a"]}]})"),
                                           Params());
  // Notes fall at 100, 200 and 300 ms, so b is pending. The jump plays b and a and stops where b
  // would come round again.
  frames.RunFor(0.35);
  EXPECT_THAT(TakeNotes(), ElementsAre("a", "b", "a"));
  sequencer.FastForwardEvent("Idle");
  EXPECT_THAT(TakeNotes(), ElementsAre("b", "a"));
  frames.RunFor(1);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(SequencerTest, FastForwardEndsWhereAllItemsFollowAll) {
  auto sequence = std::make_shared<EventSequence>();
  sequence->rootItem = "0";
  for (int i = 0; i < 20; ++i) {
    // Each of the 20 items names all 20, itself included, so following every path would never end.
    for (int j = 0; j < 20; ++j) sequence->items[std::to_string(i)].nextItems.push_back(std::to_string(j));
  }
  sequencer.DoEventInstantly("Idle", sequence, Params());
  ASSERT_EQ(log.Take().size(), 1);
}

TEST_F(SequencerTest, FastForwardWaitsForWhatMustLoadButKeepsNobodyWaiting) {
  const TaskHandle run = sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "DelayMS": 100, "Method": "Load", "MethodParams": {"Text": "loaded"}, "NextItems": ["b"]},
    {"Id": "b", "DelayMS": 100, "Method": "Note", "MethodParams": {"Text": "b"}}]})"),
                                           Params());
  sequencer.FastForwardEvent("Open");
  EXPECT_THAT(TakeNotes(), IsEmpty());
  // One frame of 10 ms is enough: once the load has ended, the delay of b is skipped as well.
  frames.Run(0.01);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(TakeNotes(), ElementsAre("loaded", "b"));
}

TEST_F(SequencerTest, AnActionMayFastForwardItsOwnEvent) {
  actions.AddInstant("Skip", [this] { sequencer.FastForwardEvent("Open"); });
  const TaskHandle run =
      sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "Items": [{"Id": "a", "NextItems": ["b", "c"]},
    {"Id": "b", "DelayMS": 100, "Method": "Skip", "NextItems": ["d"]},
    {"Id": "c", "DelayMS": 500, "Method": "Note", "MethodParams": {"Text": "c"}},
    {"Id": "d", "DelayMS": 900, "Method": "Note", "MethodParams": {"Text": "d"}}]})"),
                        Params());
  // Skip runs at 100 ms, while c is due at 500 and d at 100 + 900 = 1000. Stopping at 120 ms shows
  // that the jump played both, in the order of their due times.
  frames.RunFor(0.12);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(TakeNotes(), ElementsAre("c", "d"));
}

}  // namespace
}  // namespace velkor::sequencer
