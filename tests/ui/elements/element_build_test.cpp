/*
 * Builds elements from small JSON documents and checks the resulting object trees, the errors, and
 * what is left after a failure or an early end. Give() stores a document under an id, Start()
 * builds the element on the stage, and the fixture gathers results in `outcomes`, `notes` and the
 * errors. Slow loading spreads a build over several frames, so that it can be interrupted between
 * its steps. The last test goes through the same steps by hand for a game context: load the
 * documents, prepare, build views, reload.
 */
#include "engine/draw/sprite_renderer.h"
#include "framework/context_view.h"
#include "sequencer/views/view_pools.h"
#include "tests/ui/elements/element_fixture.h"
#include "ui/elements/cheat_system.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/initialized_signal.h"
#include "ui/elements/views/configurable_view_builder.h"
#include "ui/view_locker_manager.h"

namespace velkor::ui {
namespace {

using sequencer::EventAction;
using sequencer::ExternalElement;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

// A fragment without braces, to be joined with further members into a document. "Box" comes from a
// prefab that has a child "Inner"; "Empty" names no prefab.
const std::string kBox =
    R"("Decorations": [{"Id": "Box", "Prefab": {"Bundle": "test", "Asset": "Test/Box"}}, {"Id": "Empty"}])";

TEST_F(ElementTest, ViewsFindTheirParentsInAnyOrderAndInsideChildElements) {
  Give("Child", "{" + kBox + R"(, "Views": [{"GameObjectName": "Frame", "InstantiatableId": "Box"}]})");
  // The views are listed before the parents they need: "Third" waits for "second", which waits for
  // "First". A parent may be given by view id, as "second", or by object path, as "First/Inner"
  // inside a prefab and "Nested/Frame" inside a child element.
  Give("Card", "{" + kBox + R"(, "Elements": [{"Id": "Child", "ConfigId": "Child"}], "Views": [
    {"GameObjectName": "InChild", "InstantiatableId": "Empty", "Parent": "Nested/Frame"},
    {"GameObjectName": "Third", "InstantiatableId": "Empty", "Parent": "second", "Active": false},
    {"GameObjectName": "Second", "Id": "second", "InstantiatableId": "Box", "Parent": "First/Inner",
     "Offset": {"x": 5}, "Color": "#FF0000FF", "SortingLayer": {"Layer": "Dialog", "Index": 3}},
    {"GameObjectName": "First", "InstantiatableId": "Box"},
    {"GameObjectName": "Nested", "InstantiatableId": "Child"}]})");
  bundles.isSlow = true;
  const Ref<Element> card = Start("Card");
  RunFrames(10);

  ASSERT_THAT(outcomes, ElementsAre(true));
  EXPECT_TRUE(card->Object().Find("Nested/Frame/InChild"));
  // An inactive view is still built and can be found by its path; only its active state differs.
  EXPECT_FALSE(card->Object().Require("First/Inner/Second/Third").IsActive());
  EXPECT_EQ(card->Object().Require("First/Inner/Second").LocalPosition(), Vector3(5, 0, 0));
  // Color and sorting layer are set on the view but must reach the sprite on the prefab's inner
  // object.
  const auto& sprite = card->Object().Require<SpriteRenderer>("First/Inner/Second/Inner");
  EXPECT_EQ(sprite.GetColor(), Color(1, 0, 0, 1));
  EXPECT_EQ(sprite.GetSortingLayer(), SortingLayer::Dialog);
  EXPECT_EQ(sprite.SortingOrder(), 3);
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(ElementTest, AnchoredViewsGoToTheScreenEdgeEvenWhileTheElementIsInactive) {
  Give("Overlay", "{" + kBox + R"(, "UsesAnchors": true,
    "Views": [{"GameObjectName": "Bar", "InstantiatableId": "Box", "Anchor": "LowerCenter", "Offset": {"y": 40}}]})");
  // Switched off before the build, so the anchor's place can't depend on the object being active.
  stage->SetActive(false);
  const Ref<Element> overlay = Start("Overlay");
  ASSERT_THAT(outcomes, ElementsAre(true));
  // The offset of 40 is added upwards from the lower edge: -540 + 40 = -500.
  EXPECT_FLOAT_EQ(overlay->Object().Require("ViewAnchors/LowerCenter/Bar").Position().y, -500);
}

