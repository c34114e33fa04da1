/*
 * Turns elapsed time, or a fill given directly, into the wedge's angle, a percentage for the
 * listeners and a status. `UpdateFill` goes through `SetFill`, which leaves `currentTime_` alone:
 * after a direct call, the next update carries on from the old time.
 */
#include "ui/effects/status_meter.h"

#include "base/async/task_loop.h"
#include "engine/scene/game_object.h"
#include "ui/effects/line_builders.h"

namespace velkor::ui {

void StatusMeter::UpdateFill() {
  currentTime_ = std::min(currentTime_ + runner_->DeltaTime(), duration);
  SetFill(duration > 0 ? currentTime_ / duration : 1);
}

void StatusMeter::SetFill(float fillAmount) {
  auto& wedge = Object().Require<SpriteWheelWedge>("MeterFill");
  wedge.Object().SetLocalRotation({0, 0, 100 - wedge.Angle() / 2});
  wedge.SetAngle(fillAmount * 100);
  // Cuts off the fraction: 0.456 reports 45.
  progressChanged_.Dispatch(static_cast<int>(fillAmount * 100));

  // A listener may have reset the meter, so the angle is read again.
  const auto status = std::ranges::find_if(statusList, [&](const Status& step) { return wedge.Angle() <= step.min; });
  // A full wedge has 100 degrees, so its angle compares directly with percentages. With limits of
  // 30, 60 and 100, an angle of 45 gives index 1.
  currentStatus_ = status == statusList.end() ? 0 : static_cast<int>(status - statusList.begin());
  if (status != statusList.end()) wedge.SetColor(status->color);
}

void StatusMeter::Reset() {
  auto& wedge = Object().Require<SpriteWheelWedge>("MeterFill");
  wedge.SetAngle(0);
  wedge.Object().SetLocalRotation({0, 0, 90});
  currentTime_ = 0;
  currentStatus_ = 0;
}

}  // namespace velkor::ui
