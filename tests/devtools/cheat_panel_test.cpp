// The panel's frame, its hot keys, the overlays, and builds without cheats.

#include "base/reflect/fields.h"
#include "devtools/cheats/developer_cheat.h"
#include "devtools/gui/event_action_executer.h"
#include "engine/gui/button.h"
#include "engine/text/text.h"
#include "framework/context.h"
#include "tests/devtools/cheat_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::devtools {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

TEST_F(CheatTest, HotKeysOpenAndCloseThePanelUnlessTheyAreTypedIntoIt) {
  // F1 alone does nothing; it needs Control.
  PressKeys({Key::F1});
  EXPECT_FALSE(IsOpen());
  PressKeys({Key::LeftControl, Key::F1});
  EXPECT_TRUE(IsOpen());
  PressKeys({Key::Keypad0});
  EXPECT_FALSE(IsOpen());
  PressKeys({Key::Backslash});
  RunFor(0.4);
  // The tap puts the cursor into a field of the panel, where the same key that closed it before is
  // now typing.
  ASSERT_TRUE(Tap("LevelTo/InputField"));
  PressKeys({Key::Keypad0});
  EXPECT_TRUE(IsOpen());
  ASSERT_TRUE(Tap("CheatPanel/Close"));
  EXPECT_FALSE(IsOpen());
}

TEST_F(CheatTest, OnAPhoneFingersOpenThePanelAndToggleTheOverlaysOnce) {
  // The platform has to change before Start, so that the program already starts as on a phone.
  start = [](startup::Program& started) {
    const_cast<DeviceInfo&>(started.GetDevice().Info()).platform = Platform::Android;
    started.Start();
  };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  const auto touch = [this](int fingers) {
    Input& input = engine->scene.System<Input>();
    // All fingers go down before the next frame, so the program sees them arrive together.
    for (int i = 0; i < fingers; ++i) input.PressFinger(i, {5, 500});
    RunFor(0.3);
    for (int i = 0; i < fingers; ++i) input.LiftFinger(i);
    RunFor(0.2);
  };
  touch(2);
  EXPECT_TRUE(FindActive("FPSCounter"));
  EXPECT_FALSE(IsOpen());
  touch(3);
  // Three fingers must not count as two as well, or this touch would have hidden the counter
  // again.
  EXPECT_TRUE(FindActive("FPSCounter"));
  EXPECT_TRUE(IsOpen());
}

TEST_F(CheatTest, ThePanelOpensAtTheTabThatWasChosenLast) {
  OpenTab("Saga");
  // The panel is cleared, not just hidden, so the chosen tab has to be remembered outside it.
  Get<ICheatManager>().ClearCheatPanel();
  Get<ICheatManager>().ShowCheatPanel();
  EXPECT_GT(FindActive("Tabs/Saga/Label")->Require<Text>().TextSize().x, 0) << "captions have a font";
  EXPECT_TRUE(FindActive("Panels/Saga"));
  EXPECT_FALSE(FindActive("Panels/General"));
}

