/*
 * Checks the player's balances and level without a network or a scene. Names of signals are
 * collected in one list in the order they are raised, so a case can tell a silent change from an
 * announced one. Spending announces the new balance, while other changes to it stay quiet. The
 * displayed level is kept apart from the actual one and may lag behind it.
 */
#include "player/player_progress_manager.h"

#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "engine/scene/frame_loop.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_sign_in_flow.h"
#include "tests/support/recorded_events.h"

#include <gmock/gmock.h>

namespace velkor::player {
namespace {

using testing::ElementsAre;
using testing::Field;
using testing::IsEmpty;

network::Balances Amounts(Decimal credits, Decimal premium, Decimal points = 0) {
  network::Balances balances;
  balances.credits = credits;
  balances.premium = premium;
  balances.levelIndexPoint = points;
  return balances;
}

network::LevelInfo Level(int level) {
  network::LevelInfo info;
  info.level = level;
  return info;
}

struct PlayerProgressTest : testing::Test, IDialogSuppression {
  PlayerProgressTest() {
    // The starting values are set before any listener is added, so the list is empty when a case
    // begins.
    player.InitLevel(Level(7), 0);
    player.UpdateBalances(Amounts(100, 5));
    const auto note = [this](const char* name) { return [this, name](auto...) { heard.emplace_back(name); }; };
    subscriptions += events.updateCurrencyDisplaySignal.AddListener(
        [this](network::MetaCurrencyTypes currency, auto...) { heard.emplace_back(EnumName(currency)); });
    subscriptions += events.updateVipDisplaySignal.AddListener(note("vip"));
    subscriptions += player.LowPremiumSignal().AddListener(note("low premium"));
    // One signal serves both kinds of shortfall, so its flag is turned into two different names.
    subscriptions += player.LowFundsSignal().AddListener(
        [this](bool canReduceBet) { heard.emplace_back(canReduceBet ? "high roller" : "low funds"); });
  }
  bool AreDialogsSuppressed() const override { return isSuppressed; }

  LogCapture log;
  FrameLoop frames;
  CoroutineRunner runner{frames.Tasks(), nullptr};
  EventManager events{runner};
  PlayerPrefs prefs{frames.Tasks()};
  network::AnonymousPlay signIn;
  analytics::RecordedEvents tracker;
  bool isSuppressed = false;
  // The manager receives references to the members above, so it must be declared after them. The
  // fixture passes itself to answer whether dialogs are suppressed.
  PlayerProgressManager player{events, prefs, *this, signIn, tracker, Logger::Get("BALANCES")};
  std::vector<std::string> heard;
  Subscriptions subscriptions;
};

TEST_F(PlayerProgressTest, SpendsUpToTheWholeBalanceAndAsksForAnOfferBeyondIt) {
  EXPECT_FALSE(player.SpendCredits(101, {.canReduceBet = true}));
  EXPECT_FALSE(player.SpendCredits(101));
  EXPECT_FALSE(player.SpendCredits(101, {.showInsufficientFunds = false}));
  // Local chips are a separate balance that starts at 1,000,000. One more than that is refused
  // without a signal.
  EXPECT_FALSE(player.SpendLocalCredits(1'000'001));
  EXPECT_TRUE(player.SpendCredits(100));
  EXPECT_EQ(player.CreditsBalance(), 0);
  // The balance is 100. The first two refusals are heard under different names, the third was
  // asked to stay silent, and spending exactly 100 succeeds and reports "Chips".
  EXPECT_THAT(heard, ElementsAre("high roller", "low funds", "Chips"));
}

TEST_F(PlayerProgressTest, ReportsAPremiumShortfallOnce) {
  EXPECT_FALSE(player.SpendPremium(6, {.showInsufficientFunds = false}));
  EXPECT_FALSE(player.SpendPremium(6));
  EXPECT_TRUE(player.SpendPremium(2));
  EXPECT_EQ(player.PremiumBalance(), 3);
  EXPECT_THAT(heard, ElementsAre("low premium", "Premium"));
  // Both attempts ask for 6 with only 5 there, but the silent one leaves neither a signal nor an
  // event.
  EXPECT_THAT(tracker.lines, ElementsAre(R"(m/vd {"dn":"LowPrm"})"));
}

TEST_F(PlayerProgressTest, NoBalanceBecomesNegative) {
  // The reply holds only credits. A balance that is absent must keep its value and not fall to 0.
  player.UpdateBalances(Read<network::NewBalances>(Json::Object({{"Credits", 400}})));
  EXPECT_EQ(player.CreditsBalance(), 400);
  EXPECT_EQ(player.PremiumBalance(), 5) << "the reply leaves it out";

  // 400 - 450 would be -50, so credits stop at 0 and the log tells of it. Premium goes from 5 to 7
  // in the same call.
  player.AddToBalances(Amounts(-450, 2));
  EXPECT_EQ(player.CreditsBalance(), 0);
  EXPECT_EQ(player.PremiumBalance(), 7);
  EXPECT_THAT(log.Take(),
              testing::Contains(Field(&LogCapture::Line::text, "Attempt to update credits balance lower than zero!")));
  EXPECT_THAT(heard, IsEmpty()) << "gains and losses wait for whoever presents them";
}

TEST_F(PlayerProgressTest, TheDisplayedLevelWaitsWhileDialogsAreSuppressed) {
  isSuppressed = true;
  player.SetLevelInfo(Level(8), std::nullopt);
  // The signal alone does not move the displayed level while dialogs are suppressed. It stays at 7
  // until UpdatePlayerLevel is called.
  events.updatedUserLevelSignal.Dispatch(8);
  EXPECT_EQ(player.ActualLevel(), 8);
  EXPECT_EQ(player.CurrentLevel(), 7);
  player.UpdatePlayerLevel();
  EXPECT_EQ(player.CurrentLevel(), 8);

  isSuppressed = false;
  events.updatedUserLevelSignal.Dispatch(9);
  events.updatedUserLevelSignal.Dispatch(10);
  EXPECT_EQ(player.CurrentLevel(), 10);
  // The level was shown as 8, 9 and then 10, and the starting level is the one before the last
  // step.
  EXPECT_EQ(player.StartingLevel(), 9);
}

TEST_F(PlayerProgressTest, AnotherAccountStartsWithoutTheServersBalancesButWithTheLocalChips) {
  player.SpendLocalCredits(1);
  events.resetPlayerStateSignal.Dispatch();
  EXPECT_EQ(player.CreditsBalance(), 0);
  // The reset drops the server's 100 credits, but the local balance keeps its spent chip:
  // 1,000,000 - 1.
  EXPECT_EQ(player.LocalCreditsBalance(), 999'999);
}

}  // namespace
}  // namespace velkor::player
