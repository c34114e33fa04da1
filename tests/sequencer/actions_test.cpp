/*
 * Runs single actions on the panel and checks their course over time, not just their result: how
 * long they last, what happens when they overlap, and what ends them early. Most tests start an
 * action with Do, advance the frames with Run and then read the scene or the task handle. Run
 * moves in steps of 0.05 s, so expected times are multiples of that step. A log that must stay
 * empty shows that an action ended quietly.
 */
#include "engine/animation/animator.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/text/text.h"
#include "sequencer/actions/count_down_util.h"
#include "sequencer/actions/material_extract_module.h"
#include "tests/sequencer/actions_fixture.h"

namespace velkor::sequencer {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// The object must have a text component; the pointer is used unchecked.
std::string TextOf(const GameObject& object) { return object.GetComponent<Text>()->GetText(); }
Color ColorOf(const GameObject& object) { return object.GetComponent<SpriteRenderer>()->GetColor(); }

// Icon has 150 units to go and Group about 141, so at a speed of 100 both take 1.5 s, the time of
// the longer way. The Duration of 200 ms plays no part once a speed is given.
TEST_F(ActionsTest, AMovementWithASpeedTakesAsLongAsItsLongestWay) {
  const TaskHandle run = Do("TransformTo", R"({"Targets": ["Panel/Icon", "Panel/Group"], "Duration": 200,
    "PositionProperty": {"Speed": 100, "TargetValue": {"x": 100, "y": 150}}})");
  // Half of 1.5 s, so Icon is halfway at 75.
  Run(0.75);
  EXPECT_NEAR(Get("Panel/Icon").LocalPosition().y, 75, 0.01);
  // Now at 1.45 s, one frame before the end.
  Run(0.7);
  EXPECT_TRUE(run.IsRunning());
  Run(0.05);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_EQ(Get("Panel/Group").LocalPosition(), Vector3(100, 150));
}

// With no Duration the action is over within the call, and the handle it returns is empty. Both
// directions then do the same: the position is that of Group, without the y of 5, and the relative
// scale is 1 + 2 = 3. The Alpha of 0 has no effect.
TEST_F(ActionsTest, WithoutTimeObjectsGetTheValuesAsTheyStand) {
  for (const char* method : {"TransformTo", "TransformFrom"}) {
    ResetScene();
    EXPECT_FALSE(Do(method, R"({"Target": "Panel/Icon", "Alpha": "0",
      "PositionProperty": {"TargetTransform": "Panel/Group", "TargetValue": {"y": 5}},
      "ScaleProperty": {"TargetValue": {"Value": "2, 2, 2"}, "IsRelative": true}})"));
    EXPECT_EQ(Get("Panel/Icon").Position(), Get("Panel/Group").Position());
    EXPECT_EQ(Get("Panel/Icon").LocalScale(), Vector3(3, 3, 3));
    EXPECT_EQ(ColorOf(Get("Panel/Icon")).a, 1);
  }
}

// Half of the 500 ms brings the alpha from 1 to about 0.5. With the time scale at 0 a further
// second must change nothing, which is why the values are compared exactly.
TEST_F(ActionsTest, FadesStandStillWithTheGame) {
  const TaskHandle run =
      Do("AlphaTo", R"({"Target": "Panel/Group", "Alpha": 0, "Duration": 500, "IsRecursive": true})");
  Run(0.25);
  const float alpha = ColorOf(Get("Panel/Group")).a;
  EXPECT_NEAR(alpha, 0.5, 0.01);
  frames.Clock().SetTimeScale(0);
  Run(1);
  EXPECT_EQ(ColorOf(Get("Panel/Group")).a, alpha);
  frames.Clock().SetTimeScale(1);
  Run(0.25);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_EQ(ColorOf(Get("Panel/Group/Shown")).a, 0);
  // The recursive fade passes over inactive children.
  EXPECT_EQ(ColorOf(Get("Panel/Group/Hidden")).a, 1);
}