TEST_F(ElementTest, VariablesChooseBundlesTemplatesAndChildDocuments) {
  // Values may hold other variables: "$asset" gives "Test/$shape$", which in turn gives
  // "Test/Box". The same set turns "cards_$theme$" into "cards_gold" and "$child$" into "Child".
  Give("Gold", R"({"Variables": {"theme": "gold", "asset": "Test/$shape$", "shape": "Box", "child": "Child"}})");
  Give("Child", R"({"EventSequences": [)" + Noting("Init", "child") + "]}");
  Give("Card", R"({"Decorations": [{"Id": "Art", "Prefab": {"Bundle": "cards_$theme$", "Asset": "$asset"}}],
    "Elements": [{"Id": "Child", "ConfigId": "$child$"}],
    "Views": [{"GameObjectName": "Art", "InstantiatableId": "Art"}, {"InstantiatableId": "Child"}],
    "EventSequences": [)" +
                   Noting("Init", "$theme$ at level @{PlayerLevel}") + "]}");
  // The card names no variables itself; they come from the document given as its model id.
  const Ref<Element> card = Start(EventAction({}, "", "Card").WithModelId("Gold"));
  ASSERT_THAT(outcomes, ElementsAre(true));
  EXPECT_TRUE(card->Object().Find("Art/Inner"));
  // The child's Init is noted before its parent's. Only the beginning of the second note is
  // compared, as the rest depends on the player's level.
  EXPECT_THAT(notes, ElementsAre("child", testing::StartsWith("gold at level ")));
  EXPECT_THAT(bundles.downloaded, ElementsAre("cards_gold"));
  EXPECT_THAT(card->GetBundleDependencies(), ElementsAre("cards_gold"));
}

TEST_F(ElementTest, EveryFaultEndsInOneFailureAndLeavesNothingBehind) {
  // Ping contains Pong and Pong contains Ping. A card with Ping as its child therefore meets Ping
  // a second time on the way down, which must be reported instead of being followed forever.
  Give("Ping", R"({"Elements": [{"Id": "C", "ConfigId": "Pong"}], "Views": [{"InstantiatableId": "C"}]})");
  Give("Pong", R"({"Elements": [{"Id": "C", "ConfigId": "Ping"}], "Views": [{"InstantiatableId": "C"}]})");
  Give("Fine", "{}");
  // Doubled braces are literal ones for fmt::format; the single pair `{}` takes the fields. The
  // view makes sure the child is really asked for.
  const auto child = [](std::string_view fields) {
    return fmt::format(R"("Elements": [{{"Id": "C", {}}}], "Views": [{{"InstantiatableId": "C"}}])", fields);
  };
  // Each pair holds the members of a faulty card and a part of the error it must cause. In the
  // case of "a" and "b", each waits for the other, while a third view without a parent could still
  // be built.
  const std::pair<std::string, std::string> faults[] = {
      {R"("Views": [{"InstantiatableId": "X"}, {}])", "Could not find Instantiator 'X'."},
      {R"("Decorations": [{"Id": "A"}], "Elements": [{"Id": "A"}])", "Duplicate Instantiator Id 'A'."},
      {R"("Decorations": [{"Id": "A", "Prefab": {"Bundle": "broken", "Asset": "Test/Box"}}])",
       "Failed loading bundles: broken, "},
      {R"("Decorations": [{"Id": "A", "Prefab": {"Bundle": "test", "Asset": "Nothing"}}],
          "Views": [{"Id": "a", "InstantiatableId": "A"}, {"InstantiatableId": "A"}])",
       "Could not create view 'a'."},
      {kBox + R"(, "Views": [{"Id": "a", "Parent": "b", "InstantiatableId": "Box"},
                             {"Id": "b", "Parent": "a", "InstantiatableId": "Box"}, {"InstantiatableId": "Box"}])",
       "Can't find parent: b"},
      {child(R"("ConfigId": "Missing")"), "Could not instantiate view with instantiatable id 'C'."},
      {child(R"("ConfigId": "Ping")"), "The element 'Ping' contains itself."},
      {child(R"("ConfigId": "Fine", "BindingModules": ["nonsense"])"), "Unknown Binding Module 'nonsense'."},
  };
  for (const bool isSlow : {false, true}) {
    // Without delay a fault can show up while Start() is still running; with delay it comes in a
    // later frame, after other parts have begun.
    bundles.isSlow = host->configs.isSlow = isSlow;
    for (const auto& [members, error] : faults) {
      SCOPED_TRACE(members);
      // Every faulty card also gets a pool and an Init sequence, so there is something to clean up
      // besides its views.
      Give("Card", "{" + members +
                       R"(, "ViewPools": [{"Prefab": {"Bundle": "test", "Asset": "Test/Box"}, "PoolSize": 2}],
        "EventSequences": [)" +
                       Noting("Init", "init") + "]}");
      const size_t roots = engine.scene.Roots().size();
      Start("Card");
      RunFrames(12);
      // Exactly one answer, and it is false. Taking it out of the list also readies `outcomes` for
      // the next fault.
      EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre(false));
      EXPECT_THAT(TakeErrors(), Contains(HasSubstr(error)));
      // Whether Init is reached depends on the fault, but it must not play twice.
      EXPECT_LE(TakeNotes().size(), 1U);
      EXPECT_THAT(stage->Children(), IsEmpty());
      EXPECT_EQ(engine.scene.Roots().size(), roots);
      EXPECT_FALSE(host->Get<ViewLockerManager>().IsLocked());
    }
  }
}

