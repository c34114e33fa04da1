/*
 * Plain records in two shapes: GameJackpot carries the game's id and its win events, JackpotState
 * the balance with the payouts.
 */
#pragma once

#include "base/decimal.h"
#include "games/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// The server's records of a jackpot that is a single game's own and no pool.
namespace velkor::jackpots {

struct GameJackpotWinEvent {
  // Optional, so that a win without an id differs from one with the id 0.
  std::optional<int64_t> facebookAppScopedId;
  Decimal amountWon;
};
void Describe(Fields& f, GameJackpotWinEvent& e);

struct GameJackpot {
  std::string gameId;
  Decimal balance, minLineBet;
  bool disabled = false;
  // Unset when there is no list, which differs from an empty one.
  std::optional<std::vector<GameJackpotWinEvent>> winEvents;
};
void Describe(Fields& f, GameJackpot& j);

struct JackpotBalance {
  Decimal actual;
};
void Describe(Fields& f, JackpotBalance& b);

struct JackpotPayout {
  Decimal amount;
  bool isJackpot = false;
};
void Describe(Fields& f, JackpotPayout& p);

struct JackpotState {
  JackpotBalance balance;
  bool disabled = false;
  std::vector<JackpotPayout> payouts;
  // Unset isn't the same as a total of 0.
  std::optional<Decimal> totalPayout;
};
void Describe(Fields& f, JackpotState& s);

}  // namespace velkor::jackpots
