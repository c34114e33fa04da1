// What each simple action does to the scene.

#include "engine/animation/animator.h"
#include "engine/animation/particle_system.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/gui/canvas.h"
#include "engine/text/text.h"
#include "sequencer/playback/sequence_check.h"
#include "tests/sequencer/actions_fixture.h"

namespace velkor::sequencer {
namespace {

// One row of the table below: an action, its parameters as JSON, and the effect that must be
// missing before the action and present after it.
struct Effect {
  const char *method, *params;
  // Gets the panel itself, so its paths start below it, as in "Icon", while the paths in params
  // start at the root, as in "Panel/Icon". It is a plain function pointer, so the lambdas in the
  // table cannot capture anything.
  bool (*holds)(GameObject& panel);
};
// GoogleTest finds this by its name and prints the method for a failing row instead of the bytes
// of the struct.
void PrintTo(const Effect& effect, std::ostream* out) { *out << effect.method; }

// The path is relative to the panel. The reference belongs to the scene and must not be kept once
// the object is gone.
SpriteRenderer& SpriteAt(GameObject& panel, std::string_view path) { return panel.Require<SpriteRenderer>(path); }

// A new row has to pick a value that the fresh panel does not have yet, or the check before the
// action fails. Title starts as "1,500 chips", for example, so an empty text is a change. Where an
// action has a recursive twin, the predicates also look at an object that must stay untouched,
// which tells the two apart.
const Effect kEffects[] = {
    {"SetParent", R"({"Target": "Panel/Icon", "Parent": "Panel/Group"})",
     [](GameObject& p) { return p.Find("Group/Icon") != nullptr; }},
    {"SetActive", R"({"Target": "Panel/Icon", "Active": false})",
     [](GameObject& p) { return !p.Require("Icon").IsActive(); }},
    {"CloneView", R"({"Target": "Panel/Group", "GameObjectName": "Copy", "Parent": "Panel"})",
     [](GameObject& p) { return p.Find("Copy/Shown") != nullptr; }},
    {"SetLayer", R"({"Target": "Panel/Group", "Layer": "Menu"})",
     [](GameObject& p) {
       // The second half guards the limit of this action: the child Shown must keep its own layer.
       // SetLayerRecursively in the next row expects the opposite of the same child.
       return p.Require("Group").Layer() == RenderLayer::Menu && p.Require("Group/Shown").Layer() != RenderLayer::Menu;
     }},
    {"SetLayerRecursively", R"({"Target": "Panel/Group", "Layer": "Menu"})",
     [](GameObject& p) { return p.Require("Group/Shown").Layer() == RenderLayer::Menu; }},
    {"SetSortingLayer", R"({"Target": "Panel/Icon", "SortingLayer": "HUD", "SortingOrder": 3})",
     [](GameObject& p) {
       // Both values come from one call, so an action that wrote the layer and dropped the order
       // would fail here.
       return SpriteAt(p, "Icon").SortingLayerName() == "HUD" && SpriteAt(p, "Icon").SortingOrder() == 3;
     }},
    {"SetSortingLayerRecursively", R"({"Target": "Panel", "SortingLayer": "HUD"})",
     [](GameObject& p) {
       // Recursion reaches a sprite two levels down but passes over the canvas, which has its own
       // pair of actions.
       return SpriteAt(p, "Group/Shown").SortingLayerName() == "HUD" &&
              p.Require<Canvas>("Canvas").SortingLayerName() != "HUD";
     }},
    {"SetCanvasSortingLayer", R"({"Target": "Panel/Canvas", "SortingLayer": "HUD"})",
     [](GameObject& p) { return p.Require<Canvas>("Canvas").SortingLayerName() == "HUD"; }},
    {"SetCanvasSortingLayerRecursively", R"({"Target": "Panel", "SortingLayer": "HUD"})",
     [](GameObject& p) {
       // The mirror image of the sprite case: canvases below the panel change and the sprite of
       // Icon does not.
       return p.Require<Canvas>("Canvas").SortingLayerName() == "HUD" &&
              SpriteAt(p, "Icon").SortingLayerName() != "HUD";
     }},
    {"SetSpriteColor", R"({"Target": "Panel/Icon", "Color": "#0000FFFF"})",
     [](GameObject& p) { return SpriteAt(p, "Icon").GetColor().b == 1; }},
    {"ColorTo", R"({"Target": "Panel/Icon", "Duration": 50, "ColorProperty": {"TargetValue": "#0000FFFF"}})",
     [](GameObject& p) { return SpriteAt(p, "Icon").GetColor().b == 1; }},
    {"ColorFrom", R"({"Target": "Panel/Icon", "Duration": 1000, "ColorProperty": {"TargetValue": "#0000FFFF"}})",
     [](GameObject& p) { return SpriteAt(p, "Icon").GetColor().b > 0.7f; }},
    {"AlphaToRecursively", R"({"Target": "Panel/Group", "Alpha": 0})",
     [](GameObject& p) { return SpriteAt(p, "Group/Shown").GetColor().a == 0; }},
    {"SetMaterialProperty",
     R"({"Target": "Panel/Icon", "MaterialProperties": [{"Name": "_TintColor", "Type": "Color", "Value": "#00FF00FF"}]})",
     [](GameObject& p) {
       // The pointer is tested first, because the predicate also runs before the action, when the
       // sprite may have no material to ask.
       return SpriteAt(p, "Icon").SharedMaterial() && SpriteAt(p, "Icon").SharedMaterial()->Has("_TintColor");
     }},
    {"EditParticleSystem", R"({"Target": "Panel/Sparks", "ParticleSystemProperty": {"EmissionRate": 123}})",
     [](GameObject& p) { return p.Require<ParticleSystem>("Sparks").Settings().emissionRate == 123; }},
    {"MecanimSetSpeed", R"({"Target": "Panel/Fox", "Speed": 3})",
     [](GameObject& p) { return p.Require<Animator>("Fox").Speed() == 3; }},
    {"MecanimSetEnabled", R"({"Target": "Panel/Fox"})",
     [](GameObject& p) { return !p.Require<Animator>("Fox").IsEnabled(); }},
    {"MecanimRebind", R"({"Target": "Panel/Fox"})",
     [](GameObject& p) { return p.Require<Animator>("Fox").GetParameter("Show") == 0; }},
    {"SetText", R"({"Target": "Panel/Title", "Text": ""})",
     [](GameObject& p) { return p.Require<Text>("Title").GetText().empty(); }},
    {"SetText", R"({"Target": "Panel/Title", "Text": "@IsLastPage"})",
     [](GameObject& p) { return p.Require<Text>("Title").GetText() == "False"; }},
    {"SetExpressionText", R"({"Target": "Panel/Title", "Operator": "*", "Args": ["12", "12"]})",
     [](GameObject& p) { return p.Require<Text>("Title").GetText() == "144"; }},
    {"CountDown", R"({"Target": "Panel/Title"})",
     [](GameObject& p) { return std::ranges::count(p.Require<Text>("Title").GetText(), ':') == 2; }},
};

class ActionEffectsTest : public ActionsTest, public testing::WithParamInterface<Effect> {};

// GoogleTest builds a new fixture for each row, so no row sees what another one did. Canvas and
// Sparks are added here because the panel template has neither, and rows in the table look them up
// with Require.
TEST_P(ActionEffectsTest, HoldsAfterTheActionAndNotBefore) {
  GameObject& panel = Get("Panel");
  scene.Create("Canvas", &panel).AddComponent<Canvas>();
  scene.Create("Sparks", &panel).AddComponent<ParticleSystem>();
  // Gives MecanimRebind something to undo: its row expects Show to be 0 afterwards, which would
  // already be true on a fresh Fox.
  panel.Require<Animator>("Fox").SetBool("Show", true);
  const auto& [method, params, holds] = GetParam();
  // Proves that the predicate can fail. Without it a row whose effect is there from the start
  // would pass whatever the action did.
  EXPECT_FALSE(holds(panel));
  Do(method, params);
  // Three frames of 0.05 s. That is enough for ColorTo with its 50 ms to reach the goal, while
  // ColorFrom with its 1000 ms is still close to the blue it starts from, hence the bound of 0.7
  // in its row.
  Run(0.15);
  EXPECT_TRUE(holds(panel));
  EXPECT_THAT(log.Take(), testing::IsEmpty());
}
// There is no name generator, so the tests are numbered. Naming them by method would not work as
// it stands, since SetText has two rows and test names must be unique.
INSTANTIATE_TEST_SUITE_P(All, ActionEffectsTest, testing::ValuesIn(kEffects));

// A service with one action that takes longer than the test waits before it fast-forwards.
struct SlowService {
  Task<> CoTakeFiveSeconds() {
    co_await Seconds(5);
    notes.emplace_back("ended");
  }
  // Refers to the notes of the fixture, so what the coroutine adds comes out of TakeNotes together
  // with the texts of the Note action.
  std::vector<std::string>& notes;
};

// Items a and b each take five seconds and c writes a note. After 0.1 s only a has begun, so the
// fast-forward has to start b, go on to c at once, and leave both coroutines to finish by
// themselves.
TEST_F(ActionsTest, FastForwardLetsACoroutineActionEndButDoesNotWaitForIt) {
  SlowService slow{notes};
  actions.AddCoroutine("Slow", slow, &SlowService::CoTakeFiveSeconds);
  const auto sequence = Sequence(R"({"Root": "a", "Items": [{"Id": "a", "Method": "Slow", "NextItems": ["b"]},
    {"Id": "b", "Method": "Slow", "NextItems": ["c"]}, {"Id": "c", "Method": "Note", "MethodParams": {"Text": "last"}}]})");
  sequencer.DoEvent("Open", sequence, Params());
  Run(0.1);
  sequencer.FastForwardEvent("Open");
  EXPECT_THAT(TakeNotes(), testing::ElementsAre("last"));
  // Long enough for both: a has 4.9 s left and b, started by the fast-forward, the full 5 s. Two
  // "ended" notes show that neither was cut off or run twice.
  Run(6);
  EXPECT_THAT(TakeNotes(), testing::ElementsAre("ended", "ended"));
}

