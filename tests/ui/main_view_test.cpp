/*
 * Runs the whole program and checks the hud around the home screen: the layout of the meters, what
 * a tap on them opens, the back key and the side items. The tests feed it server replies, window
 * sizes, taps and key presses, let time pass, and then look up active objects by name. Several of
 * them turn off the dismissing of messages, because the dialogs themselves are what they examine.
 */
#include "base/files.h"
#include "engine/device/device.h"
#include "engine/draw/drawing.h"
#include "engine/draw/graphics.h"
#include "engine/draw/sprite_renderer.h"
#include "framework/event_manager.h"
#include "tests/support/edited_documents.h"
#include "tests/support/hud_fixture.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/hud/i_main_view.h"
#include "ui/hud/meta_sidebar_controller.h"
#include "ui/navigation/i_main_controller.h"
#include "ui/rendered_bounds.h"
#include "ui/view_locker_manager.h"

namespace velkor::ui {
namespace {

using MainViewTest = HudTest;

TEST_F(MainViewTest, ItemsStayOnTheScreenAndApartWhileTheWindowIsResized) {
  FindActive("MenuButton/AlertBadge")->Destroy();  // its glow may reach beyond
  // Three pairs of portrait and landscape, so that the layout is recomputed for very narrow, very
  // wide and nearly square windows within one run.
  for (const Screen screen : {Screen{720, 1280}, {1280, 720}, {1080, 2340}, {2340, 1080}, {1024, 768}, {768, 1024}}) {
    const std::unique_ptr<Graphics> window = MakeNullGraphics(screen);
    engine->scene.System<Drawing>().SetGraphics(window.get());
    engine->frames.RunFor(0.05);
    // The window is destroyed at the end of this pass, so the drawing system has to let go of it
    // first.
    engine->scene.System<Drawing>().SetGraphics(nullptr);
    std::vector<Rectangle> taken;
    for (const char* name : {"ChipMeter", "PremiumMeter", "LoyaltyMeter", "VipMeter", "MenuButton"}) {
      SCOPED_TRACE(fmt::format("{} at {} x {}", name, screen.width, screen.height));
      const GameObject& item = *FindActive(name);
      const Bounds bounds = RenderedBounds(item);
      const auto area =
          Rectangle::FromCorners(item.ToWorld().Point(bounds.low).XY(), item.ToWorld().Point(bounds.high).XY());
      // The origin lies in the middle of the screen: the left and right edges may each be at most
      // half the width away from it.
      EXPECT_LE(std::max(-area.x, area.Right()), screen.Size().x / 2);
      EXPECT_LE(area.Top(), screen.Size().y / 2);
      // Keeps the items in a strip 360 units high along the upper edge.
      EXPECT_GE(area.y, screen.Size().y / 2 - 360);
      for (const Rectangle& other : taken) EXPECT_FALSE(area.Overlaps(other));
      taken.push_back(area);
    }
  }
}

TEST_F(MainViewTest, NothingLeadsToAStoreThatIsNotConfigured) {
  EditedDocuments documents(*this);
  documents.edited["EventActionPresets"] = Json::Parse(ReadFile("content/documents/EventActionPresets.json").value());
  bind = [&documents](TestModule& module) { documents.Bind(module); };
  // Declared after the documents and so destroyed before them: the program stops while the
  // documents that its bindings refer to still exist.
  const Subscription stop([this] { StopProgram(); });
  StartProgram();
  ASSERT_TRUE(ArriveHome());
  // Throws away the lines logged during startup, so that the check at the end covers the tap
  // alone.
  log.Take();

  EXPECT_FALSE(FindActive("StoreButton"));
  ASSERT_TRUE(Tap("ChipMeter"));
  RunFor(1);
  EXPECT_TRUE(IsHome());
  EXPECT_THAT(log.Take(), testing::Each(testing::Field(&LogCapture::Line::level, testing::Lt(LogLevel::Error))));
}

TEST_F(MainViewTest, TheLevelMeterShowsAndExplainsTheProgressUnlessTheScreenIsLocked) {
  dismissesMessages = false;
  // Takes the level of the last bet tier, so that the level after the player's own unlocks a bet
  // that the dialog can show.
  const int next = server.GetWorld().levels.betTiers.back().level;
  // The player has 40 of 160 points, a quarter of the way. The award is larger than a 32-bit
  // integer and has a fraction, which the dialog must cut off: 3000000000.5 becomes 3,000,000,000.
  Receive(fmt::format(
      R"({{"Balances": {{"Level": {0}, "LevelIndexPoint": 40}}, "NextLevelInfo": {{"Level": {1}}},
        "LevelUpEvent": {{"Level": {0}, "LevelIndexPointTotal": 160, "CreditsAwardedForCompletion": 3000000000.5}}}})",
      next - 1, next));
  RunFor(2);
  EXPECT_EQ(TextOf("VipMeter/LevelText"), std::to_string(next - 1));
  // The fill is 26 units wide when empty and grows by 180: a quarter gives 26 + 45 = 71.
  EXPECT_FLOAT_EQ(FindActive("VipMeter/Fill")->GetComponent<SpriteRenderer>()->Size().x, 26 + 180 * 0.25f);

  Subscription lock = Get<ViewLockerManager>().Lock(LockerResponsible::SlotGame);
  // Whether the tap lands does not matter here; what counts is that no dialog comes up.
  static_cast<void>(Tap("VipMeter", 1));
  RunFor(1);
  EXPECT_FALSE(FindActive("LevelUpEducationDialog"));

  lock.End();
  ASSERT_TRUE(Tap("VipMeter"));
  RunFor(1);
  EXPECT_EQ(TextOf("CornerVIPIcon/LevelText"), std::to_string(next)) << "beside the bet that it unlocks";
  // The dialog states what is still missing, 100 - 25 percent, while the meter shows what has been
  // gained.
  EXPECT_THAT(TextOf("XPToLevelText"), testing::StartsWith("75%"));
  EXPECT_EQ(TextOf("ChipAmountText"), "3,000,000,000");
  EXPECT_FALSE(FindActive("PremiumAward"));
}