// The element may be destroyed during any of the waits, so the reference is tested again after
// each one before it is used. `hasEnded` belongs to the caller and has to outlive the coroutine.
Task<> CoLiveThrough(Ref<Element> element, bool& hasEnded) {
  if (co_await element->CoBuild() && element) co_await element->Intro();
  if (element) co_await element->Outro();
  hasEnded = true;
}

TEST_F(ElementTest, ClosingAtAnyMomentAnswersEverybodyAndStopsEverything) {
  const std::string sequences = R"(, "EventSequences": [)" + Noting("Init", "init", 60) + "," +
                                Noting("Intro", "intro", 60) + "," + Noting("Outro", "outro", 60) + "]}";
  Give("Child", "{" + kBox + R"(, "Views": [{"InstantiatableId": "Box"}])" + sequences);
  Give("Card", "{" + kBox + R"(, "Elements": [{"Id": "Child", "ConfigId": "Child"}],
    "ViewPools": [{"Prefab": {"Bundle": "test", "Asset": "Test/Box"}, "PoolSize": 1}],
    "Views": [{"InstantiatableId": "Box"}, {"InstantiatableId": "Child"}])" +
                   sequences);
  bundles.isSlow = host->configs.isSlow = true;

  bool livedToTheEnd = false;
  // Each round lets the card live one frame longer before it is destroyed, until one reaches the
  // end of its outro by itself. The limit of 60 stops the test if that never happens.
  for (int frames = 0; !livedToTheEnd; ++frames) {
    ASSERT_LT(frames, 60);
    // Besides the child in its document, the card gets one from outside, so both kinds are
    // interrupted.
    const Ref<Element> card = Start("Card", {.externals = {ExternalElement::Create("Child", "External")}});
    bool hasEnded = false;
    host->Root().Runner().Start(CoLiveThrough(card, hasEnded));
    RunFrames(frames);
    // Both values are read before the card is destroyed. Destroying it ends the coroutine too,
    // which would make every round look like a full life.
    livedToTheEnd = hasEnded;
    const bool wasReady = card->IsReady();
    card->Object().Destroy();
    // Cleared after the destruction: a note from the next four frames could only come from a
    // sequence that is still running.
    notes.clear();
    RunFrames(4);
    ASSERT_TRUE(hasEnded) << frames;
    // The caller hears true only if the build was complete before the end, and is answered once
    // either way.
    EXPECT_THAT(std::exchange(outcomes, {}), ElementsAre(wasReady));
    EXPECT_THAT(notes, IsEmpty());
    EXPECT_THAT(TakeErrors(), IsEmpty());
  }
}