// At a quarter of the only swing the sine is at its peak, and linear damping has left 0.75 of it.
// That gives 100 + 10 × 0.75 = 107.5 for the position and 30 + 8 × 0.75 = 36 for the rotation.
TEST_F(ActionsTest, AShakeSwingsAboutWhereThingsAre) {
  Do("Shake", R"({"Target": "Panel/Icon", "Duration": 1000, "ShakeProperty": {"Amplitude": {"x": 10},
    "Rotation": {"z": 8}, "Frequency": 1, "Damping": "Linear"}})");
  Run(0.25);
  EXPECT_NEAR(Get("Panel/Icon").LocalPosition().x, 107.5, 0.01);
  EXPECT_NEAR(Get("Panel/Icon").LocalRotation().z, 36, 0.01);
  Run(0.75);
  EXPECT_EQ(Get("Panel/Icon").LocalPosition(), Vector3(100, 0));
  EXPECT_NEAR(Get("Panel/Icon").LocalRotation().z, 30, 0.001);
}

// Shakes and "From" tweens end where the object rested before. A new one starts every 0.1 s and
// lasts 0.4 s, so they overlap; if one took the displaced position of its predecessor for the
// resting place, the error would grow with each of the 20 starts.
TEST_F(ActionsTest, WhatReturnsToItsPlaceDoesSoHoweverOftenItBegins) {
  const std::string atRest = Describe();
  for (const auto& [method, params] :
       {std::pair{"Shake", R"("ShakeProperty": {"Amplitude": {"x": 10}, "Rotation": {"z": 8}, "Frequency": 3})"},
        {"TransformFrom", R"("Alpha": 0, "PositionProperty": {"TargetValue": {"x": 7}},
          "ScaleProperty": {"TargetValue": {"x": 0.5}}, "RotationProperty": {"TargetValue": {"z": 50}})"},
        {"ColorFrom", R"("ColorProperty": {"TargetValue": "#00FF00FF"})"}}) {
    for (int i = 0; i < 20; ++i) {
      Do(method, fmt::format(R"({{"Target": "Panel/Icon", "Duration": 400, {}}})", params));
      Run(0.1);
    }
    // Makes sure that the last one is still under way, or the comparison after it would prove
    // nothing.
    EXPECT_NE(Describe(), atRest) << method;
    Run(0.4);
    EXPECT_EQ(Describe(), atRest) << method;
  }
}

// The shake must add its swing to wherever the object now is. If it put back the place it started
// from, Icon would end at 100 instead of 30. A duration of 0 tests a jump and 100 a movement that
// ends while the shake goes on.
TEST_F(ActionsTest, AMovementDuringAShakeReachesItsGoal) {
  for (const char* duration : {"0", "100"}) {
    ResetScene();
    Do("Shake", R"({"Target": "Panel/Icon", "Duration": 400, "ShakeProperty": {"Amplitude": {"x": 10}}})");
    Run(0.1);
    Do("TransformTo", fmt::format(R"({{"Target": "Panel/Icon", "Duration": {},
      "PositionProperty": {{"TargetValue": {{"x": 30}}, "UseLocalPosition": true}}}})",
                                  duration));
    // Reaches 0.5 s in all, past the 0.4 s of the shake.
    Run(0.4);
    EXPECT_EQ(Get("Panel/Icon").LocalPosition(), Vector3(30, 0));
  }
}

// Covers three ways of waiting: a tween, a counting text and an animator state. Each must notice
// by itself that its object is gone and end without an error in the log.
TEST_F(ActionsTest, ALostTargetEndsItsAction) {
  const TaskHandle moving =
      Do("TransformTo", R"({"Target": "Panel/Icon", "Alpha": 0, "Duration": 500, "PositionProperty": {}})");
  const TaskHandle counting = Do("TweenTextValue", R"({"Target": "Panel/Title", "EndValue": 9, "Duration": 500})");
  const TaskHandle waiting =
      Do("MecanimSetBool", R"({"Target": "Panel/Fox", "Mecanim": {"Id": "Show", "CompleteState": "Here"}})");
  Run(0.1);
  Get("Panel").Destroy();
  Run(0.5);
  for (const TaskHandle& run : {moving, counting, waiting}) EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(log.Take(), IsEmpty());
}

// The panel is switched off, not Fox itself, so the wait has to heed the parents too. An animator
// that is hidden would not reach the state, and the sequence would hang.
TEST_F(ActionsTest, NobodyWaitsForTheStateOfAnAnimatorThatIsHidden) {
  const TaskHandle run =
      Do("MecanimSetBool", R"({"Target": "Panel/Fox", "Mecanim": {"Id": "Show", "CompleteState": "Here"}})");
  Run(0.1);
  ASSERT_TRUE(run.IsRunning());
  Get("Panel").SetActive(false);
  Run(0.1);
  EXPECT_FALSE(run.IsRunning());
}

