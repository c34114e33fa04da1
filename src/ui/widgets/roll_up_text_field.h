#pragma once

#include "base/async/signal.h"
#include "base/decimal.h"
#include "engine/scene/component.h"
#include "ui/forward.h"

#include <map>

namespace velkor::ui {

/// Shows an amount in its object's `Text` and counts up to higher ones, linearly and in real time. Lower amounts show
/// at once. A gain can be booked as a claim first and added to the display later:
///
///   int id = counter.AddClaim(500);
///   counter.RedeemRollup(id);  // when the coins have landed
class RollUpTextField : public Component {
 public:
  void Inject(const config::Localizer* texts) { texts_ = texts; }

  /// Where the running roll started; the target when at rest.
  Decimal CurrentValue() const { return currentValue_; }
  /// Always a whole number.
  Decimal DisplayedValue() const { return displayedValue_; }
  Decimal GetRollupTarget() const { return rollUpTarget_; }
  bool IsRolling() const { return currentValue_ != rollUpTarget_; }

  /// Drops all claims. A rise starts from the previous target.
  virtual void SetRollUpTarget(Decimal target, bool jumpToValueIfZero);
  /// Changes the end of the running roll, and keeps the claims.
  void UpdateRollUpTarget(Decimal target);
  /// Starts a new roll from the displayed value, and keeps the claims.
  void RollOnTo(Decimal target);
  void ForceJumpToValue(Decimal value);
  /// Jumps to the target.
  void CutOff() { ForceJumpToValue(rollUpTarget_); }

  /// Ids count up from 1 and are never reused.
  int AddClaim(Decimal value);
  /// Adds the claim to the target; an id below 1 adds all claims.
  void RedeemRollup(int claimId);
  void ClearAllClaims() { potentials_.clear(); }
  Decimal ClaimedTotal() const;

  /// The duration of every roll, in seconds. With 0, a roll ends in its first frame.
  double GetLerpTargetTime() const { return lerpTargetTime_; }
  void SetLerpTargetTime(double seconds) { lerpTargetTime_ = seconds; }
  double GetCompletionRatio() const { return lerpTargetTime_ > 0 ? lerpTime_ / lerpTargetTime_ : 1; }
  void SetIsPercentage(bool isPercentage) { isPercentage_ = isPercentage; }

  /// Once at the end of each roll; not after a jump.
  ReadOnlySignal<>& OnRollUpTargetComplete() { return complete_; }

  void OnCreated() override;
  void OnUpdate() override;

 protected:
  /// Drops the claims and handles the first fill. False when nothing is left to do.
  bool PrepareTarget(Decimal target, bool jumpToValueIfZero);
  void StartRoll(Decimal from, Decimal target);

 private:
  friend void Describe(Fields& f, RollUpTextField& counter);
  void JumpDown(Decimal target);
  void Display(Decimal value);
  void WriteText();

  const config::Localizer* texts_ = nullptr;
  Decimal currentValue_, displayedValue_, rollUpTarget_;
  std::map<int, Decimal> potentials_;
  int accumulatingClaimId_ = 0;
  double lerpTime_ = 0, lerpTargetTime_ = 1.8;
  bool showText_ = true, paused_ = false, isPercentage_ = false;
  float maxWidth_ = 0;  // a wider text is scaled down to it; 0: no limit
  Signal<> complete_;
};
void Describe(Fields& f, RollUpTextField& counter);

/// A counter that also rolls towards lower amounts.
class RollUpDownTextField final : public RollUpTextField {
 public:
  void SetRollUpTarget(Decimal target, bool jumpToValueIfZero) override;
};

}  // namespace velkor::ui
