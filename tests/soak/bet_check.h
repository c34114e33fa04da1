#pragma once

#include "base/decimal.h"
#include "framework/forward.h"

#include <map>
#include <string>

namespace velkor::soak {

/// Watches what a paid spin costs: no more than the bet that the player has chosen last, unless the slot has no
/// lower one. A device that has forgotten its player doesn't know that bet.
class BetCheck {
 public:
  /// Once a frame. Throws a `Violation`.
  void Update(Context& root, bool isRaising);

 private:
  void ForgetWithDevice(PlayerPrefs& prefs);

  std::map<std::string, Decimal> bets_;  // by account, as chosen last
  bool isSpinning_ = false;
  const void* slot_ = nullptr;  // which was looked at last, with its bet and the account then
  Decimal bet_;
  std::string account_;
  bool hasRaised_ = false;  // since the last look at the bet
};

}  // namespace velkor::soak