// Without an Id the action sets nothing and merely waits for the state. It goes on for as long as
// it takes until someone else sets Show.
TEST_F(ActionsTest, AnActionWithoutParameterWaitsForWhatAnotherOneDoes) {
  const TaskHandle run = Do("MecanimSetTrigger", R"({"Target": "Panel/Fox", "Mecanim": {"CompleteState": "Here"}})");
  Run(3);
  EXPECT_TRUE(run.IsRunning());
  Get("Panel/Fox").GetComponent<Animator>()->SetBool("Show", true);
  Run(1);
  EXPECT_FALSE(run.IsRunning());
}

// Fox reaches Here while Owl is held back by its disabled animator. An animator that has arrived
// counts as done for good, even if it leaves the state again before the others are there.
TEST_F(ActionsTest, AnActionWaitsForEachAnimatorByItself) {
  GameObject& owl = scene.Instantiate(Get("Panel/Fox"));
  owl.SetName("Owl");
  owl.GetComponent<Animator>()->SetEnabled(false);
  const TaskHandle run = Do("MecanimSetBool", R"({"Targets": ["Owl", "Panel/Fox"],
    "Mecanim": {"Id": "Show", "Value": "True", "CompleteState": "Here"}})");
  Run(0.1);
  // Sends Fox back to Away. If the action wanted all animators in the state at the same moment, it
  // would not end below.
  Get("Panel/Fox").GetComponent<Animator>()->SetBool("Show", false);
  Run(1);
  EXPECT_TRUE(run.IsRunning());
  // Owl now follows the value that the action set on it earlier, and its arrival ends the wait.
  owl.GetComponent<Animator>()->SetEnabled(true);
  Run(0.1);
  EXPECT_FALSE(run.IsRunning());
}

// An action with a mistake in its parameters and a part of the line that must appear in the log
// for it.
struct Mistake {
  const char *method, *params, *message;
};
void PrintTo(const Mistake& m, std::ostream* out) { *out << m.method; }

class ActionMistakesTest : public ActionsTest, public testing::WithParamInterface<Mistake> {};

/// Nobody is kept waiting, and the log says what is wrong.
TEST_P(ActionMistakesTest, EndTheActionAndAreLogged) {
  const auto& [method, params, message] = GetParam();
  const TaskHandle run = Do(method, params);
  // Also outlasts the 100 ms that the AlphaTo row asks for.
  Run(0.2);
  EXPECT_FALSE(run.IsRunning());
  EXPECT_THAT(log.Take(), testing::Contains(testing::Field(&LogCapture::Line::text, HasSubstr(message))));
}

// Each row is wrong in one respect, so the message can be traced to it. Sorting layers are
// case-sensitive, for instance: "hud" is refused where "HUD" is accepted elsewhere.
constexpr Mistake kMistakes[] = {
    {"AlphaTo", R"({"Target": "Panel/Icon", "Duration": 100})", "Alpha is null."},
    {"SetText", R"({"Target": "Panel/Nobody", "Text": "x"})", "Could not find view 'Panel/Nobody'."},
    {"TweenTextValue", R"({"Target": "Panel/Group", "EndValue": 3})", "'Panel/Group' has no text."},
    {"CreateView", R"({"GameObjectName": "Icon", "Parent": "Panel"})", "ViewObject already exists with name 'Icon'"},
    {"CreateView", R"({"GameObjectName": "New", "Parent": "Panel", "Prefab": {"Bundle": "b", "Asset": "None"}})",
     "Could not load Bundle b with Asset None."},
    {"CreatePooledView", R"({"GameObjectName": "New", "Parent": "Panel", "Prefab": {"Bundle": "b", "Asset": "None"}})",
     "Could not find pooled view with bundle 'b' and path 'None'."},
    {"SetSortingLayer", R"({"Target": "Panel/Icon", "SortingLayer": "hud"})", "'hud' is not a Sorting Layer."},
    {"MecanimSetTrigger", R"({"Target": "Panel/Fox", "Mecanim": {"Id": "Show", "CompleteState": "Gone"}})",
     "'Fox' has no state 'Gone'."},
    {"MecanimSetTrigger", R"({"Target": "Panel/Fox", "Mecanim": {"Id": "Shw", "CompleteState": "Here"}})",
     "'Fox' has no parameter 'Shw' that leads to 'Here'."},
    {"SetMaterialProperty",
     R"({"Target": "Panel/Icon", "MaterialProperties": [{"Name": "_Hue", "Type": "float", "Value": "1"}]})",
     "has the type 'float' instead of Float, Color or Int."},
    {"DoEventOnContext", R"({"Target": "Panel/Icon", "EventName": "Open"})", "is not a Velkor Context View."}};
