#include "ui/viewport/hud_item.h"

#include "engine/templates/fields.h"
#include "framework/config_manager.h"

namespace velkor::ui {

void HUDItem::Show() {
  const bool isInSight = Object().IsActive() && (isShown_ || slide_.IsRunning());
  isShown_ = true;
  if (!isInSight) Object().SetLocalPosition(positions_.showing);  // or else it turns round where it is
  Object().SetActive(true);
  Slide(positions_.visible, Ease::CubicIn).Start();
}

void HUDItem::ShowWith(Tween entrance) {
  isShown_ = true;
  std::exchange(slide_, std::move(entrance)).Stop();
  Object().SetActive(true);
}

void HUDItem::JumpToVisiblePosition() {
  slide_.Stop();
  Object().SetLocalPosition(positions_.visible);
}

float HUDItem::Tuned(float seconds) const { return config_->Config().MasterAnimationTuner(seconds); }

TaskHandle HUDItem::Hide() {
  isShown_ = false;
  if (!Object().IsActiveInHierarchy()) return {};
  // The slide goes on to its end even if the whole HUD disappears meanwhile, which would stop a task.
  Slide(positions_.hiding, Ease::CubicOut).WhenDone([&item = Object()] { item.SetActive(false); }).Start();
  return StartTask(CoWaitForSlide());
}

Task<> HUDItem::CoWaitForSlide() { co_await slide_; }

Tween& HUDItem::Slide(Vector3 position, EaseCurve ease) {
  constexpr float kPositionInterval = 0.25;
  slide_.Stop();
  slide_ = Tween(Object(), Tuned(kPositionInterval), std::move(ease));
  return slide_.MoveTo(position);
}

void Describe(Fields& f, HUDItem& item) {
  f("ShowingPosition", item.positions_.showing)("HidingPosition", item.positions_.hiding);
  f("VisiblePosition", item.positions_.visible);
}

}  // namespace velkor::ui