TEST_F(CheatTest, ASlotCheatForcesOneSpinOrAllWhileItIsLocked) {
  ASSERT_TRUE(OpenSlot());
  Get<ICheatManager>().ShowCheatPanel();
  EXPECT_TRUE(FindActive("Panels/Slots")) << "the first tab in a game";
  Use("Slots", "CheatBtn_0/Button");
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(Spin());
  // Two spins but one cheat: the button works once. Requests are kept as method, path and body, so
  // the space after "/cheat" matches paths that end there.
  EXPECT_THAT(Sent("/cheat "), ElementsAre(HasSubstr("NoWin")));

  Use("Slots", "CheatBtn_1/Toggle");
  // Locking this cheat releases the one locked before, whose button can be pressed again.
  Use("Slots", "CheatBtn_0/Toggle");
  EXPECT_TRUE(FindActive("CheatBtn_1/Button")->Require<Button>().IsInteractable());
  ASSERT_TRUE(Tap("CheatPanel/Close"));
  ASSERT_TRUE(Spin());
  ASSERT_TRUE(Spin());
  // The lock outlasts the closed panel, so each of the two spins sends the cheat.
  EXPECT_THAT(Sent("/cheat "), ElementsAre(HasSubstr("NoWin"), HasSubstr("NoWin")));

  OpenTab("Slots");
  // Leaves the game while the panel is open, so its slot buttons outlive the game they belong to;
  // tapping one must not cause an error.
  PressBackKey();
  ASSERT_TRUE(RunUntil([this] { return IsHome() && !SlotContext(); }));
  ASSERT_TRUE(Tap("CheatBtn_1/Toggle")) << "its game has gone";
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(CheatTest, TheDialogTabSearchesAndStartsConfiguredActions) {
  // The test has to tap the dialog itself, so the fixture must not dismiss it first.
  dismissesMessages = false;
  OpenTab("Dialog");
  EXPECT_TRUE(FindActive("Panels/Coupon"));
  // The search ignores case and matches inside the caption, across the space: "Test dialog"
  // contains "t dia".
  FindActive("InputFieldSearch")->Require<InputText>().SetText("T DIA");
  EXPECT_FALSE(FindActive("Panels/Coupon"));
  ASSERT_TRUE(Tap("Panels/Test dialog"));
  EXPECT_FALSE(IsOpen());
  EXPECT_TRUE(Tap("TestDialog/Ok"));
}

TEST_F(CheatTest, AStepperWrapsAroundAndKeepsItsValue) {
  std::vector<int> seen;
  int applied = -1, maximum = 5;
  // The limits are functions and are asked again on use, which lets the test change the maximum
  // later. The tab is added as "Mine" but found as "MINE".
  Get<DeveloperCheat>().Add("Mine", "Step",
                            DeveloperCheatItemRangeInt{"Apply", "-", "+", "Reset", [&](int value) { applied = value; },
                                                       [] { return 0; }, [&] { return maximum; }, [] { return 12; },
                                                       [&](int value) { seen.push_back(value); }});
  for (const char* button : {"ButtonLess", "ButtonMore", "ButtonReset"}) Use("MINE", button);
  // The maximum itself is excluded, so values run from 0 to 4: one less than 0 is 4, one more than
  // 4 is 0, and the reset value 12 wraps to 12 - 2 * 5 = 2.
  EXPECT_THAT(seen, ElementsAre(4, 0, 2));
  ASSERT_TRUE(Tap("CheatPanel/Close"));
  Use("MINE", "Step/Button");
  EXPECT_EQ(applied, 2);

  // With minimum and maximum both 0 there is no value to wrap to, so the reset reports an error
  // and passes nothing on.
  maximum = 0;
  Use("MINE", "ButtonReset");
  EXPECT_EQ(seen.size(), 3);
  EXPECT_THAT(TakeErrors(), ElementsAre("There is an error on cheat button with id: Step"));
}

TEST_F(CheatTest, TheOverlaysShowFrameRateErrorsAndMemory) {
  PressKeys({Key::RightBracket});
  RunFor(0.5);
  // All four numbers agree because the frames here are equally long: 20 a second is 0.05 seconds
  // each.
  EXPECT_EQ(TextOf("FPSCounter/Text"), "20.0 FPS\n20.0 Min\n20.0 Max\n20.0 Avg");
  Logger::Get("CHEAT").Error("The moon fell.");
  ASSERT_TRUE(Tap("Reporter/Errors"));
  EXPECT_EQ(TextOf("Reporter/Errors/Text"), "1");
  ASSERT_TRUE(Tap("LogViewer/Clear"));
  Logger::Get("CHEAT").Info("It rose again.");
  RunFrame();
  EXPECT_EQ(TextOf("LogViewer/Lines/0"), "CHEAT: It rose again.");
  EXPECT_THAT(TextOf("LogViewer/Info"), HasSubstr("Game Version = 1.0.0"));
  PressKeys({Key::LeftControl, Key::F2});
  EXPECT_FALSE(FindActive("FPSCounter") || FindActive("Reporter") || FindActive("LogViewer"));

  Use("General", "Overlays/Memory");
  RunFor(5);
  // The pattern asks for at least three digits, so the count must be 100 or more.
  EXPECT_THAT(TextOf("DetectLeaks/Text"), testing::ContainsRegex("GameObjects [1-9][0-9][0-9]"));
  EXPECT_THAT(TakeLog(), HasSubstr("stopunloading Count"));
}

TEST_F(CheatTest, AnExecuterStartsItsPresetOrElseItsAction) {
  dismissesMessages = false;
  // Both rounds set the same action fields. With "None" they decide and TestDialog opens; with a
  // preset they are ignored and another dialog appears.
  for (const std::string_view preset : {"None", "Coupon"}) {
    auto& executer = engine->scene.Create("Executer", FindActive("RootContext")).AddComponent<EventActionExecuter>();
    ReadInto(Json::Object({{"EventActionPreset", preset},
                           {"System", "Dialog"},
                           {"SystemType", "LunetDialog"},
                           {"ActionId", "TestDialog"}}),
             executer);
    executer.StartAction();
    RunFor(2);
    EXPECT_TRUE(Get<ui::IDialogQueueManager>().IsDialogVisible());
    EXPECT_EQ(FindActive("TestDialog") != nullptr, preset == "None");
    // Without this, the first round's dialog could satisfy the second round's check.
    Get<ui::IDialogQueueManager>().DismissAllDialogs();
    RunFor(1);
  }
}

TEST_F(CheatTest, RepliesThatArriveAfterThePanelHasClosedStillCount) {
  // The reply takes 2 seconds, but Use waits just 0.5, so the panel closes before it arrives. The
  // 3 seconds that follow are enough for it.
  server.Misbehave({.path = "balances", .trouble = server::Trouble::Delay, .seconds = 2});
  Use("Currencies", "Chip/Zero");
  ASSERT_TRUE(Tap("CheatPanel/Close"));
  EXPECT_NE(Chips(), "0");
  RunFor(3);
  EXPECT_EQ(Chips(), "0");
  EXPECT_THAT(TakeErrors(), IsEmpty());
}

TEST_F(CheatTest, ABuildWithoutCheatsHasNoPanelAndNoHotKeys) {
  // Has to be set before the program starts, as the setting decides which services exist: below,
  // the manager itself is absent, not just its panel.
  configure = [](AppConfig& config) { config.hasCheats = false; };
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  PressKeys({Key::Keypad0});
  PressKeys({Key::RightBracket});
  EXPECT_FALSE(IsOpen() || FindActive("FPSCounter"));
  EXPECT_FALSE(program->Root().TryGet<ICheatManager>());
}

TEST(ServerCheatsTest, TheyCanBeSwitchedOff) {
  const ManualClock clock;
  const LogCapture log;
  server::GameServer with({}, clock), without({.hasCheats = false}, clock);
  // Counts a route as present unless the answer is 404 or 405. The requests carry no body or
  // login, so other errors still mean that the route is there.
  const auto exists = [](server::GameServer& server, const char* method, const char* path) {
    server::HttpRequest request;
    request.method = method;
    request.path = path;
    const int status = server.Answer(request).status;
    return status != 404 && status != 405;
  };
  for (const auto& [method, path] : {std::pair{"PUT", "balances"},
                                     {"POST", "balances/CheatToLevel"},
                                     {"DELETE", "reset/device"},
                                     {"POST", "Velkor/OwlHours/cheat"},
                                     {"POST", "hourlybonus/cheatforcehourlybonusready"},
                                     {"POST", "consumables/cheat"},
                                     {"POST", "control/behave"}}) {
    EXPECT_TRUE(exists(with, method, path)) << path;
    EXPECT_FALSE(exists(without, method, path)) << path;
  }
  // Plain reading still works, so the server without cheats isn't simply refusing everything.
  EXPECT_TRUE(exists(without, "GET", "balances"));
}

}  // namespace
}  // namespace velkor::devtools
