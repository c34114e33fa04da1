#include "commerce/rewards/rewards_manager.h"
#include "tests/support/hud_fixture.h"

namespace velkor::commerce {
namespace {

TEST_F(HudTest, TheMetersShowARewardsPriceThoughTheScreenHasClosed) {
  ServerAccount().balances["Loyalty"] = 25;
  server.Misbehave({.path = "rewards/v2/purchase", .trouble = server::Trouble::Delay, .seconds = 2});
  {
    TaskScope screen(Get<CoroutineRunner>());
    screen.Start(
        [](RewardsManager& rewards) -> Task<> { co_await rewards.CoPurchase(101, {}); }(Get<RewardsManager>()));
    RunFor(1);
  }
  ASSERT_TRUE(RunUntil([this] { return ServerAccount().balances["Loyalty"] == 5; }, 5));
  EXPECT_TRUE(MetersReachTheServersBalances());
}

}  // namespace
}  // namespace velkor::commerce
