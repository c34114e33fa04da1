/*
 * Runs the program with one of the testers or the scene loader in place of the usual start and
 * checks what appears, what the server is asked and which errors are logged. Each test sets the
 * start hook, which builds the tester as soon as a program exists, and then calls StartProgram.
 * The scene loader tests do both in their fixture's constructor, so they begin with the picker on
 * screen. The simulated server outlives a restart of the program, so an account prepared in one
 * run is met again in the next.
 */
#include "base/files.h"
#include "devtools/cheats/cheat_api_controllers.h"
#include "devtools/scene_loader/scene_loader_bootstrap.h"
#include "devtools/scene_loader/scene_loader_service.h"
#include "devtools/scene_loader/scene_loader_view.h"
#include "devtools/testers/ombr_tester.h"
#include "devtools/testers/zinth_tester.h"
#include "engine/text/text.h"
#include "games/slots/model/basic_slots_signals.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_map.h"
#include "network/account/i_sign_in_flow.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "server/export.h"
#include "tests/support/slot_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/viewport/viewport_config.h"

#include <gmock/gmock.h>

namespace velkor::devtools {
namespace {

using testing::IsEmpty;

struct TestersTest : SlotTest {
  TestersTest() {
    dismissesMessages = false;
    // Every request is noted before the server answers it, so tests can tell from the paths what
    // was asked and also that nothing was.
    interceptor = [this](const server::HttpRequest& request) {
      paths.push_back(request.path);
      return server.Answer(request);
    };
  }

  std::vector<std::string> paths;
  // Optional because a tester can only be built once StartProgram hands over the program. As
  // members of the derived fixture, both testers are destroyed before the base fixture and the
  // program it holds.
  std::optional<ZinthTester> gameTester;
  std::optional<OmbrTester> dialogTester;
};

TEST_F(TestersTest, TheGameTesterOpensOneGameAndTheBackButtonReloadsIt) {
  start = [this](startup::Program& started) { gameTester.emplace(started, "LanternMoor"); };
  StartProgram();
  EXPECT_THAT(Get<ui::ViewportConfig>().filePath, testing::EndsWith("_ZinthTester.json"));
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(ArriveHome());
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  // The second round shows that a reloaded game can itself be reloaded. Clearing the paths first
  // makes each round prove its own state request.
  for (int round = 0; round < 2; ++round) {
    paths.clear();
    ASSERT_TRUE(Tap("BackButton"));
    RunFor(8);
    EXPECT_THAT(paths, testing::Contains("Velkor/LanternMoor/state"));
    EXPECT_TRUE(IsIn(slots::SpinState::WaitingForInput));
  }
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TestersTest, TheDialogTesterNeedsNoServerAndReadsTheFileAgainAfterEachClose) {
  const TemporaryFolder folder;
  server::Export({}, folder.Path());
  const std::filesystem::path documents = folder / "documents";
  // The hook refers to a local variable, so it may only run while this test does.
  configure = [&](AppConfig& config) { OmbrTester::Configure(config, documents); };
  start = [this](startup::Program& started) { dialogTester.emplace(started, "TestDialog"); };
  StartProgram();
  ASSERT_TRUE(RunUntil([this] { return FindActive("TestDialog/Ok"); }, 5));

  // The file changes while the dialog is open. The old Ok button must still be there to tap, and
  // only the dialog that opens after this close shows the object named Edited.
  WriteFile(documents / "TestDialog.json", R"({"Element": {
      "Decorations": [{"Id": "Frame", "Prefab": {"Bundle": "main", "Asset": "Dialogs/Tour"}}],
      "Views": [{"GameObjectName": "Edited", "InstantiatableId": "Frame"}]}})");
  RunFor(1);
  ASSERT_TRUE(Tap("TestDialog/Ok"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("TestDialog/Edited"); }, 5));
  EXPECT_THAT(paths, IsEmpty());
  EXPECT_THAT(TakeErrors(), IsEmpty());

  // Waiting for a frame first makes the exception arise in a later frame, inside the runner. The
  // lambda must capture nothing: it is a temporary that is gone by the time its coroutine resumes.
  program->Root().Runner().Start([]() -> Task<> {
    co_await NextFrame();
    throw std::runtime_error("broken");
  }());
  RunFor(2);
  // The tap reaches the dialog only if the failed task has put no message in front of it; the
  // error is expected in the log alone.
  EXPECT_TRUE(Tap("Edited/Ok")) << "a message covers the dialog";
  EXPECT_THAT(TakeErrors(), testing::ElementsAre(testing::HasSubstr("A task failed: broken")));
}

