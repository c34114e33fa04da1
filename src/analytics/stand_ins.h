#pragma once

#include "analytics/player_state.h"

namespace velkor::analytics {

/// Until the player's progress is there.
class UnknownPlayer final : public IPlayerState {
 public:
  const network::Balances& GetBalances() const override { return balances_; }
  const IpMatch& GetIpMatch() const override { return match_; }

 private:
  network::Balances balances_;
  IpMatch match_;
};

}  // namespace velkor::analytics
