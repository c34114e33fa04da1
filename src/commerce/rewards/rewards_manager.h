#pragma once

#include "base/async/task_loop.h"
#include "commerce/forward.h"
#include "commerce/rewards/rewards_api_controller.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::commerce {

/// Who gets a reward.
struct RewardBuyer {
  std::string firstName, lastName, email;
};

/// The loyalty catalogue and the player's wallet. A request that fails leaves what was known before.
class RewardsManager {
 public:
  INJECT(RewardsManager(CoroutineRunner& runner, RewardsApiController& api, player::BalancesApiController& balances,
                        const player::PlayerProgressManager& player, PlayerPrefs& prefs, EventManager& events));

  Task<bool> CoRequestCatalogue();
  /// The featured ones first, then by category, and those that are sold out last.
  const std::vector<Reward>& Rewards() const { return rewards_; }
  /// Null for a partner without one.
  const RewardRestriction* FindRestriction(int partnerId) const;
  Task<std::optional<RewardDetails>> CoGetDetails(int64_t offerId);

  /// Empty when the request failed. The buyer is remembered for the next time. The balances follow even when the caller
  /// stops waiting.
  Task<std::optional<PurchasedRewards>> CoPurchase(int64_t offerId, RewardBuyer buyer);
  RewardBuyer GetLastBuyer() const;

  Task<bool> CoRequestWallet();
  /// Those that can still be used first.
  const std::vector<PurchasedReward>& Wallet() const { return wallet_; }

 private:
  const std::string& Country() const;
  Task<> CoSendPurchase(RewardPurchaseRequest request, Answer<PurchasedRewards>::GiverOf bought);

  RewardsApiController& api_;
  player::BalancesApiController& balances_;
  const player::PlayerProgressManager& player_;
  PlayerPrefs& prefs_;
  EventManager& events_;
  std::vector<Reward> rewards_;
  RewardGroupings groupings_;
  std::vector<RewardRestriction> restrictions_;
  std::vector<PurchasedReward> wallet_;
  Subscription reset_;
  TaskScope tasks_;
};

}  // namespace velkor::commerce
