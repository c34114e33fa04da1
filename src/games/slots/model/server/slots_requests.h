#pragma once

#include "base/decimal.h"
#include "games/forward.h"

#include <optional>
#include <string>

namespace velkor::slots {

/// Sent as "CLP": [totalBet, costToPlay, betMultiplier].
struct BetTriple {
  Decimal totalBet, costToPlay, betMultiplier;
};

struct SpinRequest {
  BetTriple clp;
  std::optional<std::string> cheat = {}, jackpotCheat = {}, consumableId = {};
  bool isPaid = true;  // not sent: the server knows

  bool HasCheat() const { return cheat || jackpotCheat; }
  Json ToJson() const;
};

struct TumbleRequest {
  BetTriple clp;
  std::optional<std::string> cheat = {}, consumableId = {};

  Json ToJson() const;
};

}  // namespace velkor::slots