TEST_F(TestersTest, TheGameTesterRunsWithoutSignInLobbyOrLevelUps) {
  edition = "regional";  // whose sign-in is forced
  start = [this](startup::Program& started) { gameTester.emplace(started, "LanternMoor"); };
  StartProgram();
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(ArriveHome());
  // Reaching a level and asking for the lobby would each interrupt a game. Here the spin must
  // still work afterwards, with no dialog left over.
  Get<BalancesCheatApiController>().ToLevel(3);
  Get<sequencer::IActionRouter>().StartAction(
      sequencer::EventAction(sequencer::EventActionSystem::Lobby2, "", "Lobby"));
  RunFor(3);
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(Get<ui::IDialogQueueManager>().AreDialogsFinished());
  EXPECT_THAT(paths, testing::Not(testing::Contains("publisher/login")));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(TestersTest, TheGameTesterOpensASignedInProfileWithoutItsQuestsOrSaga) {
  dismissesMessages = true;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  OfferQuestCampaign();
  // Changed between two runs, so the program that starts next finds the account at this level and
  // with the quest campaign.
  ServerAccount().level = 6;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  const TaskHandle login = Get<network::ISignInFlow>().Login("test");
  ASSERT_TRUE(RunUntil([&] { return !login.IsRunning() && IsHome(); }));
  RunFor(2);
  // Quests and saga must be there in the whole program first. Otherwise their absence under the
  // tester would prove nothing.
  ASSERT_FALSE(Get<meta::QuestMetaModel>().GetQuestModels().empty());
  ASSERT_TRUE(Get<meta::SagaMap>().IsAvailable());

  start = [this](startup::Program& started) { gameTester.emplace(started, "LanternMoor"); };
  StartProgram();
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(ArriveHome());
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_TRUE(Get<network::ISignInFlow>().IsLoggedIn());
  EXPECT_THAT(Get<meta::QuestMetaModel>().GetQuestModels(), IsEmpty());
  EXPECT_FALSE(Get<meta::SagaMap>().IsAvailable());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

struct SceneLoaderTest : TestersTest {
  SceneLoaderTest() {
    // Must be set before StartProgram, which runs it; the subscriptions below need the loader that
    // it builds.
    start = [this](startup::Program& started) { loader.emplace(*engine, started); };
    StartProgram();
    RunFrame();
    subscriptions += loader->Service().loadSceneProgressSignal.AddListener([this](float p) { progress.push_back(p); });
    subscriptions += loader->Service().loadSceneCompleteSignal.AddListener([this] { ++completions; });
  }

  std::optional<SceneLoaderBootstrap> loader;
  std::vector<float> progress;
  int completions = 0;
  // Declared last and therefore destroyed first, while the loader and the values its listeners
  // write to still exist.
  Subscriptions subscriptions;
};

TEST_F(SceneLoaderTest, ThePickerNumbersTheScenesThatExistAndLoadsOneAtATime) {
  EXPECT_FALSE(FindActive("SceneLoader/Warning"));
  // Of the five entries, the picker's own scene and the one that does not exist get no button. Off
  // gets a button and number 1, so An Example is number 2. Button names drop the spaces of the
  // label.
  FindActive("SceneLoader")
      ->Require<SceneLoaderView>()
      .Populate({{"Calvet/SceneLoader", "Itself"},
                 {"Calvet/Game", "Off", false},
                 {"Calvet/Nowhere", "Missing"},
                 {"Calvet/Example", "An Example"},
                 {"Calvet/Game", "Game"}});
  EXPECT_TRUE(FindActive("SceneLoader/Warning"));
  EXPECT_FALSE(FindActive("Button:Itself") || FindActive("Button:Missing"));
  EXPECT_EQ(FindActive("Button:AnExample/Index")->Require<Text>().GetText(), "<b>2</b>");

  // Off can be tapped but loads nothing, An Example starts loading, and Game comes too late
  // because a load is under way. Hence one completion and a root that has not started.
  for (const char* button : {"Button:Off", "Button:AnExample", "Button:Game"}) ASSERT_TRUE(Tap(button));
  EXPECT_FALSE(FindActive("Scenes/Example"));
  RunFor(4);
  EXPECT_FALSE(FindActive("SceneLoader") || program->Root().IsStarted());
  EXPECT_EQ(completions, 1);
  EXPECT_TRUE(std::ranges::is_sorted(progress));
  EXPECT_EQ(progress.back(), 1);

  ASSERT_TRUE(Tap("Example/Back"));
  // This label was not among the entries given to Populate, so coming back shows the picker with
  // its own list again.
  ASSERT_TRUE(Tap("Button:Thewholegame"));
  RunFor(2);
  EXPECT_TRUE(ArriveHome());
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(SceneLoaderTest, AsOneOfSeveralScenesTheGameTesterHasNoControls) {
  game = "Belfry";
  ASSERT_TRUE(Tap("Button:Belfrywithoutcontrols"));
  RunFor(4);
  ASSERT_TRUE(FindActive("ZinthTester"));
  EXPECT_FALSE(program->Root().IsStarted()) << "the second scene is still loading";
  RunFor(2);
  // The signal fires once for each of the two scenes.
  EXPECT_EQ(completions, 2);
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  ASSERT_TRUE(ArriveHome());
  for (const char* control : {"BackButton", "Popsicle", "SpinButton"}) EXPECT_FALSE(FindActive(control)) << control;

  Force({"SmallWin"});
  // With no spin button to tap, the spin is asked for through the signal in the slot's own
  // context.
  SlotContext()->Get<slots::BasicSlotsSignals>().inputSpinSignal.Dispatch();
  RunFor(15);
  EXPECT_THAT(paths, testing::Contains(testing::StartsWith("Velkor/Belfry/spin")));
  EXPECT_TRUE(IsIn(slots::SpinState::WaitingForInput));
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

}  // namespace
}  // namespace velkor::devtools
