/*
 * Checks which banner a reward shows when several could apply, and that one unreadable restriction
 * does not spoil the rest of its list.
 */
#include "commerce/rewards/reward_models.h"

#include "base/json/json.h"
#include "base/log/log_capture.h"

#include <gtest/gtest.h>

namespace velkor::commerce {

namespace {

TEST(RewardTest, ScarcityGoesBeforeBeingFeatured) {
  // Zero or less is sold out, even for a featured reward. From 1 to 10 the remaining quantity is
  // shown, with its own text for a daily limit, and 11 is too many to mention. Without a quantity,
  // only being featured counts.
  const struct {
    std::optional<int64_t> remaining;
    bool isDaily, isFeatured;
    std::string_view banner;
  } cases[] = {{{}, false, false, ""},
               {{}, false, true, "META/REWARDS_BANNER_FEATURED"},
               {0, false, true, "META/REWARDS_BANNER_SOLD_OUT"},
               {-1, true, false, "META/REWARDS_BANNER_SOLD_OUT"},
               {1, false, true, "META/REWARDS_BANNER_REMAINING_QUANTITY"},
               {10, true, false, "META/REWARDS_BANNER_REMAINING_QUANTITY_TODAY"},
               {11, true, false, ""}};
  for (const auto& [remaining, isDaily, isFeatured, banner] : cases) {
    Reward reward;
    reward.quantityRemaining = remaining;
    reward.isQuantityLimitedByDailyLimit = isDaily;
    reward.featured = isFeatured;
    EXPECT_EQ(reward.IsShowingBanner() ? reward.GetBannerTextKey() : "", banner) << remaining.value_or(999);
  }
}

TEST(RewardRestrictionTest, OneThatCannotBeReadIsLeftOut) {
  const LogCapture log;
  const auto restrictions =
      ReadRewardRestrictions(Json::Parse(R"([{"PartnerId": 1}, {"PartnerId": "inn"}, {"PartnerId": 3}])"));
  ASSERT_EQ(restrictions.size(), 2u);
  EXPECT_EQ(restrictions[1].partnerId, 3);
}

}  // namespace

}  // namespace velkor::commerce
