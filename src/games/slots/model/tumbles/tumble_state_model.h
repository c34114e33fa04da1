#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/forward.h"

#include <memory>

namespace velkor::slots {

/// The cascade's state at the last `UpdateState`. While a tumble reply is presented, that is still the state of the
/// reply before it. Before the first update nothing tumbles.
class TumbleStateModel {
 public:
  INJECT(TumbleStateModel(const LatestSpinSource& latestSpin)) : latestSpin_(latestSpin) {}

  /// Takes over the state of the latest reply.
  void UpdateState();

  bool IsTumbling() const { return isTumbling_; }
  int CumulativeTumble() const { return cumulativeTumble_; }
  int CumulativeMultiplier() const { return cumulativeMultiplier_; }
  const Decimal& AmountWonInTumblesSoFar() const { return amountWon_; }
  /// Whether another step follows the latest reply.
  bool IsNextTumbling() const;
  /// Whether the cascade ends with the latest reply.
  bool WasTumbling() const { return isTumbling_ && !IsNextTumbling(); }

  /// The slot was entered in the middle of a cascade. Lasts until the state of another reply is taken over.
  bool IsTumbleRecovery() const { return isRecovery_; }
  void SetIsTumbleRecovery(bool isRecovery) { isRecovery_ = isRecovery; }

 private:
  const LatestSpinSource& latestSpin_;
  std::weak_ptr<const void> reply_;  // whose state this is
  bool isTumbling_ = false, isRecovery_ = false;
  int cumulativeTumble_ = 0, cumulativeMultiplier_ = 0;
  Decimal amountWon_;
};

}  // namespace velkor::slots