TEST_F(ElementTest, AContextsOwnPoolComesBeforeTheGlobalOne) {
  const config::AssetData box{"test", "Test/Box"};
  auto& global = host->Get<sequencer::GlobalViewPools>();
  host->Root().Runner().Start(global.CoCreatePool(box, 1, false));
  Give("Plain", "{}");
  Give("Pooling", R"({"ViewPools": [{"Prefab": {"Bundle": "test", "Asset": "Test/Box"}, "PoolSize": 2}]})");

  // The returned reference doesn't keep the element alive; the stage does, so the context stays
  // valid after the temporary has gone.
  auto& plain = Start("Plain")->GetContext().Get<sequencer::ViewPools>();
  GameObject& shared = plain.GetPooledView(box);
  // True while the global pool has the view handed out, false once it is returned. A context
  // without a pool of its own thus borrows from, and returns to, the global one.
  EXPECT_TRUE(global.IsPooledView(shared));
  plain.ReturnPooledView(shared);
  EXPECT_FALSE(global.IsPooledView(shared));

  const Ref<Element> pooling = Start("Pooling");
  auto& own = pooling->GetContext().Get<sequencer::ViewPools>();
  // Of the two views in the element's own pool one is destroyed, which leaves one to hand out. The
  // second request must throw although the global pool has a free view: there is no falling back.
  pooling->Object().Children().front()->Children().back()->Destroy();  // the next free one
  EXPECT_TRUE(own.GetPooledView(box).IsBelow(pooling->Object()));
  EXPECT_THROW(own.GetPooledView(box), std::logic_error);
}

struct GameDocument : sequencer::OmbrantConfig {};
// The cast picks the description of the base type; without it the function would call itself
// without end.
void Describe(Fields& f, GameDocument& c) { Describe(f, static_cast<sequencer::OmbrantConfig&>(c)); }

// The task is taken by value, so the coroutine owns it while it waits.
Task<> CoStore(Task<bool> task, std::vector<bool>& outcomes) { outcomes.push_back(co_await std::move(task)); }

TEST_F(ElementTest, AGameLoadsItsDocumentsBuildsInStepsAndReloads) {
  // Deep and Child name each other, and Child also names a missing document. Loading must end all
  // the same, and the bundle with the unset variable "$own$" is left out of the required ones.
  Give("Deep", R"({"Elements": [{"ConfigId": "Child"}], "Decorations": [{"Prefab": {"Bundle": "deep", "Asset": "A"}},
                                                                         {"Prefab": {"Bundle": "$own$", "Asset": "A"}}]})");
  Give("Child", R"({"Elements": [{"ConfigId": "Missing"}, {"ConfigId": "Deep"}]})");
  const auto giveGame = [this](std::string_view text) {
    Give("Game", "{" + kBox + R"(, "Elements": [{"Id": "Child", "ConfigId": "Child"}],
      "InitSequences": [)" +
                     Noting("Start", text) + "]}");
  };
  giveGame("old");
  Context& game = host->Get<ConfiguredContexts>().Create("Game", stage.Get(), ViewPlacement::Anchored, {}).GetContext();
  game.Start();
  EXPECT_THAT(game.CheckBindings(), IsEmpty());
  const auto run = [&](Task<bool> task) { game.Runner().Start(CoStore(std::move(task), outcomes)); };
  const auto play = [&] {
    game.Get<sequencer::IEventExecutor>().DoEvent("Start", sequencer::EventSequenceSource::Init);
  };

  Source<GameDocument> document;
  run(game.Get<ContextConfigs>().CoLoad("Game", document));
  EXPECT_THAT(game.Get<ContextConfigs>().GetRequiredBundles(), ElementsAre("deep", "test"));
  run(game.Get<ContextBuilder>().CoPrepare());
  sequencer::ViewConfig view;
  // The view names nothing to instantiate yet, so this build fails. The four outcomes are, in
  // order: load, prepare, this failure, and the build of "Box".
  run(game.Get<ConfigurableViewBuilder>().CoBuild({view}));
  view.instantiatableId = "Box";
  run(game.Get<ConfigurableViewBuilder>().CoBuild({view}));
  EXPECT_THAT(outcomes, ElementsAre(true, true, false, true)) << "a failed build doesn't block the next";

  play();
  // A new document counts only after the reload, so the first play notes "old" and the second
  // "new". When the document is gone, the reload keeps the last good one, and the third play notes
  // "new" again.
  giveGame("new");
  CheatSystem cheats(game.Runner(), game.Get<ContextConfigs>(), Logger::Get("CHEAT"));
  cheats.StartCheatAction(EventAction({}, "ReloadConfig"));
  play();
  host->configs.documents.erase("Game");
  cheats.StartCheatAction(EventAction({}, "ReloadConfig"));
  play();
  EXPECT_THAT(notes, ElementsAre("old", "new", "new"));
}

}  // namespace
}  // namespace velkor::ui
