#pragma once

#include "base/async/signal.h"
#include "base/decimal.h"

#include <optional>

namespace velkor::meta {

/// What challenges need to know of the open game. The slots implement it.
class IChallengeSlot {
 public:
  virtual ~IChallengeSlot() = default;

  /// Empty while the screen is no game.
  virtual std::optional<Decimal> TotalBet() const = 0;
  virtual ReadOnlySignal<int /*previous*/, int /*new*/>& BetChangedSignal() = 0;
  virtual bool PlaysAutomatically() const = 0;
  virtual bool HasFreeSpinsLeft() const = 0;
  virtual bool IsInBonusGame() const = 0;
  /// The player may leave: a slot waits for the next bet, or the screen is neither a slot nor its bonus game.
  virtual bool IsAtRest() const = 0;
};

}  // namespace velkor::meta