INSTANTIATE_TEST_SUITE_P(All, ActionMistakesTest, testing::ValuesIn(kMistakes));

// The sign does not count, so -1 takes the wording for one. A number without a fitting entry falls
// back as shown below.
TEST_F(ActionsTest, TextsChooseTheirWordingByTheNumber) {
  // The second argument is spliced into the list after the entry for One, so it has to start with
  // a comma or be empty.
  const auto wordingFor = [this](const char* number, const char* others) {
    Do("SetText", fmt::format(R"({{"Target": "Panel/Title", "Text": "{{0}} of them", "Args": ["{}"], "Texts": [
      {{"Key": "One", "Text": "one"}}{}]}})",
                              number, others));
    return TextOf(Get("Panel/Title"));
  };
  const char *all = R"(, {"Key": "Zero", "Text": "none"}, {"Key": "Many", "Text": "{0} lamps"})",
             *withoutMany = R"(, {"Key": "Zero", "Text": "none"})";
  EXPECT_EQ(wordingFor("-1", all), "one");
  EXPECT_EQ(wordingFor("0", all), "none");
  EXPECT_EQ(wordingFor("5", all), "5 lamps");
  // With no entry for Many, the one for Zero serves for 5 as well; with neither, the plain Text is
  // used, as the next line shows.
  EXPECT_EQ(wordingFor("5", withoutMany), "none");
  EXPECT_EQ(wordingFor("5", ""), "5 of them");
  // An argument that is not a number cannot choose a wording and leaves the plain Text.
  EXPECT_EQ(wordingFor("some", all), "some of them");
}

// The action is run once, and the text changes by itself with the language: the words, the
// grouping of 1500 and the prefix in front are all put together again.
TEST_F(ActionsTest, TextsFollowTheLanguage) {
  Do("SetText", R"({"Target": "Panel/Title", "Text": "TEST/CHIPS", "Args": ["1500"], "Prefix": "+"})");
  EXPECT_EQ(TextOf(Get("Panel/Title")), "+1,500 chips");
  localizer.SetCurrentLanguageCode("de");
  EXPECT_EQ(TextOf(Get("Panel/Title")), "+1.500 Chips");
  for (const char* method : {"SetText", "TweenTextValue"}) {
    Do("SetText", R"({"Target": "Panel/Title", "Text": "TEST/CHIPS", "Args": ["1500"]})");
    // A plain text written over a localized one cuts the tie to its key, so a later change of
    // language must not bring the chips back.
    Do(method, R"({"Target": "Panel/Title", "Text": "7", "EndValue": 7})");
    const std::string shown = TextOf(Get("Panel/Title"));
    localizer.SetCurrentLanguageCode("en");
    EXPECT_EQ(TextOf(Get("Panel/Title")), shown);
  }
}

// The start is read from the text on screen. One frame of 0.05 s is a thousandth of the 50 s, so
// 1,250,000.5 drops to about 1,248,750.5, shown as 1248751, and -1000 rises to -999.
TEST_F(ActionsTest, NumbersCountFromWhatPlayersSee) {
  const auto countFrom = [this](const char* shown) {
    Get("Panel/Title").GetComponent<Text>()->SetText(shown);
    Do("TweenTextValue", R"({"Target": "Panel/Title", "IsRelative": true, "EndValue": 0, "Duration": 50000})");
    Run(0.05);
    const std::string next = TextOf(Get("Panel/Title"));  // less a thousandth
    // Removes the text together with its count, which would otherwise run on for most of 50 s.
    ResetScene();
    return next;
  };
  // The digits within the tag must not be taken for the number.
  EXPECT_EQ(countFrom("<color=#F80>You</color> won 1,250,000.5!"), "1248751");
  EXPECT_EQ(countFrom("-1000"), "-999");
  localizer.SetCurrentLanguageCode("de");
  // In German the point groups and the comma marks the decimals. The first number counts and the 3
  // after it is ignored.
  EXPECT_EQ(countFrom("1.250.000,5 von 3"), "1248751");
}