TEST_F(MainViewTest, TheBackKeyClosesTheDialogThenTheMenuAndThenOffersToQuit) {
  dismissesMessages = false;
  bool hasQuit = false;
  const Subscription quitting = Get<Device>().Quitting().AddListener([&] { hasQuit = true; });
  ASSERT_TRUE(Tap("LoyaltyMeter"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("RewardEducationDialog"); }));
  // Gives the dialog time to open before the key is pressed; the menu and the quit dialog below
  // get the same second.
  RunFor(1);
  PressBackKey();
  ASSERT_TRUE(RunUntil([this] { return IsHome(); }, 2));

  ASSERT_TRUE(Tap("MenuButton"));
  RunFor(1);
  PressBackKey();
  EXPECT_FALSE(FindActive("MainMenu/Slider"));
  EXPECT_TRUE(IsHome());

  // With neither dialog nor menu open, the key brings up the offer to quit. A second press closes
  // the offer without quitting.
  PressBackKey();
  ASSERT_TRUE(RunUntil([this] { return !IsHome(); }, 2));
  RunFor(1);
  PressBackKey();
  EXPECT_TRUE(RunUntil([this] { return IsHome(); }, 2));
  EXPECT_FALSE(hasQuit);

  // Opens the offer again, and this time confirms it.
  PressBackKey();
  ASSERT_TRUE(Tap("Ok"));
  EXPECT_TRUE(RunUntil([&] { return hasQuit; }, 2));
}

TEST_F(MainViewTest, TheBackKeyTriesAgainOnTheLoadingScreen) {
  dismissesMessages = false;
  server.Misbehave({.path = "initial", .trouble = server::Trouble::Status, .times = 0, .status = 503});
  Get<EventManager>().restartAppWithStartup.Dispatch();
  ASSERT_TRUE(RunUntil([this] { return !Get<IDialogQueueManager>().AreDialogsFinished(); }, 60));
  RunFor(1);
  // The dialog must stand on the loading screen, with the transition still unfinished, or the key
  // press would test something else.
  ASSERT_TRUE(Get<IMainController>().IsTransitioning());
  // The server recovers before the key is pressed, so that the new attempt can reach home.
  server.Behave();
  PressBackKey();
  EXPECT_TRUE(RunUntil([this] { return IsHome(); }, 20));
}

TEST_F(MainViewTest, SideItemsStackDownTheRightEdge) {
  GameObject& game = engine->scene.Create("Game", &Get<IMainController>().GetSubview()->Object());
  auto& sidebar = game.AddComponent<MetaSidebarController>();
  sidebar.Initialize(*Get<IMainController>().GetSubview());
  const auto make = [&] { return &engine->scene.Create("", &game); };
  const GameObject& fixed = sidebar.AddSideItemToIndex(make(), 2, "Boosters");
  const GameObject& next = sidebar.AddSideItem(make(), "Quest");
  const GameObject& top = sidebar.AddTopItem(make(), "Jackpot");
  RunFor(0.5);
  // The item with a fixed index shows at once; the other two wait for ShowSideBar.
  EXPECT_TRUE(fixed.IsActive());
  EXPECT_FALSE(next.IsActive() || top.IsActive());

  sidebar.ShowSideBar(true);
  RunFor(0.5);
  EXPECT_EQ(fixed.LocalPosition(), Vector3(-140, -955, -150));
  // The item added without an index takes a place 300 units above the one fixed at index 2, since
  // -655 - (-955) = 300.
  EXPECT_EQ(next.LocalPosition(), Vector3(-140, -655, -150));
  EXPECT_EQ(top.LocalPosition(), Vector3(0, -227, -10));
}

}  // namespace
}  // namespace velkor::ui
