/*
 * Plays sequences given as JSON and checks which items run, in what order and when the returned
 * handle ends. Items that need no time run inside DoEvent itself; for the others the tests push
 * the simulated time forward frame by frame. Notes left by the actions show the order, and the log
 * shows what went wrong. Groups, done flags, random followers and listeners are covered as well.
 */
#include "sequencer/playback/event_sequencer.h"

#include "tests/sequencer/sequencer_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::AllOf;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// Followers are played in depth: b1 comes before d because b is finished with its own followers
// first. The amount is 0.1 below what c asks for, so c is skipped together with its followers, and
// b1 is noted once, by way of b.
TEST_F(SequencerTest, InstantItemsAreDoneWhenTheCallReturns) {
  const auto sequence = Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "Method": "Note", "MethodParams": {"Text": "@{Target}!"}, "NextItems": ["b", "c", "d"]},
    {"Id": "b", "NextItems": ["b1"]},
    {"Id": "b1", "Method": "Note", "MethodParams": {"Text": "b1"}},
    {"Id": "c", "Method": "Note", "MethodParams": {"Text": "never"}, "NextItems": ["b1"],
     "RequiredEventParams": [{"Key": "Amount", "ComparisonType": ">", "Value": "16777216.5"}]},
    {"Id": "d", "Method": "Note", "MethodParams": {"Text": "d"}}]})");
  const auto params = Params();
  params->target = "Card";
  params->amount = *Decimal::Parse("16777216.4");
  EXPECT_FALSE(sequencer.DoEvent("Open", sequence, params));
  EXPECT_THAT(TakeNotes(), ElementsAre("Card!", "b1", "d"));
  EXPECT_EQ(params->eventCount, 1);
  EXPECT_TRUE(sequencer.IsInstant("Open", *sequence, *params));
  EXPECT_THAT(TakeNotes(), IsEmpty());
}

TEST_F(SequencerTest, ItemsFollowWhenDelaysAndActionsEnd) {
  const TaskHandle run = sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "DelayMS": 500, "Method": "NoteLater", "MethodParams": {"Text": "a", "Duration": 250}, "NextItems": ["b"]},
    {"Id": "b", "Method": "Note", "MethodParams": {"Text": "b"}}]})"),
                                           Params());
  // Quarters of a second add up exactly in binary, so the frames end right at 0.5 s, where the
  // delay is over, and at 0.75 s, where the action is over too. Item b follows within that same
  // frame.
  frames.Run(0.25);
  frames.Run(0.25);
  EXPECT_THAT(TakeNotes(), IsEmpty());
  EXPECT_TRUE(run.IsRunning());
  frames.Run(0.25);
  EXPECT_THAT(TakeNotes(), ElementsAre("a", "b"));
  EXPECT_EQ(run.Outcome(), TaskOutcome::Finished);
}

// The items are JSON text put between a and end, and should break whatever a plays as x. The
// message is a part of the one line expected in the log.
struct Broken {
  const char* items;
  const char* message;
};
class BrokenSequenceTest : public SequencerTest, public testing::WithParamInterface<Broken> {};

TEST_P(BrokenSequenceTest, EndsAndPlaysTheRest) {
  const std::string json = std::string(R"({"Root": "a", "Items": [{"Id": "a", "NextItems": ["x", "end"]},)") +
                           GetParam().items +
                           R"(,{"Id": "end", "DelayMS": 10, "Method": "Note", "MethodParams": {"Text": "end"}}]})";
  const TaskHandle run = sequencer.DoEvent("Open", Sequence(json), Params());
  frames.RunFor(0.1);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(TakeNotes(), ElementsAre("end"));
  const auto lines = log.Take();
  // Has to be an ASSERT, as the next line reads the first entry, which an empty log does not have.
  ASSERT_EQ(lines.size(), 1);
  EXPECT_THAT(lines[0].text, AllOf(HasSubstr("'Open'"), HasSubstr("'x'"), HasSubstr(GetParam().message)));
}

INSTANTIATE_TEST_SUITE_P(
    All, BrokenSequenceTest,
    testing::Values(
        Broken{R"({"Id": "y"})", "Could not find item with Item Id 'x'."},
        Broken{R"({"Id": "x", "Method": "Fail"})", "broken"},
        Broken{R"({"Id": "x", "Method": "note"})", "Error creating sequence action 'note'"},
        Broken{R"({"Id": "x", "Method": "Note", "MethodParams": {"Text": "@amount"}})", "Unknown property 'amount'."},
        Broken{R"({"Id": "x", "RequiredEventParams": [{"Key": "amount"}]})", "does not contain key 'amount'"},
        Broken{R"({"Id": "x", "RequiredEventParams": [{"Key": "Count", "ComparisonType": "=", "Value": "1"}]})",
               "Invalid Comparison Type '='."},
        Broken{R"({"Id": "x", "NextItems": ["x"]})", "without end"}));

// Each run raises the event twice, from a and from b, before c is noted. A limit of 50 on the
// depth alone would still let the runs double at each level, up to 2^50 - 1 of them. The expected
// 50 notes mean that once the limit is met, the raises from b start no further runs.
TEST_F(SequencerTest, EventsThatRaiseOneAnotherEnd) {
  const auto sequence = Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "Method": "Again", "NextItems": ["b", "c"]}, {"Id": "b", "Method": "Again"},
    {"Id": "c", "Method": "Note", "MethodParams": {"Text": "c"}}]})");
  actions.AddInstant("Again", [&] { sequencer.DoEvent("Open", sequence, Params()); });
  EXPECT_FALSE(sequencer.DoEvent("Open", sequence, Params()));
  EXPECT_EQ(TakeNotes().size(), 50);
  EXPECT_THAT(log.Take()[0].text, HasSubstr("Events raise one another without end."));
}

