/*
 * Checks the meters beside the reels, from the spin that feeds them to the icons, wedges and
 * tooltips they show. Spins go through the server, whose account keeps the counts over a restart,
 * while some tests call an accumulator directly to reach states that a spin gives rarely. Gains
 * are played one after another as tasks, so a test waits for a task or lets time pass before it
 * reads what is shown. Expected loyalty numbers are computed from the server's own rules, so they
 * follow the content.
 */
#include "engine/draw/line_renderer.h"
#include "engine/scene/scene.h"
#include "framework/event_manager.h"
#include "games/slots/sidebar/accumulator_coin.h"
#include "games/slots/sidebar/game_sidebar_controller.h"
#include "games/slots/sidebar/loyalty_bar_accumulator.h"
#include "games/slots/sidebar/loyalty_unavailable_tooltip.h"
#include "games/slots/sidebar/text_icon_accumulator.h"
#include "meta/menu/menu_alerts.h"
#include "player/player_progress_manager.h"
#include "tests/support/edited_documents.h"
#include "tests/support/slot_fixture.h"
#include "ui/effects/line_builders.h"
#include "ui/effects/status_meter.h"

namespace velkor::slots {
namespace {

struct SidebarTest : SlotTest {
  SidebarTest() { frameTime = std::chrono::milliseconds(50); }

  template <class T>
  T& Item() {
    // The item must exist, because the pointer is used unchecked. The test of a missing item asks
    // the controller itself.
    return *InSlot<GameSidebarController>().GetSideItem<T>();
  }
  TextIconAccumulator& Moths() { return Item<TextIconAccumulator>(); }
  LoyaltyBarAccumulator& Loyalty() { return Item<LoyaltyBarAccumulator>(); }
  static float Degrees(const BaseAccumulator& accumulator) {
    return accumulator.Object().GetComponentInChildren<ui::SpriteWheelWedge>(true)->Angle();
  }
  int FilledIcons() {
    return static_cast<int>(
        std::ranges::count_if(Moths().Object().GetComponentsInChildren<CountIcon>(true), &CountIcon::IsFilled));
  }

