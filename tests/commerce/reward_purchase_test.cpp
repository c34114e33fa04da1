/*
 * Buys a reward while its screen closes or its reply is lost, and checks that the player pays once
 * and the purchase is carried through.
 */
#include "commerce/rewards/rewards_manager.h"
#include "tests/support/hud_fixture.h"

namespace velkor::commerce {
namespace {

struct RewardPurchaseTest : HudTest {
  const Decimal price = server.GetWorld().ReadRules("Rewards")["Rewards"][0]["Cost"].AsDecimal();
};

TEST_F(RewardPurchaseTest, TheMetersShowARewardsPriceThoughTheScreenHasClosed) {
  // The five left over show that exactly the price was taken.
  ServerAccount().balances["Loyalty"] = price + 5;
  server.Misbehave({.path = "rewards/v2/purchase", .trouble = server::Trouble::Delay, .seconds = 2});
  {
    // The scope stands for the screen. It ends after one second, while the reply takes two, so the
    // purchase has to finish without its caller.
    TaskScope screen(Get<CoroutineRunner>());
    screen.Start(
        [](RewardsManager& rewards) -> Task<> { co_await rewards.CoPurchase(101, {}); }(Get<RewardsManager>()));
    RunFor(1);
  }
  ASSERT_TRUE(RunUntil([this] { return ServerAccount().balances["Loyalty"] == 5; }, 5));
  EXPECT_TRUE(MetersReachTheServersBalances());
}

TEST_F(RewardPurchaseTest, ARewardWhoseReplyWasLostIsPaidOnceAndReceived) {
  // The balance would cover a second payment, so paying twice would leave 5 instead of the price
  // plus 5.
  ServerAccount().balances["Loyalty"] = price * 2 + 5;
  server.Misbehave({.path = "rewards/v2/purchase", .trouble = server::Trouble::Dropped});
  bool isReceived = false;
  TaskScope screen(Get<CoroutineRunner>());
  // The lambda takes parameters instead of captures because it is gone once the coroutine
  // suspends, while parameters live on in the coroutine's frame.
  screen.Start([](RewardsManager& rewards, bool& isReceived) -> Task<> {
    isReceived = (co_await rewards.CoPurchase(101, {})).has_value();
  }(Get<RewardsManager>(), isReceived));
  EXPECT_TRUE(RunUntil([&] { return isReceived; }));
  EXPECT_EQ(ServerAccount().balances["Loyalty"], price + 5);
}

}  // namespace
}  // namespace velkor::commerce
