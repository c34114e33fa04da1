#pragma once

#include "analytics/player_state.h"
#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "network/models/common_response.h"

#include <utility>

namespace velkor {
class EventManager;
}

namespace velkor::network {
class CommonResponseProcessor;
}

namespace velkor::player {

/// What the player owns and has reached. Every reply of the game server that says something about it arrives here
/// before anybody else sees the reply.
class PlayerProgressManager final : public analytics::IPlayerState {
 public:
  INJECT(PlayerProgressManager(network::CommonResponseProcessor& replies, EventManager& events));

  const network::Balances& GetBalances() const override { return balances_; }
  int GetLevel() const override { return levelInfo_.level; }
  const network::LevelInfo& GetLevelInfo() const { return levelInfo_; }
  const network::LevelInfo& GetNextLevelInfo() const { return nextLevelInfo_; }
  const Decimal& VipValue() const { return vipValue_; }
  const analytics::IpMatch& GetIpMatch() const override { return ipMatch_; }
  /// Whether the player has paid before.
  bool IsMonetizer() const { return isMonetizer_; }

  /// At the start, before balances are known.
  void InitLevel(network::LevelInfo levelInfo, Decimal vipValue);
  void SetIpMatch(analytics::IpMatch match) { ipMatch_ = std::move(match); }
  void SetMonetizer(bool isMonetizer) { isMonetizer_ = isMonetizer; }
  /// A negative amount says nothing, and the one before stays.
  void UpdateBalances(const network::Balances& balances);

 private:
  EventManager& events_;
  network::Balances balances_;
  network::LevelInfo levelInfo_, nextLevelInfo_;
  Decimal vipValue_;
  analytics::IpMatch ipMatch_;
  bool isMonetizer_ = false;
  Subscriptions listening_;
};

}  // namespace velkor::player
