/*
 * Counts a number on screen toward a target over a set time. A roll runs from `currentValue_`, its
 * fixed start, to `rollUpTarget_`, while `displayedValue_` holds the whole number shown in
 * between. OnUpdate advances the time and displays the value for it. Claims are amounts set aside
 * by AddClaim, which join the target when they are redeemed.
 */
#include "ui/widgets/roll_up_text_field.h"

#include "base/log/static_logger.h"
#include "base/text/number_format.h"
#include "config/localizer.h"
#include "engine/scene/scene.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

#include <algorithm>

namespace velkor::ui {

bool RollUpTextField::PrepareTarget(Decimal target, bool jumpToValueIfZero) {
  ClearAllClaims();
  // The jump makes the target equal to the new one, so the result is false and the callers start
  // no roll.
  if (jumpToValueIfZero && currentValue_ == 0) ForceJumpToValue(target);
  return target != rollUpTarget_;
}

void RollUpTextField::SetRollUpTarget(Decimal target, bool jumpToValueIfZero) {
  if (!PrepareTarget(target, jumpToValueIfZero)) return;
  if (target < rollUpTarget_) {
    JumpDown(target);
  } else {
    // Starts from the old target rather than the number shown, so a roll under way skips to its
    // end first.
    StartRoll(rollUpTarget_, target);
  }
}

void RollUpDownTextField::SetRollUpTarget(Decimal target, bool jumpToValueIfZero) {
  if (!PrepareTarget(target, jumpToValueIfZero)) return;
  if (target == DisplayedValue()) {
    ForceJumpToValue(target);
  } else {
    StartRoll(DisplayedValue(), target);
  }
}

void RollUpTextField::UpdateRollUpTarget(Decimal target) {
  if (target < rollUpTarget_) {
    JumpDown(target);
  } else {
    // The start and the elapsed time stay, so the number shown leaps: halfway from 0 to 100, a new
    // target of 200 takes it from 50 to 100.
    rollUpTarget_ = target;
  }
}

void RollUpTextField::RollOnTo(Decimal target) {
  if (target <= displayedValue_) {
    JumpDown(target);
  } else {
    // Going on from the number shown avoids a leap: at 40 on the way to 100, a claim of 50 rolls
    // from 40 to 150.
    StartRoll(displayedValue_, target);
  }
}

void RollUpTextField::StartRoll(Decimal from, Decimal target) {
  currentValue_ = from;
  rollUpTarget_ = target;
  lerpTime_ = 0;
}

void RollUpTextField::JumpDown(Decimal target) {
  ForceJumpToValue(target);
  lerpTime_ = lerpTargetTime_;
}

void RollUpTextField::ForceJumpToValue(Decimal value) {
  currentValue_ = rollUpTarget_ = value;
  displayedValue_ = value.Floor();
  WriteText();  // also for the same value: the language, and with it the number format, may have changed
}

int RollUpTextField::AddClaim(Decimal value) {
  potentials_[++accumulatingClaimId_] = value;
  return accumulatingClaimId_;
}

void RollUpTextField::RedeemRollup(int claimId) {
  if (claimId < 1) {
    // The sum has to be taken before the claims are cleared.
    RollOnTo(rollUpTarget_ + ClaimedTotal());
    ClearAllClaims();
  } else if (const auto claim = potentials_.extract(claimId)) {
    // Extracting removes the claim, so the same id can't be redeemed twice.
    RollOnTo(rollUpTarget_ + claim.mapped());
  } else {
    QvLog::Log("Claimed a invalid id: {}", claimId);
  }
}

Decimal RollUpTextField::ClaimedTotal() const {
  Decimal total;
  for (const auto& [id, amount] : potentials_) total += amount;
  return total;
}

void RollUpTextField::OnCreated() { WriteText(); }

void RollUpTextField::OnUpdate() {
  if (!IsRolling() || paused_) return;
  lerpTime_ += GetScene().Clock().UnscaledDeltaTime();
  if (const double ratio = GetCompletionRatio(); ratio < 1) {
    Display(currentValue_ + (rollUpTarget_ - currentValue_) * Decimal::FromDouble(ratio));
    return;
  }
  CutOff();
  complete_.Dispatch();
}

void RollUpTextField::Display(Decimal value) {
  // The exchange stores the new whole number and returns the old one; going from 12.3 to 12.8
  // leaves the text alone.
  if (std::exchange(displayedValue_, value.Floor()) != value.Floor()) WriteText();
}

void RollUpTextField::WriteText() {
  Text* text = GetComponent<Text>();
  if (!text) return;
  const std::string number = texts_ ? texts_->GetFormattedNumber(displayedValue_) : FormatNumber(displayedValue_);
  text->SetText(showText_ ? number + (isPercentage_ ? "%" : "") : "");
  if (maxWidth_ <= 0) return;
  // Shrinks text that is too wide but doesn't enlarge it: with a maximum of 100, a width of 150
  // gives about 0.67 and one of 80 gives 1.
  const float scale = maxWidth_ / std::max(maxWidth_, text->TextSize().x);
  Object().SetLocalScale({scale, scale, 1});
}

void Describe(Fields& f, RollUpTextField& counter) {
  f("ShowText", counter.showText_)("Paused", counter.paused_)("MaxWidth", counter.maxWidth_);
  f("LerpTargetTime", counter.lerpTargetTime_);
}

}  // namespace velkor::ui