// Halfway between 2.5 and 102 is 52.25, shown as 52. The second text stays as it was until the end
// and then gets the final value at once.
TEST_F(ActionsTest, OneTextCountsAndTheOthersShowTheResult) {
  Do("TweenTextValue", R"({"Targets": ["Panel/Title", "Panel/Won"], "StartValue": 2.5, "EndValue": 102,
    "Duration": 1000, "Text": "TEST/CHIPS"})");
  // Taking the log also empties it, so the failed first attempt leaves no trace for later checks.
  EXPECT_THAT(log.Take(), testing::SizeIs(1));  // there is no such view yet
  scene.Create("Won", &Get("Panel")).AddComponent<Text>();
  Do("TweenTextValue", R"({"Targets": ["Panel/Title", "Panel/Won"], "StartValue": 2.5, "EndValue": 102,
    "Duration": 1000, "Text": "TEST/CHIPS"})");
  Run(0.5);
  EXPECT_EQ(TextOf(Get("Panel/Title")), "52 chips");
  EXPECT_EQ(TextOf(Get("Panel/Won")), "");
  Run(0.5);
  EXPECT_EQ(TextOf(Get("Panel/Won")), "102 chips");
}

TEST_F(ActionsTest, AdvertsTakeTurnsUntilTheyAreStopped) {
  // Joins the names of all animators that are shown, so two at a time would give a name that
  // matches none of the expected ones.
  const auto shown = [this] {
    std::string names;
    for (const char* path : {"Panel/Fox", "Owl", "Hare"}) {
      if (Get(path).GetComponent<Animator>()->GetParameter("Show") == 1) names += path;
    }
    return names;
  };
  for (const char* name : {"Owl", "Hare"}) scene.Instantiate(Get("Panel/Fox")).SetName(name);
  // The handle is empty because the action itself ends at once; the rotation runs on as a managed
  // coroutine under the Id "Ads".
  EXPECT_FALSE(Do("AdRotate", R"({"Targets": ["Panel/Fox", "Owl", "Hare"], "Id": "Ads", "Loop": true,
    "Interval": 1000})"));
  std::vector<std::string> all;
  // Half an interval of offset, so each sample falls in the middle of a turn and not on a change.
  Run(0.5);
  for (int i = 0; i < 4; ++i, Run(1)) all.push_back(shown());
  EXPECT_THAT(all, ElementsAre("Panel/Fox", "Owl", "Hare", "Panel/Fox"));
  // The loop also runs a second after its fourth sample, so the time is now 4.5 s and the fifth
  // turn has begun.
  EXPECT_EQ(shown(), "Owl");
  Do("StopManagedCoroutine", R"({"Id": "Ads"})");
  Run(2);
  // Stopping ends the changes but leaves the current one on show.
  EXPECT_EQ(shown(), "Owl");
}

// A removed view goes back to its pool inactive and is handed out again, which the comparison of
// the pointers proves. This must also work when children are removed together or their parent is
// destroyed.
TEST_F(ActionsTest, PooledViewsReturnAndLostOnesAreForgotten) {
  const config::AssetData prize{"prizes", "Prize"};
  const auto create = [this](const char* name) {
    Do("CreatePooledView", fmt::format(R"({{"GameObjectName": "{}", "Parent": "Panel/Group", "Prefab": {{
      "Bundle": "prizes", "Asset": "Prize"}}}})",
                                       name));
    return &Get("Panel/Group/" + std::string(name));
  };
  GameObject* first = create("First");
  Do("RemoveView", R"({"Target": "Panel/Group/First"})");
  EXPECT_FALSE(first->IsActive());
  EXPECT_EQ(create("Second"), first);

  Do("RemoveChildren", R"({"Target": "Panel/Group"})");
  EXPECT_TRUE(Get("Panel/Group").Children().empty());
  Run(0.1);
  EXPECT_TRUE(create("Third")->IsActive());
  Do("RemoveView", R"({"Target": "Panel/Group"})");  // takes what it holds back first
  EXPECT_TRUE(pools.HasPool(prize));
  EXPECT_THAT(log.Take(), IsEmpty());
}

