#pragma once

#include "network/models/common_response.h"

#include <string>

namespace velkor::analytics {

/// Where the player's address leads, as the server sees it. Empty texts where it doesn't know.
struct IpMatch {
  std::string country, region, city, continent;
};

/// What events say about the player. The player's progress gives it.
class IPlayerState {
 public:
  virtual ~IPlayerState() = default;
  virtual const network::Balances& GetBalances() const = 0;
  /// That the server last announced.
  virtual int GetLevel() const = 0;
  virtual const IpMatch& GetIpMatch() const = 0;
};

}  // namespace velkor::analytics
