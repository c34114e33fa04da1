#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

#include <optional>
#include <string>

namespace velkor::slots {

/// What the player has bet last, in chips. It is kept on the device for each account.
class LastBet {
 public:
  INJECT(LastBet(PlayerPrefs& prefs, const player::PlayerProgressManager& player)) : prefs_(prefs), player_(player) {}

  /// Empty before the account's first bet on this device.
  std::optional<Decimal> Get() const;
  void Set(const Decimal& totalBet);

 private:
  std::string Key() const;

  PlayerPrefs& prefs_;
  const player::PlayerProgressManager& player_;
};

}  // namespace velkor::slots
