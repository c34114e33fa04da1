/*
 * Fetches the reward catalogue, the player's wallet and the details of single rewards, and sends
 * purchases. The catalogue and the wallet are stored only once their replies have been checked,
 * then sorted and announced to the views by a signal. Details take their partner and property
 * names from the stored catalogue, so those stay empty until CoRequestCatalogue has succeeded. A
 * purchase runs in the manager's own task scope, apart from the caller that waits for it.
 */
#include "commerce/rewards/rewards_manager.h"

#include "base/containers/collections.h"
#include "base/containers/stable_sort.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "player/balances_api_controller.h"
#include "player/player_progress_manager.h"

namespace velkor::commerce {

// A reset of the player state clears the wallet alone; the catalogue stays until the next
// successful request.
RewardsManager::RewardsManager(CoroutineRunner& runner, RewardsApiController& api,
                               player::BalancesApiController& balances, const player::PlayerProgressManager& player,
                               PlayerPrefs& prefs, EventManager& events)
    : api_(api),
      balances_(balances),
      player_(player),
      prefs_(prefs),
      events_(events),
      reset_(events.resetPlayerStateSignal.AddListener([this] { wallet_.clear(); })),  // it has redemption codes
      tasks_(runner) {}

const std::string& RewardsManager::Country() const { return player_.GetIpMatch().country; }

Task<bool> RewardsManager::CoRequestCatalogue() {
  auto groupingsCall = api_.GetGroupings(Country());
  auto restrictionsCall = api_.GetRewardPartnerRestrictions();
  auto available = co_await api_.GetAvailable(Country());
  auto groupings = co_await groupingsCall;
  auto restrictions = co_await restrictionsCall;
  // One missing part drops all three, so the stored rewards, groupings and restrictions come from
  // the same round.
  if (!available || !groupings || !restrictions || !restrictions->IsArray()) co_return false;

  rewards_ = std::move(available->rewards);
  groupings_ = std::move(*groupings);
  restrictions_ = ReadRewardRestrictions(*restrictions);
  StableSortBy(rewards_, [](const Reward& r) {
    // False sorts before true, which puts sold-out rewards last. A featured reward with order 2
    // comes before one without an order, which counts as INT_MAX; ties are settled by category,
    // then by the order within it.
    return std::tuple(r.IsSoldOut(), r.ShouldCheckFeatured() ? *r.featuredOrder : INT_MAX, r.categoryId,
                      r.categoryOrder);
  });
  // Numbered after the sort, so that the index matches the position in Rewards().
  for (int i = 0; Reward & reward : rewards_) reward.biCardSliderIndex = i++;
  events_.rewardsViewDataReadySignal.Dispatch();
  co_return true;
}

// The result points into restrictions_, which the next successful CoRequestCatalogue replaces, so
// don't hold on to it across a wait.
const RewardRestriction* RewardsManager::FindRestriction(int partnerId) const {
  return FindBy(restrictions_, partnerId, &RewardRestriction::partnerId);
}

Task<std::optional<RewardDetails>> RewardsManager::CoGetDetails(int64_t offerId) {
  auto details = co_await api_.GetDetailsForReward(Country(), offerId);
  if (!details) co_return {};
  if (const auto* property = FindBy(groupings_.properties, details->propertyId, &RewardGroupings::Property::id))
    details->propertyName = property->name;
  if (const RewardRestriction* partner = FindRestriction(details->partnerId))
    details->partnerName = partner->partnerName;
  co_return std::move(details.value);
}

Task<std::optional<PurchasedRewards>> RewardsManager::CoPurchase(int64_t offerId, RewardBuyer buyer) {
  // Stored before sending, so the buyer is remembered even if the purchase fails.
  prefs_.SetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_FirstName, buyer.firstName);
  prefs_.SetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_LastName, buyer.lastName);
  prefs_.SetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_Email, buyer.email);
  prefs_.DelaySave();
  Answer<PurchasedRewards> bought;
  tasks_.Start(CoSendPurchase({buyer.email, buyer.firstName, buyer.lastName, offerId, Country()}, bought.Giver()));
  co_return co_await bought;
}

Task<> RewardsManager::CoSendPurchase(RewardPurchaseRequest request, Answer<PurchasedRewards>::GiverOf bought) {
  auto reply = co_await api_.PurchaseReward(request);
  // Comes before the check of the reply, so it also runs after a failed request, when the outcome
  // is unknown.
  balances_.Verify();  // the reply has none
  if (reply) bought(*std::move(reply.value));
}

RewardBuyer RewardsManager::GetLastBuyer() const {
  return {prefs_.GetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_FirstName),
          prefs_.GetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_LastName),
          prefs_.GetString(PlayerPrefsKey::PlayerPrefs_RewardInfo_Email)};
}

Task<bool> RewardsManager::CoRequestWallet() {
  auto wallet = co_await api_.GetPurchasedRewards(Country());
  if (!wallet) co_return false;
  wallet_ = std::move(wallet->rewards);
  // The key is false for pending rewards, which brings them to the front; within both groups the
  // received order is kept.
  StableSortBy(wallet_, [](const PurchasedReward& reward) { return !reward.IsRedemptionPending(); });
  events_.walletViewDataReadySignal.Dispatch();
  co_return true;
}

}  // namespace velkor::commerce
