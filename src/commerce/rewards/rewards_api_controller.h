/*
 * Builds the requests for the loyalty catalogue, the wallet and purchases, and names the type that
 * each reply is read into. The reads that depend on a country go through Get, which puts the query
 * string together, while the restrictions and the purchase call Send themselves. It keeps no
 * reward data.
 */
#pragma once

#include "commerce/rewards/reward_models.h"
#include "engine/math.h"
#include "network/controllers/api_controller.h"

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

namespace velkor::commerce {

/// `isoCode` is the player's country.
class RewardsApiController : public network::ApiController {
 public:
  INJECT(RewardsApiController(network::ApiDependencies& api)) : ApiController(api, api.endPoints.rewards) {}

  /// A location is latitude and longitude.
  network::ApiCall<AvailableRewards> GetAvailable(std::string_view isoCode, std::optional<Vector2> location = {}) {
    // The piece has to end in & because Get appends isoCode right behind it.
    return Get<AvailableRewards>("rewards", isoCode,
                                 location ? fmt::format("lat={}&lon={}&", location->x, location->y) : "");
  }
  network::ApiCall<RewardDetails> GetDetailsForReward(std::string_view isoCode, int64_t offerId) {
    return Get<RewardDetails>("details", isoCode, fmt::format("id={}&", offerId));
  }
  network::ApiCall<RewardGroupings> GetGroupings(std::string_view isoCode) {
    return Get<RewardGroupings>("groupings", isoCode);
  }
  /// For `ReadRewardRestrictions`.
  network::ApiCall<Json> GetRewardPartnerRestrictions() {
    // Asks for raw Json so that one unreadable item needn't fail the whole list.
    return Send<Json>(Interactive, MayBeEmpty, network::Request::Get(GetPath("restrictions")));
  }
  network::ApiCall<PurchasedRewards> PurchaseReward(const RewardPurchaseRequest& request) {
    // Unlike the reads, this spends something, so recovery is turned off.
    return Send<PurchasedRewards>(Interactive, Result, network::Request::Post(GetPath("purchase"), Write(request)),
                                  {.recovery = network::RecoveryStrategy::NoRecovery});
  }
  network::ApiCall<WalletRewards> GetPurchasedRewards(std::string_view isoCode) {
    return Get<WalletRewards>("wallet", isoCode);
  }

 private:
  template <class T>
  network::ApiCall<T> Get(std::string_view path, std::string_view isoCode, std::string_view query = {}) {
    // For "details", offer 7 and country US, the path is followed by ?id=7&isoCode=US. The query
    // goes in as it is; the country is escaped here.
    return Send<T>(
        Interactive, MayBeEmpty,
        network::Request::Get(fmt::format("{}?{}isoCode={}", GetPath(path), query, network::EscapeUri(isoCode))));
  }
};

}  // namespace velkor::commerce
