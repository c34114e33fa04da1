/*
 * Plays short sequences to their end, then repeats each one instantly and with a fast-forward at
 * several moments, and expects the same scene every time. Scenes are compared as the text that
 * Describe makes of them, so a difference in any listed field fails the test. The scene is reset
 * between runs, since each run must start from the same state.
 */
#include "tests/sequencer/actions_fixture.h"

namespace velkor::sequencer {
namespace {

// The name becomes part of the test name, so it must be unique and made of letters, digits or
// underscores. The items are the inside of a JSON list without its brackets, and one of them must
// have the Id "a", which the test uses as the root.
struct Case {
  const char* name;
  const char* items;
};
void PrintTo(const Case& c, std::ostream* out) { *out << c.name; }

class ActionsFastForwardTest : public ActionsTest, public testing::WithParamInterface<Case> {};

/// However much of a sequence is left out, the scene is the same afterwards.
TEST_P(ActionsFastForwardTest, LeavesTheSameSceneAsWaiting) {
  // The doubled braces are how fmt writes single ones. The items go in as an argument, so their
  // own braces need no doubling.
  const auto sequence = Sequence(fmt::format(R"({{"Root": "a", "Items": [{}]}})", GetParam().items));
  const std::string before = Describe();
  TaskHandle run = sequencer.DoEvent("Open", sequence, Params());
  // Longer than any of the cases takes. The check that follows catches a new case that needs more
  // time, whose snapshot would otherwise be taken halfway.
  Run(3);
  EXPECT_FALSE(run.IsRunning());
  const std::string played = Describe();

  // Without a true reset the comparisons below would mean little, so the reset itself is compared
  // with the first snapshot.
  ResetScene();
  EXPECT_EQ(Describe(), before);
  // No frame runs between this call and the comparison: the whole sequence has to take effect
  // within the call.
  sequencer.DoEventInstantly("Open", sequence, Params());
  EXPECT_EQ(Describe(), played);
  // The moments fall into different stages. In Fade, where b lasts from 0 to 400 ms and c from 200
  // to 500 ms, 0.1 s finds only b running, 0.35 s finds both, and at 0.6 s both are over. At 0.0
  // no frame has passed at all.
  for (const double seconds : {0.0, 0.1, 0.35, 0.6}) {
    ResetScene();
    run = sequencer.DoEvent("Open", sequence, Params());
    Run(seconds);
    sequencer.FastForwardEvent("Open");
    // Compared at once and again a second later, so that a tween which was left running and still
    // writes to the scene is noticed.
    EXPECT_EQ(Describe(), played) << seconds;
    Run(1);
    EXPECT_FALSE(run.IsRunning());
    EXPECT_EQ(Describe(), played) << seconds;
  }
  EXPECT_THAT(log.Take(), testing::IsEmpty());
}

// In the first case the outcome hangs on times that the items do not state. Wait begins at 50 ms
// and lasts at least 900, so "late" is written at 950 ms or after, later than "early" at 700. Icon
// moves from x 100 to 200 at a speed of 100, which takes 1 s, so Group is shown at about 1050 ms,
// after it was hidden at 700. A fast-forward that ran the items in the order of their delays would
// leave "early" and a hidden group.
constexpr Case kCases[] = {{"TimesThatOnlyTheActionKnows", R"(
  {"Id": "a", "NextItems": ["wait", "move", "early"]},
  {"Id": "wait", "DelayMS": 50, "Method": "Wait", "MethodParams": {"DurationRangeMin": 900, "DurationRangeMax": 1000}, "NextItems": ["late"]},
  {"Id": "late", "Method": "SetText", "MethodParams": {"Target": "Panel/Title", "Text": "late"}},
  {"Id": "move", "DelayMS": 50, "Method": "TransformTo", "NextItems": ["show"],
   "MethodParams": {"Target": "Panel/Icon", "PositionProperty": {"Speed": 100, "TargetValue": {"x": 200}}}},
  {"Id": "show", "Method": "SetActive", "MethodParams": {"Target": "Panel/Group", "Active": true}},
  {"Id": "early", "DelayMS": 700, "Method": "SetText", "MethodParams": {"Target": "Panel/Title", "Text": "early"}, "NextItems": ["hide"]},
  {"Id": "hide", "Method": "SetActive", "MethodParams": {"Target": "Panel/Group", "Active": false}})"},
                           {"Transform", R"(
      {"Id": "a", "Method": "TransformTo", "NextItems": ["b"], "MethodParams": {"Target": "Panel/Icon",
       "Duration": 300, "Alpha": "0.5", "PositionProperty": {"TargetValue": {"x": 300}, "EaseType": "BackOut"},
       "ScaleProperty": {"StartValue": {"x": 3, "y": 3}, "TargetValue": {"x": 2, "y": 2}},
       "RotationProperty": {"TargetValue": {"z": 90}, "IsRelative": true}}},
      {"Id": "b", "Method": "TransformFrom", "MethodParams": {"Targets": ["Panel/Icon", "Panel/Group"],
       "Duration": 300, "Alpha": "0", "PositionProperty": {"TargetValue": {"y": -700}, "IsRelative": true}}})"},
                           {"Path", R"(
      {"Id": "a", "Method": "TransformTo", "MethodParams": {"Target": "Panel/Icon", "PositionProperty": {"Speed": 200,
       "TargetTransform": "Panel/Group", "TargetValue": {"y": 40}, "Spline": {"ControlPoints": [
       {"Parameter": 0.5, "Offset": {"y": 100}}]}}}})"},
                           {"Fade", R"(
      {"Id": "a", "NextItems": ["b", "c"]},
      {"Id": "b", "Method": "AlphaToRecursively", "MethodParams": {"Target": "Panel/Group", "Alpha": 0.25,
       "Duration": 400}},
      {"Id": "c", "DelayMS": 200, "Method": "AlphaTo", "MethodParams": {"Target": "Panel/Title", "StartAlpha": "0",
       "Alpha": "1", "Duration": "300"}})"},
                           {"Color", R"(
      {"Id": "a", "Method": "ColorTo", "NextItems": ["b"], "MethodParams": {"Target": "Panel", "IsRecursive": true,
       "Duration": 300, "ColorProperty": {"StartValue": "#000000FF", "TargetValue": "#0000FFFF"}}},
      {"Id": "b", "Method": "ColorFrom", "MethodParams": {"Target": "Panel/Icon", "Duration": 300,
       "ColorProperty": {"TargetValue": "#FFFFFFFF", "EaseType": "SineIn"}}})"},
                           {"Shake", R"(
      {"Id": "a", "Method": "Shake", "MethodParams": {"Targets": ["Panel/Icon", "Panel/Group"], "Duration": 400,
       "ShakeProperty": {"Amplitude": {"x": 10}, "Rotation": {"z": 5}, "Frequency": 8, "Randomness": 3}}})"},
                           {"Count", R"(
      {"Id": "a", "Method": "TweenTextValue", "NextItems": ["b"], "MethodParams": {"Target": "Panel/Title",
       "IsRelative": true, "EndValue": 2000.5, "Duration": 400, "Text": "TEST/CHIPS"}},
      {"Id": "b", "Method": "SetExpressionText", "MethodParams": {"Target": "Panel/Title", "Operator": "*",
       "Args": ["3", "x", "1000"], "Duration": 300}})"},
                           {"Views", R"(
      {"Id": "a", "Method": "CreateView", "NextItems": ["b", "c"], "MethodParams": {"GameObjectName": "Won",
       "Prefab": {"Bundle": "prizes", "Asset": "Prize"}, "Parent": "Panel", "Offset": {"y": 200}, "Alpha": "0"}},
      {"Id": "b", "Method": "TransformTo", "NextItems": ["d"], "MethodParams": {"Target": "Panel/Won", "Duration": 300,
       "Alpha": 1, "PositionProperty": {"TargetValue": {"y": 250}}}},
      {"Id": "c", "DelayMS": 100, "Method": "SetText", "MethodParams": {"Target": "Panel/Won/Amount", "Text": "5"}},
      {"Id": "d", "Method": "CloneView", "NextItems": ["e"], "MethodParams": {"Target": "Panel/Won",
       "GameObjectName": "Copy", "Parent": "Panel/Group"}},
      {"Id": "e", "DelayMS": 100, "Method": "RemoveView", "MethodParams": {"Target": "Panel/Won"}})"},
                           {"Animator", R"(
      {"Id": "a", "Method": "MecanimSetSpeed", "NextItems": ["b"], "MethodParams": {"Target": "Panel/Fox", "Speed": 2}},
      {"Id": "b", "DelayMS": 100, "Method": "MecanimSetBool", "NextItems": ["c"], "MethodParams": {"Target": "Panel/Fox",
       "Mecanim": {"Id": "Show", "Value": "true", "CompleteState": "Here"}}},
      {"Id": "c", "Method": "SetActive", "MethodParams": {"Target": "Panel/Icon"}})"}};
// Names the tests after their cases, so a failure and a filter show the case instead of a number.
INSTANTIATE_TEST_SUITE_P(All, ActionsFastForwardTest, testing::ValuesIn(kCases),
                         [](const auto& info) { return info.param.name; });

}  // namespace
}  // namespace velkor::sequencer