// One wrong key sits in an element of a list and the other in a record within the parameters. The
// messages must give the whole path, with the index for the list, and suggest the nearest key.
// ElementsAre also makes sure that the correct keys around them are not reported.
TEST_F(ActionsTest, TheCheckerFindsMisspeltKeysAtAnyDepth) {
  const Json document = Json::Parse(R"([{"Id": "Open", "Root": "a", "Items": [{"Id": "a", "Method": "TransformTo",
    "RequiredEventParams": [{"Key": "Amount", "Value": "1", "Invrt": true}],
    "MethodParams": {"Target": "@Target", "PositionProperty": {"TargetTransform": "@Target", "TargetValu": {"x": 1}}}}]}])");
  std::vector<std::string> messages;
  for (const auto& mistake : CheckSequences("Card", document, actions, views)) messages.push_back(mistake.message);
  EXPECT_THAT(messages,
              testing::ElementsAre(
                  "RequiredEventParams[0].Invrt: there is no such key; did you mean \"Invert\"?",
                  "MethodParams.PositionProperty.TargetValu: there is no such key; did you mean \"TargetValue\"?"));
}

TEST_F(ActionsTest, AnExpressionNestedTooDeeplyIsAnError) {
  std::string text;
  for (int i = 0; i < 30'000; ++i) text += "@Args[";
  // Closes as many brackets as were opened, so the text is well formed and the depth alone can be
  // the reason for the exception.
  text += '0' + std::string(30'000, ']');
  EXPECT_THROW(PassthroughParamsReplacer::VisitValues(text, [](std::string_view, bool) {}),
               PassthroughParamsParseException);
}

}  // namespace
}  // namespace velkor::sequencer
