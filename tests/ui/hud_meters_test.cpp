/*
 * Checks that the HUD meters show a gain at the right time and end at the server's balances. Two
 * numbers matter: the client's balance, which changes when a reply arrives, and the meter's text,
 * which follows when a flight or claim delivers the amount, or by itself after a while. Tests
 * delay or replace server replies, open dialogs or restart the program in between, and take view
 * locks to keep a meter from catching up. The last test uses a bare host instead of the whole
 * program.
 */
#include "ui/hud/hud_meters.h"

#include "base/containers/collections.h"
#include "base/text/number_format.h"
#include "engine/animation/particle_system.h"
#include "framework/event_manager.h"
#include "network/startup_api_controller.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"
#include "sequencer/routing/event_action.h"
#include "sequencer/routing/i_action_router.h"
#include "tests/support/element_host.h"
#include "tests/support/hud_fixture.h"
#include "ui/client_config_loader.h"
#include "ui/dialogs/dialog_waits.h"
#include "ui/dialogs/i_dialog_queue_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/hud/currency_claimer.h"
#include "ui/hud/currency_fly.h"
#include "ui/hud/hud_currencies.h"
#include "ui/hud/i_main_view.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/roll_up_text_field.h"

namespace velkor::ui {
namespace {

using enum network::MetaCurrencyTypes;

Task<> CoFetchState(network::StartupApiController& api) { co_await api.CoStartup(); }

struct MetersTest : HudTest {
  IMainView& Hud() { return Get<IMainView>(); }
  CurrencyFly& Flights() { return Get<CurrencyFly>(); }
  /// Chips that the balance has and the meter doesn't show yet.
  Decimal Gain() {
    // Waits up to one second for the bonus to reach the client. Should it not arrive, the
    // expectation fails and the result is 0.
    const Decimal before = ClientChips();
    CollectHourlyBonus();
    EXPECT_TRUE(RunUntil([&] { return ClientChips() > before; }, 1));
    return ClientChips() - before;
  }
  void RedeemCoupon(std::string code) {
    sequencer::EventAction action;
    action.system = sequencer::EventActionSystem::Coupon;
    Get<sequencer::IActionRouter>().StartAction(action.WithActionId(std::move(code)));
  }
};

TEST_F(MetersTest, AGameKeepsItsWinOffTheMeterUntilItClaimsIt) {
  // While the game holds this lock, the claim stays open: 23 s after the gain the meter still
  // shows the old amount, and it moves only when the claim ends. Without a lock, as in
  // AClaimThatIsNeverRedeemedIsGivenUp, the claim lapses.
  const Subscription spin = Get<ViewLockerManager>().Lock(LockerResponsible::SlotGame);
  const Decimal win = Gain();
  RunFor(3);
  Subscription claim = Get<ICurrencyClaimer>().Claim(network::MetaCurrencyTypes::Chips, win);
  RunFor(20);
  EXPECT_EQ(Chips(), "1,000,000");
  claim.End();
  RunFor(2);
  EXPECT_EQ(Chips(), FormatNumber(1'000'000 + win));
}

TEST_F(MetersTest, PlayingASlotNeverShowsAWinEarlyAndEndsAtTheServersBalances) {
  ASSERT_TRUE(OpenSlot());
  Force({"BigWin"});
  ASSERT_TRUE(Tap("SpinButton"));
  RunFor(1);
  const TaskHandle fetching = Get<CoroutineRunner>().Start(CoFetchState(Get<network::StartupApiController>()));
  RunFor(1);
  EXPECT_FALSE(fetching.IsRunning());
  // The client's balance already includes the win, yet the meter must show only what the spin has
  // cost: 1,000,000 less 1,000 is 999,000.
  EXPECT_GT(ClientChips(), 1'000'000);
  EXPECT_EQ(Chips(), "999,000");
  ASSERT_TRUE(WaitFor(slots::SpinState::WaitingForInput));
  EXPECT_TRUE(MetersReachTheServersBalances());

  Force({"FreeSpins"});
  ASSERT_TRUE(Spin(600));
  EXPECT_TRUE(MetersReachTheServersBalances());

  // How many wins a level takes isn't fixed here, so spins repeat until the level changes, 20 at
  // most.
  for (int spin = 0; spin < 20 && TextOf("VipMeter/LevelText") == "1"; ++spin) {
    Force({"SmallWin"});
    ASSERT_TRUE(Spin());
  }
  EXPECT_EQ(TextOf("VipMeter/LevelText"), "2");
  ASSERT_TRUE(LeaveSlot());  // while the win rolls up, and before the level's awards have
  EXPECT_TRUE(MetersReachTheServersBalances());
  EXPECT_NE(TextOf("LoyaltyMeter/Text"), "0");
}

TEST_F(MetersTest, EachFlightBringsItsOwnAmountWhenItsTokensArrive) {
  const Subscription dialog = Get<ViewLockerManager>().Lock(LockerResponsible::Dialog);
  // ResetMeters puts 900 on the meter. The second reply raises the balance to 1000, but under the
  // lock the meter stays at 900.
  Receive(R"({"Balances": {"Credits": 1000000, "Loyalty": 900}})");
  Hud().ResetMeters();
  Receive(R"({"Balances": {"Credits": 1000000, "Loyalty": 1000}})");
  const auto& counter = *FindActive("LoyaltyMeter/Text")->GetComponent<RollUpTextField>();
  Flights().Fly(Loyalty, 30, {-600, -400, 0});
  RunFor(0.2);
  Flights().Fly(Loyalty, 50, {0, 0, 0});
  EXPECT_EQ(counter.GetRollupTarget(), 900);
  RunFor(1.5);  // less than the tokens' life
  // Both amounts have arrived: 900 + 30 + 50 = 980. No flight brings the other 20 of the balance,
  // so they stay off the meter.
  EXPECT_EQ(counter.GetRollupTarget(), 980);
  RunFor(3);
  EXPECT_EQ(TextOf("LoyaltyMeter/Text"), "980");
}

TEST_F(MetersTest, ADialogCoversTheTokensThatFlewBeforeIt) {
  dismissesMessages = false;
  const auto fly = [this]() -> ParticleSystem& {
    Flights().Fly(network::MetaCurrencyTypes::Chips, 7'000, {});
    return FindActive("Doober")->Require<ParticleSystem>();
  };
  const ParticleSystem& tokens = fly();
  EXPECT_GT(tokens.GetSortingLayer(), SortingLayer::Dialog);
  GenericDialog dialog;
  dialog.ok = "Yes";
  Get<ILegacyDialogFactory>().ShowDialog(DialogPriority::DEFAULT, dialog);
  ASSERT_TRUE(RunUntil([this] { return FindActive("Ok"); }, 1));
  // Tokens already in flight drop below the dialog, while a flight begun with the dialog open goes
  // above it. The 3 s let the first tokens go, since FindActive looks only for the name and must
  // find the new ones.
  EXPECT_LT(tokens.GetSortingLayer(), SortingLayer::Dialog);
  RunFor(3);
  EXPECT_GT(fly().GetSortingLayer(), SortingLayer::Dialog);
}

TEST_F(MetersTest, AGainThatNobodyPresentsRollsInByItself) {
  Gain();
  EXPECT_TRUE(MetersReachTheServersBalances());
}

TEST_F(MetersTest, AClaimThatIsNeverRedeemedIsGivenUp) {
  const Subscription claim = Hud().Claim(network::MetaCurrencyTypes::Chips, Gain());
  RunFor(3);
  EXPECT_EQ(Chips(), "1,000,000");
  EXPECT_TRUE(MetersReachTheServersBalances(10));
}

TEST_F(MetersTest, AClaimThatIsBookedLateDoesNotCountTwice) {
  const Decimal gain = Gain();
  RunFor(3);
  // By now the gain has rolled in by itself, so the flight brings nothing new. The wait has to
  // fail: a change of the text within 5 s would mean that the gain was added again.
  Flights().Fly(network::MetaCurrencyTypes::Chips, gain, {});
  EXPECT_FALSE(RunUntil([&] { return Chips() != FormatNumber(1'000'000 + gain); }, 5));
}

TEST_F(MetersTest, RepliesOutOfOrderLeaveTheServersBalances) {
  // The server books the bonus at once and only its reply is late, so the coupon's reply overtakes
  // it. The older reply must not undo the coupon when it arrives.
  server.Misbehave({.path = "hourlybonus", .trouble = server::Trouble::Delay, .seconds = 3});
  CollectHourlyBonus();
  RunFor(0.5);
  const Decimal withBonus = ServerChips();
  EXPECT_GT(withBonus, ClientChips());
  RedeemCoupon("HEATHER");
  RunFor(1);
  ASSERT_TRUE(Tap("CurrencyAwardsDialog/Ok"));
  EXPECT_TRUE(MetersReachTheServersBalances(8));
  EXPECT_GT(ServerChips(), withBonus);
}

TEST_F(MetersTest, AStateFromBeforeAGainLeavesTheServersBalances) {
  // The state is requested before the bonus and arrives after it, and must not set the meters
  // back.
  server.Misbehave({.path = "initial", .trouble = server::Trouble::Delay, .seconds = 3});
  const TaskHandle fetching = Get<CoroutineRunner>().Start(CoFetchState(Get<network::StartupApiController>()));
  RunFor(0.5);
  CollectHourlyBonus();
  EXPECT_TRUE(RunUntil([&fetching] { return !fetching.IsRunning(); }, 8));
  EXPECT_TRUE(MetersReachTheServersBalances(3));
}

TEST_F(MetersTest, AnAwardWhoseDialogIsNeverShownArrivesAnyway) {
  dismissesMessages = false;
  // The open message keeps the award's dialog waiting in the queue. Dismissing all dialogs removes
  // it unseen, and the amount then goes to the meter.
  ShowMessage(program->Root(), DialogPriority::ERROR, "TERMS/TITLE", "TERMS/MESSAGE");
  RedeemCoupon("MOONHOARD");
  RunFor(5);
  EXPECT_EQ(Chips(), "1,000,000");
  Get<IDialogQueueManager>().DismissAllDialogs();
  EXPECT_TRUE(MetersReachTheServersBalances());
  // Matching the server's balance would prove little if the coupon had paid nothing, so the change
  // is checked too.
  EXPECT_NE(Chips(), "1,000,000");
}

TEST_F(MetersTest, ARestartDuringAFlightLeavesTheServersBalances) {
  Flights().Fly(network::MetaCurrencyTypes::Chips, Gain(), {});
  // No frame has run since the flight began, so the restart cuts it off before its tokens land.
  Get<EventManager>().restartAppWithStartup.Dispatch();
  ASSERT_TRUE(ArriveHome());
  EXPECT_TRUE(MetersReachTheServersBalances());
}

TEST_F(MetersTest, ABalanceRefreshShowsAtOnceAndWhatItLeavesOutIsNothing) {
  Receive(R"({"Balances": {"Credits": 5, "Premium": 9}})");
  Hud().ResetMeters();
  // Status 200 is used here to replace the reply's body. It has no Premium, which must then go
  // from 9 to 0 instead of keeping its old value.
  server.Misbehave({.path = "balances",
                    .trouble = server::Trouble::Status,
                    .status = 200,
                    .body = Json::Object({{"Credits", 1'000'000}})});
  Get<player::BalancesApiController>().GetBalances();
  RunFor(0.2);
  EXPECT_EQ(Chips(), "1,000,000");
  EXPECT_EQ(Get<player::PlayerProgressManager>().PremiumBalance(), 0);
}

TEST_F(MetersTest, WhatThePlayersStateLeavesOutIsNothing) {
  Receive(R"({"Balances": {"Premium": 9}})");
  server.Misbehave({.path = "initial",
                    .trouble = server::Trouble::Status,
                    .status = 200,
                    .body = Json::Parse(R"({"Common": {"Balances": {"Credits": 1000}}})")});
  const TaskHandle fetching = Get<CoroutineRunner>().Start(CoFetchState(Get<network::StartupApiController>()));
  ASSERT_TRUE(RunUntil([&] { return !fetching.IsRunning(); }));
  EXPECT_EQ(ClientChips(), 1000);
  EXPECT_EQ(Get<player::PlayerProgressManager>().PremiumBalance(), 0);
}

TEST(IncompleteHudTest, MetersWorkWithoutAMenuAndClaimsArriveWithoutTheirEffects) {
  LogCapture log;
  Workers workers(0);
  startup::Engine engine(workers, nullptr);
  ElementHost host(engine, workers);
  host.configs.documents["ConfigsMap"] = Json::Parse(R"({"Configs": [{"ConfigId": "Hud", "ConfigKey": "HudMeta"}]})");
  host.configs.documents["Hud"] = Json::Parse(R"({"HudItemConfigs": [
    {"Id": "PremiumMeter", "Prefab": {"Bundle": "main", "Asset": "Hud/Nothing"}},
    {"Id": "ChipMeter", "Prefab": {"Bundle": "main", "Asset": "Hud/ChipMeter"}}]})");
  host.Get<CoroutineRunner>().Start(host.Get<ClientConfigLoader>().CoLoad());
  auto& hud = host.Get<IMainView>();
  GameObject& root = engine.scene.Create("MainView", nullptr, &host.Root());
  hud.Init(root);
  hud.PrepareView();
  engine.frames.RunFor(0.1);

  // There is no Premium meter to hold an amount back for, so the claim is empty, though a target
  // position is still available.
  EXPECT_FALSE(hud.Claim(Premium, 5));
  EXPECT_EQ(host.Get<HudMeters>().GetResourceFlyoffTargetPos(*FindBy(kHudCurrencies, Premium, &HudCurrency::type)),
            Vector3(635, 1294, 146));
  host.Get<player::PlayerProgressManager>().SetCreditsBalance(500);
  host.Get<CurrencyFly>().Fly(Chips, 300, {});
  // No frame has run since Fly, so the amount arrives within the call. The meter gets the 300 that
  // were flown, not the balance of 500.
  EXPECT_EQ(root.FindDeep("ChipMeter")->Require<RollUpTextField>("Text").GetRollupTarget(), 300);
}

}  // namespace
}  // namespace velkor::ui