  const Json rules = server.GetWorld().ReadRules("LoyaltyMeter");
};

TEST_F(SidebarTest, AMothFliesIntoTheMeterWhichKeepsItsCountOverARestart) {
  ASSERT_TRUE(OpenSlot());
  Force({"Moth"});
  ASSERT_TRUE(Tap("SpinButton"));
  ASSERT_TRUE(RunUntil([&] { return FindActive("Doober") != nullptr; }));
  // The flying object has to be gone by the time the tray is open, which the next line checks.
  ASSERT_TRUE(RunUntil([&] { return Moths().IsTrayOpen(); }));
  EXPECT_FALSE(FindActive("Doober"));
  ASSERT_TRUE(WaitFor(SpinState::WaitingForInput));
  EXPECT_FALSE(Moths().IsTrayOpen());
  EXPECT_EQ(FilledIcons(), 2);

  // The program goes and the server stays, so the two icons shown next come from the account.
  program.reset();
  ASSERT_TRUE(OpenSlot());
  EXPECT_EQ(FilledIcons(), 2);
  // Two of five icons are filled, which gives 0.4 of 84 degrees, or 33.6.
  EXPECT_NEAR(Degrees(Moths()), 0.4 * 84, 0.01);
  EXPECT_THAT(TakeErrors(), testing::IsEmpty());
}

TEST_F(SidebarTest, GainsQueueUpStopAtTheTotalAndSurviveHiding) {
  ASSERT_TRUE(OpenSlot());
  RunFor(1);
  Moths().Accumulate(2);
  // Added while the first gain still plays, so it waits and the current count remains 2. Together
  // they would make 11, but the meter stops at its total of 5.
  const TaskHandle second = Moths().Accumulate(9);
  EXPECT_EQ(Moths().CurrentAccumulation(), 2);
  ASSERT_TRUE(RunUntil([&] { return !second.IsRunning(); }));
  EXPECT_EQ(FilledIcons(), 5);
  EXPECT_NEAR(Degrees(Moths()), 78.12, 0.01);

  Moths().SetAccumulation(0);
  Moths().Accumulate(1);
  // Hiding the object interrupts the gain that is playing. It must still count, and the queue must
  // not wait for it for ever: 1 + 1 fills two icons.
  Moths().Object().SetActive(false);
  Moths().Object().SetActive(true);
  const TaskHandle afterHiding = Moths().Accumulate(1);
  ASSERT_TRUE(RunUntil([&] { return !afterHiding.IsRunning(); }, 10));
  EXPECT_EQ(FilledIcons(), 2);
}

TEST_F(SidebarTest, ATapOpensTheTrayASpinClosesItAndALockedOneShowsTheCountdown) {
  ASSERT_TRUE(OpenSlot());
  ASSERT_TRUE(Tap("LoyaltyAccumulator"));
  RunFor(0.5);
  EXPECT_TRUE(Loyalty().IsTrayOpen());
  EXPECT_EQ(TextOf("LoyaltyAccumulator/AccumBar/Accum_desc_text"),
            fmt::format("A full bar pays {} loyalty points", rules["LoyaltyPerBar"].ToText()));
  Force({"NoWin"});
  ASSERT_TRUE(Spin());
  EXPECT_FALSE(Loyalty().IsTrayOpen());
  EXPECT_FLOAT_EQ(Loyalty().Object().GetComponentInChildren<AccumulatorCoin>()->CoinFill(),
                  1.f / static_cast<float>(rules["SpinsPerCoin"].AsInt()));

  // Built by hand with nothing but the rollover set. The tray opens by itself to show the change,
  // and from then on a tap no longer opens it.
  network::LoyaltyAccumulator full;
  full.fishbowlRolledOver = true;
  Loyalty().HandleLoyaltyAccumulation(full, false);
  EXPECT_TRUE(RunUntil([&] { return Loyalty().IsTrayOpen(); }, 4)) << "the change is shown first";
  RunFor(4);
  ASSERT_TRUE(Tap("LoyaltyAccumulator"));
  RunFor(0.5);
  EXPECT_FALSE(Loyalty().IsTrayOpen());
  // The countdown is to the next daily gift, so a tap shows it only once today's is gone.
  EXPECT_EQ(FindActive("Tooltip/Timer") == nullptr, Get<meta::IDailyGift>().IsAvailableToday());
  // Shown directly for 4 seconds, so the format of the countdown is checked whether or not today's
  // gift is still there.
  Loyalty().Object().Require<LoyaltyUnavailableTooltip>("Tooltip").Show(4);
  RunFor(0.5);
  EXPECT_THAT(TextOf("Tooltip/Timer"), testing::MatchesRegex("[0-9]{2}:[0-9]{2}:[0-9]{2}"));
  RunFor(5);
  EXPECT_FALSE(FindActive("Tooltip/Timer"));
}

TEST_F(SidebarTest, AFullLoyaltyBarSendsItsPointsToTheHud) {
  ASSERT_TRUE(OpenSlot());
  auto& player = Get<player::PlayerProgressManager>();
  // One spin short of a full bar: with 10 spins per coin and 5 coins per bar it would be 49. The
  // first spin fills the bar, and the second shows that it pays just once.
  server.GetWorld().accounts.Find(player.AccountId())->areas["LoyaltyMeter"] =
      Json::Object({{"Spins", rules["SpinsPerCoin"].AsInt() * rules["CoinsPerBar"].AsInt() - 1}});
  int flights = 0, refreshes = 0;
  auto& events = Get<EventManager>();
  const Subscription flying = events.loyaltyDooberFlyCompleteSignal.AddListener([&] { ++flights; });
  const Decimal before = player.LoyaltyBalance();
  for (int spin = 0; spin < 2; ++spin) {
    Force({"NoWin"});
    ASSERT_TRUE(Spin());
  }
  RunFor(8);
  EXPECT_EQ(flights, 1);
  EXPECT_EQ(player.LoyaltyBalance(), before + rules["LoyaltyPerBar"].AsDecimal());

  // Nothing flies without a full coin, so the meter is told directly.
  const Subscription refreshing =
      events.updateCurrencyDisplaySignal.AddListener([&](network::MetaCurrencyTypes currency, auto...) {
        // The comparison adds 1 for loyalty and 0 for other currencies.
        refreshes += currency == network::MetaCurrencyTypes::Loyalty;
      });
  network::LoyaltyAccumulator onlyTheBar;
  onlyTheBar.loyaltyAwarded = 50;
  Loyalty().HandleLoyaltyAccumulation(onlyTheBar, true);
  EXPECT_EQ(refreshes, 1);
}

TEST_F(SidebarTest, AStatusMeterReportsItsFillAndTakesTheColourOfItsStatus) {
  ASSERT_TRUE(OpenSlot());
  GameObject& object = engine->scene.Create("Meter", &Moths().Object());
  GameObject& fill = engine->scene.Create("MeterFill", &object);
  fill.AddComponent<LineRenderer>();
  const auto& wedge = fill.AddComponent<ui::SpriteWheelWedge>();
  auto& meter = object.AddComponent<ui::StatusMeter>();
  // A status reaches up to and including its number: 25 percent is still "Low", 50 is "Middle" and
  // 100 is "High".
  meter.statusList = {{"Low", {1, 0, 0, 1}, 25}, {"Middle", {0, 1, 0, 1}, 60}, {"High", {0, 0, 1, 1}, 100}};
  // Starts at a value that no fill reports, so a missing report at 0 percent is noticed.
  int reported = -1;
  const Subscription listening = meter.ProgressChanged().AddListener([&](int percent) { reported = percent; });

  for (const auto& [percent, status] : {std::pair{0, 0}, {25, 0}, {50, 1}, {100, 2}}) {
    meter.SetFill(static_cast<float>(percent) / 100);
    EXPECT_EQ(reported, percent);
    EXPECT_EQ(meter.CurrentStatus(), status);
    EXPECT_EQ(wedge.GetColor(), meter.statusList[status].color);
  }
}

TEST_F(SidebarTest, AnAccumulatorWithoutItsRoundelIsLeftOut) {
  EditedDocuments documents(*this);
  // The accumulator now names an object that doesn't exist. It is left out of the sidebar, and a
  // spin that would feed it must still finish.
  documents.EditText("LanternMoor", "Accumulator/Roundel", "Accumulator/Missing");
  bind = [&](TestModule& module) { documents.Bind(module); };
  ASSERT_TRUE(OpenSlot());
  EXPECT_FALSE(InSlot<GameSidebarController>().GetSideItem<TextIconAccumulator>());
  Force({"Moth"});
  EXPECT_TRUE(Spin());
  // The missing object is expected to be logged, so these errors are taken and dropped.
  TakeErrors();
  // Stopped here because the program uses the edited documents, which end with this function.
  StopProgram();
}

}  // namespace
}  // namespace velkor::slots