// The flag lists are alternatives, and one of them is enough once all its items are done. Here b
// is done at once and c after 100 ms, so the run ends then, although no item is called "never".
// Item d still plays at 200 ms, after the run has ended.
TEST_F(SequencerTest, DoneFlagsFinishTheRunAndTheRestGoesOn) {
  const TaskHandle run =
      sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "DoneFlagList": [["b", "c"], ["never"]], "Items": [
    {"Id": "a", "NextItems": ["b", "c", "d"]},
    {"Id": "b"}, {"Id": "c", "DelayMS": 100},
    {"Id": "d", "DelayMS": 200, "Method": "Note", "MethodParams": {"Text": "d"}}]})"),
                        Params());
  EXPECT_TRUE(run.IsRunning());
  frames.RunFor(0.15);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_FALSE(sequencer.WaitForFinish("Open"));
  frames.RunFor(0.1);
  EXPECT_THAT(TakeNotes(), ElementsAre("d"));
}

TEST_F(SequencerTest, WaitersGoOnWhenTheContextCloses) {
  // The waiter needs a context of its own: on the one that is closed below it would be stopped as
  // well, and the test would not show that it is let go when the run it waits for is cut off.
  Context::Pointer caller = Context::Create(frames.Tasks());
  const TaskHandle run =
      sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "Items": [{"Id": "a", "DelayMS": 9000}]})"), Params());
  const TaskHandle waiter = caller->Runner().RunInParallel({run});
  context.reset();
  frames.Run(0.1);
  EXPECT_FALSE(waiter.IsRunning());
}

TEST_F(SequencerTest, RandomItemsComeByWeight) {
  const auto sequence = Sequence(R"({"Root": "a", "Items": [
    {"Id": "a", "RandomNextItems": [[{"ItemId": "b", "Weight": 1}, {"ItemId": "c", "Weight": 3}]]},
    {"Id": "b", "Method": "Note", "MethodParams": {"Text": "b"}},
    {"Id": "c", "Method": "Note", "MethodParams": {"Text": "c"}}]})");
  for (int i = 0; i < 1000; ++i) sequencer.DoEvent("Open", sequence, Params());
  EXPECT_EQ(notes.size(), 1000);
  // Item c holds 3 of the 4 parts of the weight, so 750 of 1000 are expected. The standard
  // deviation is about 14, so a margin of 50 is rarely missed by chance.
  EXPECT_NEAR(static_cast<double>(std::ranges::count(notes, "c")), 750, 50);
}

struct Group {
  const char* type;
  std::vector<std::string> notes;  // after each tenth of a second
  int tenths;                      // until the group has ended
};
class GroupTest : public SequencerTest, public testing::WithParamInterface<Group> {};

TEST_P(GroupTest, PlaysTheSequenceForEachSetOfParameters) {
  // The delay of 190 ms ends inside the second frame and not on its edge, so rounding in the sum
  // of tenths cannot move a note to another frame.
  const auto sequence = Sequence(std::string(R"({"Root": "a", "IterativeDelayMS": 100, "GroupType": ")") +
                                 GetParam().type + R"(", "Items": [
    {"Id": "a", "DelayMS": 190, "Method": "Note", "MethodParams": {"Text": "@Symbol"}}]})");
  std::vector<std::shared_ptr<EventParams>> params;
  for (const char* symbol : {"A", "B", "C"}) params.emplace_back(Params())->symbol = symbol;
  const TaskHandle group = sequencer.DoEvents("Land", {sequence}, params);
  std::vector<std::string> all;
  int tenths = 0;
  for (int i = 1; i <= 7; ++i) {
    // Asked before the frame is run, so the last value kept is the number of the frame in which
    // the group ended, or 0 if it was not running after the call.
    if (group.IsRunning()) tenths = i;
    frames.Run(0.1);
    std::string now;
    for (const std::string& note : TakeNotes()) now += note;
    all.push_back(now);
  }
  EXPECT_EQ(all, GetParam().notes);
  EXPECT_EQ(tenths, GetParam().tenths);
}

// Sequential starts B when A has ended, so the notes are two frames apart. Iterative starts one
// each 100 ms, so they come in frames 2, 3 and 4. Instant plays like Parallel but gives nothing to
// wait for. The type also names the test, so it must be unique and made of letters and digits.
INSTANTIATE_TEST_SUITE_P(All, GroupTest,
                         testing::Values(Group{"Sequential", {"", "A", "", "B", "", "C", ""}, 6},
                                         Group{"Iterative", {"", "A", "B", "C", "", "", ""}, 4},
                                         Group{"Parallel", {"", "ABC", "", "", "", "", ""}, 2},
                                         Group{"Instant", {"", "ABC", "", "", "", "", ""}, 0}),
                         [](const auto& info) { return info.param.type; });

// The listener is called before the action does its work and gets the parameters with the
// expressions already replaced. For an item without a method it gets null, noted as "none".
TEST_F(SequencerTest, ListenersSeeTheParametersOfAnActionThatStarts) {
  const Subscription listener = signals.startedAction.AddListener(
      [this](auto&, auto&, const ActionParams* params) { Note(params ? params->Values().ToText() : "none"); });
  const auto params = Params();
  params->target = "Card";
  sequencer.DoEvent("Open", Sequence(R"({"Root": "a", "Items": [{"Id": "a", "NextItems": ["b"]},
    {"Id": "b", "Method": "Note", "MethodParams": {"Text": "@{Target}!"}}]})"),
                    params);
  EXPECT_THAT(TakeNotes(), ElementsAre("none", R"({"Text":"Card!"})", "Card!"));
}

}  // namespace
}  // namespace velkor::sequencer
