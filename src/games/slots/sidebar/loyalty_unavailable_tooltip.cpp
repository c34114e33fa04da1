/*
 * Grows the tooltip, holds it and shrinks it again in one coroutine, while OnUpdate rewrites the
 * timer text as long as isHolding_ is set. Clearing that flag is how Hide ends the hold early.
 */
#include "games/slots/sidebar/loyalty_unavailable_tooltip.h"

#include "base/async/task_loop.h"
#include "base/time/device_clock.h"
#include "engine/animation/tween.h"
#include "engine/scene/game_object.h"
#include "engine/templates/fields.h"
#include "engine/text/text.h"

namespace velkor::slots {

namespace {
constexpr double kScaleSeconds = 0.1, kHoldStepSeconds = 0.05;
constexpr std::chrono::seconds kServerMargin(5);
}  // namespace

void Describe(Fields& f, LoyaltyUnavailableTooltip& tooltip) { f("TimerText", tooltip.timerText_); }

void LoyaltyUnavailableTooltip::Show(double seconds) {
  if (!Object().IsActive()) Object().SetLocalScale({0, 0, 0});
  Object().SetActive(true);
  // Ends a CoShow that is still running, so that two of them don't scale the object against each
  // other.
  StopTasks();
  StartTask(CoShow(seconds));
}

Task<> LoyaltyUnavailableTooltip::CoShow(double seconds) {
  const auto scaleTo = [this](float scale) {
    return Tween(Object(), kScaleSeconds, Ease::Linear).Unscaled().ScaleTo(scale);
  };
  if (Object().LocalScale().x > 0) co_await scaleTo(0);
  isHolding_ = seconds > 0;
  co_await scaleTo(1);
  // Waits in short steps, so that Hide takes effect after 0.05 seconds or so.
  for (double held = 0; held < seconds && isHolding_; held += kHoldStepSeconds) co_await RealSeconds(kHoldStepSeconds);
  isHolding_ = false;
  co_await scaleTo(0);
  Object().SetActive(false);
}

void LoyaltyUnavailableTooltip::OnUpdate() {
  if (!isHolding_ || !timerText_) return;
  using namespace std::chrono;
  const DateTime now = clock_->UtcNow(), midnight = now.ToLocal().Date() + days(1);
  // The margin lets the count reach zero 5 seconds after midnight: 23:59:50 shows 00:00:15. At
  // 00:00:02 the sum is 24:00:03, which the remainder turns into 00:00:03.
  const hh_mm_ss left(floor<seconds>(midnight.ToUtc() - now + kServerMargin) % days(1));
  timerText_->Require<Text>().SetText(
      fmt::format("{:02}:{:02}:{:02}", left.hours().count(), left.minutes().count(), left.seconds().count()));
}

}  // namespace velkor::slots
