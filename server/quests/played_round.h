#pragma once

#include "server/slots/round.h"

#include <string_view>

namespace velkor::server {

/// What one request has played, as quests see it.
struct PlayedRound {
  std::string_view gameId;
  const SlotRules& rules;
  const Round& round;
  Decimal paidBet;   // 0 for tumbles and free spins
  Decimal bet, win;  // the total bet that the round is played at, and what it has won
  bool hasFreeSpinsLeft = false;
};

}  // namespace velkor::server
