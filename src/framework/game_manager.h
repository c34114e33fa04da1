#pragma once

#include "base/decimal.h"

#include <optional>
#include <string>

namespace velkor {

/// The cards in the lobby that the player came from; one for the whole program.
struct GameManager {
  std::optional<std::string> gameId;  // the card launched last
  /// The card that the lobby scrolls to when the player returns; the lobby clears it then.
  std::optional<std::string> previousGameId;
  Decimal lastBonusGameWinnings;  // of the last bonus game, with its jackpots
  int reloads = 0;                // of games that couldn't go on
};

}  // namespace velkor