// Creating a view can take time as long as its template is not loaded. Once cached, the same
// sequence counts as instant, and the view exists as soon as DoEvent returns, without a frame.
TEST_F(ActionsTest, ViewsOfLoadedTemplatesTakeNoTime) {
  const auto sequence = Item("CreateView", R"({"GameObjectName": "Won", "Parent": "Panel", "Prefab": {
    "Bundle": "prizes", "Asset": "Prize"}})");
  EXPECT_FALSE(sequencer.IsInstant("Test", *sequence, *Params()));
  prefabs.CachePrefabs({{"Test", *sequence}});
  EXPECT_TRUE(sequencer.IsInstant("Test", *sequence, *Params()));
  sequencer.DoEvent("Test", sequence, Params());
  EXPECT_TRUE(Get("Panel/Won").Find("Amount"));
}

// The pool adds a single root to the scene and ties it to the dialog's context. Resetting the
// context must remove that root, though the pool object itself is still alive at that point.
TEST_F(ActionsTest, PoolsLeaveNothingBehind) {
  const size_t before = scene.Roots().size();
  Context::Pointer dialog = Context::Create(*context);
  ViewPools own(scene, bundles, *dialog, dialog->Get<ContextDestroyedSignal>(), nullptr);
  dialog->Runner().Start(own.CoCreatePool({"prizes", "Prize"}, 3, false));
  EXPECT_EQ(scene.Roots().size(), before + 1);
  dialog.reset();
  EXPECT_EQ(scene.Roots().size(), before);
}

// The opacity is read from the material, not from the colour of the sprite. With no fade the icon
// shows 0.5; a fade that comes before the first frame must win over that and give 0.9.
TEST_F(ActionsTest, AGroupKeepsTheOpacityThatItWasMadeWith) {
  const auto opacityOf = [](const GameObject& object) {
    return object.GetComponent<SpriteRenderer>()->SharedMaterial()->GetColor().a;
  };
  for (const bool isFaded : {false, true}) {
    ResetScene();
    GameObject& group = scene.Create("Lamps", &Get("Panel"));
    Get("Panel/Icon").SetParent(&group);
    group.AddComponent<MaterialExtractModule>();
    if (isFaded) Do("AlphaTo", R"({"Target": "Panel/Lamps", "Alpha": "0.9"})");
    Run(0.1);
    EXPECT_FLOAT_EQ(opacityOf(*group.Find("Icon")), isFaded ? 0.9f : 0.5f);
  }
}

// A second count on the same text stops the first, or both would write to it in turn. The text is
// set as soon as the count starts, and hours go on past 24: 26 h and 9 s is shown as 26:00:09.
TEST_F(ActionsTest, OneCountDownRunsForEachText) {
  using namespace std::chrono_literals;
  CountDownUtil countDowns(context->Runner());
  auto& title = *Get("Panel/Title").GetComponent<Text>();
  bool hasEnded = false;
  const TaskHandle old = countDowns.CountDownToZero(title, 26h + 9s);
  EXPECT_EQ(title.GetText(), "26:00:09");
  const TaskHandle clock = countDowns.CountDownToZero(title, 2500ms, [&hasEnded] { hasEnded = true; });
  EXPECT_FALSE(old.IsRunning());
  std::vector<std::string> shown;
  Run(0.1);
  // The samples have 2.4, 1.4 and 0.4 s left, and the seconds are rounded down to 2, 1 and 0. The
  // fourth comes after the end and still shows zero.
  for (int i = 0; i < 4; ++i, Run(1)) shown.push_back(title.GetText());
  EXPECT_THAT(shown, ElementsAre("00:00:02", "00:00:01", "00:00:00", "00:00:00"));
  EXPECT_TRUE(hasEnded);
  const TaskHandle lost = countDowns.CountDownToZero(title, 1h);
  Get("Panel").Destroy();
  // A little over a second gives the count its next change of text, by which it must have noticed
  // that the text is gone.
  Run(1.1);
  EXPECT_FALSE(lost.IsRunning());
}

}  // namespace
}  // namespace velkor::sequencer
