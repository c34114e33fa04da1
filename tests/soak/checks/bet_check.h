#pragma once

#include "base/decimal.h"
#include "framework/forward.h"
#include "tests/soak/checks/check.h"

#include <map>
#include <string>
#include <vector>

namespace velkor::soak {

/// Watches what a paid spin costs: no more than the bet that the player has chosen last, unless the slot has no
/// lower one. A device that has forgotten its player doesn't know that bet.
class BetCheck final : public Check {
 public:
  std::vector<Problem> Update(const CheckedFrame& frame) override;

 private:
  void ForgetWithDevice(PlayerPrefs& prefs);

  std::map<std::string, Decimal> bets_;  // by account, as chosen last
  bool isSpinning_ = false;
  const void* slot_ = nullptr;  // which was looked at last, with its bet and the account then
  Decimal bet_;
  std::string account_;
  double touched_ = 0;      // a button that raises the bet
  bool hasRaised_ = false;  // since the last look at the bet
};

}  // namespace velkor::soak
