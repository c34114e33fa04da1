#include "ui/hud/hud_item.h"

#include "engine/templates/fields.h"
#include "framework/config_manager.h"

namespace velkor::ui {

void HUDItem::Show() {
  const bool isInSight = Object().IsActive() && (isShown_ || slide_.IsRunning());
  isShown_ = true;
  if (!isInSight) Object().SetLocalPosition(showingPosition_);  // or else it turns round where it is
  Object().SetActive(true);
  Slide(visiblePosition_, Ease::CubicIn).Start();
}

TaskHandle HUDItem::Hide() {
  isShown_ = false;
  if (!Object().IsActiveInHierarchy()) return {};
  // The slide goes on to its end even if the whole HUD disappears meanwhile, which would stop a task.
  Slide(hidingPosition_, Ease::CubicOut).WhenDone([&item = Object()] { item.SetActive(false); }).Start();
  return StartTask(CoWaitForSlide());
}

Task<> HUDItem::CoWaitForSlide() { co_await slide_; }

Tween& HUDItem::Slide(Vector3 position, EaseCurve ease) {
  constexpr float kPositionInterval = 0.25;
  slide_.Stop();
  slide_ = Tween(Object(), config_->Config().MasterAnimationTuner(kPositionInterval), std::move(ease));
  return slide_.MoveTo(position);
}

void Describe(Fields& f, HUDItem& item) {
  f("ShowingPosition", item.showingPosition_)("HidingPosition", item.hidingPosition_);
  f("VisiblePosition", item.visiblePosition_);
}

}  // namespace velkor::ui
