/*
 * Opens and closes the main menu by taps in the running client and checks what each tap reaches.
 * The fixture itself stands in for the daily gift: `isOffered` decides whether the menu has that
 * entry, and `prepares` counts how often a new day made the client prepare it.
 */
#include "devtools/automation/touch_point.h"
#include "engine/input/box_collider.h"
#include "engine/input/input.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "meta/menu/menu_alerts.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/hud_fixture.h"
#include "tests/support/test_context.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::meta {
namespace {

struct MainMenuTest : HudTest, IDailyGift {
  MainMenuTest() {
    dismissesMessages = false;
    // Noon on the last day of March, so 24 hours later the day of the month drops from 31 to 1. A
    // test for a larger day number would miss that change.
    clock.SetUtcNow(DateTime(2024, 3, 31, 12, 0, 0, DateTimeKind::Utc));
    bind = [this](TestModule& module) {
      module.Rebind<IDailyGift>().To(static_cast<IDailyGift&>(*this)).CrossContext();
    };
  }
  bool IsOffered() const override { return isOffered; }
  bool IsAvailableToday() const override { return isOffered; }
  void Prepare() override { ++prepares; }
  // Lets half a second pass before it looks, so an opening or closing that has just begun can
  // finish. Calling it therefore moves the program's time on.
  bool IsOpen() {
    RunFor(0.5);
    return FindActive("MainMenu/Slider");
  }

  bool isOffered = false;
  int prepares = 0;
};

TEST_F(MainMenuTest, ClosesByItsButtonByATouchOutsideAndByAnEntry) {
  // Settings comes last because its dialog stays open and is checked after the loop. The store has
  // to be closed again, or it would cover the next round's taps.
  for (const char* target : {"MenuButton", "ChipMeter", "MainMenu/Settings"}) {
    ASSERT_TRUE(Tap("MenuButton"));
    ASSERT_TRUE(IsOpen());
    ASSERT_TRUE(Tap(target));
    EXPECT_FALSE(IsOpen()) << target;
    // Compares the text; two `const char*` would be compared by address.
    if (target == std::string_view("ChipMeter")) {  // which opens the store
      RunFor(2);
      ASSERT_TRUE(Tap("StoreDialog/NP-closeButton"));
      RunFor(1);
    }
  }
  EXPECT_TRUE(FindActive("SettingsDialog"));
}

TEST_F(MainMenuTest, ATapWhileItClosesDoesNothingAndOpensNothingBehindIt) {
  StopProgram();
  // Closing has to take time here, so the program is started again with its animations on.
  skipsAnimations = false;
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(IsOpen());
  // Found while the menu is still open, since the entry may no longer be active once the closing
  // tap has been made.
  const Vector2 settings = devtools::FindTouchPoint(engine->scene, *FindActive("MainMenu/Settings"));
  ASSERT_TRUE(Tap("MenuButton", 0));
  auto& input = engine->scene.System<Input>();
  input.PressFinger(0, settings);
  const auto hit = Get<ui::RaycastManager>().Raycast(settings);
  EXPECT_TRUE(hit && hit->collider->Object().IsBelow(*FindActive("MainMenu"))) << "a game would open";
  RunFrame();
  input.LiftFinger(0);
  RunFor(2);
  EXPECT_TRUE(IsHome());
  EXPECT_FALSE(FindActive("SettingsDialog"));
}

TEST_F(MainMenuTest, TheInboxOpensAlsoWhenTheLobbysPromptToReadItWaitsForTheMenu) {
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(IsOpen());
  sequencer::EventAction prompt(sequencer::EventActionSystem::Inbox);
  // Marks the prompt as the lobby's own and not the player's wish, so it waits behind the open
  // menu. The tap on the entry must not be stuck behind it.
  prompt.isUnasked = true;
  Get<sequencer::IActionRouter>().StartAction(prompt);
  RunFor(1);
  EXPECT_FALSE(FindActive("InboxDialog"));
  ASSERT_TRUE(Tap("MainMenu/Inbox"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("InboxDialog"); }, 3));
}

TEST_F(MainMenuTest, ATapBeforeItIsShownOpensItThen) {
  GameObject& menu = *FindActive("MainMenu");
  menu.SetActive(false);
  ASSERT_TRUE(Tap("MenuButton"));
  menu.SetActive(true);
  EXPECT_TRUE(IsOpen());
  ASSERT_TRUE(Tap("MainMenu/Settings"));
  RunFor(1);
  ASSERT_TRUE(Tap("SettingsDialog/NP-closeButton"));
  RunFor(1);
  ASSERT_TRUE(Tap("MenuButton"));
  // A menu that was open comes back closed after it is hidden, unlike the first half of the test,
  // where a tap made while it was hidden opens it later.
  menu.SetActive(false);
  menu.SetActive(true);
  EXPECT_FALSE(IsOpen());
}

TEST_F(MainMenuTest, AnEntryAndItsBadgeComeWithTheirFeature) {
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(IsOpen());
  EXPECT_FALSE(FindActive("MainMenu/DailyGift") || FindActive("MenuButton/AlertBadge"));
  // Closes the menu, so that the next tap on its button opens it again.
  PressBackKey();

  isOffered = true;
  Get<EventManager>().pellaqAwardsAvailableChanged.Dispatch();
  ASSERT_TRUE(Tap("MenuButton"));
  ASSERT_TRUE(IsOpen());
  EXPECT_TRUE(FindActive("DailyGift/AlertBadge") && FindActive("MenuButton/AlertBadge"));
}

TEST_F(MainMenuTest, TheFirstOfAMonthIsANewDay) {
  RunFor(6);
  EXPECT_EQ(prepares, 0);
  clock.SetUtcNow(clock.UtcNow() + std::chrono::hours(24));
  RunFor(12);
  EXPECT_EQ(prepares, 0) << "the server's clock counts";
  Get<ServerTime>().SetServerTime(clock.UtcNow());
  // The same 12 seconds brought nothing while the device's clock alone had moved, so the server's
  // time makes the difference, not the length of the wait.
  RunFor(12);
  EXPECT_EQ(prepares, 1);
}

}  // namespace
}  // namespace velkor::meta
