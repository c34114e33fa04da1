/*
 * Slides a HUD item between its positions and keeps it active only while it is needed. Show and
 * Hide each stop the other's unfinished work before starting their own slide.
 */
#include "ui/hud_item.h"

#include "engine/fields.h"
#include "framework/config_manager.h"

namespace velkor::ui {

void HudItem::Show() {
  isShown_ = true;
  // A pending CoHide would otherwise deactivate the item after it has been shown again.
  StopTasks();
  if (!Object().IsActive()) Object().SetLocalPosition(showingPosition_);  // or else it turns round where it is
  Object().SetActive(true);
  Slide(visiblePosition_, Ease::CubicIn).Start();
}

TaskHandle HudItem::Hide() {
  isShown_ = false;
  StopTasks();
  // An item that is inactive, itself or through a parent, gets no slide and returns an empty
  // handle.
  return Object().IsActiveInHierarchy() ? StartTask(CoHide()) : TaskHandle();
}

Task<> HudItem::CoHide() {
  co_await Slide(hidingPosition_, Ease::CubicOut);
  Object().SetActive(false);
}

Tween& HudItem::Slide(Vector3 position, EaseCurve ease) {
  constexpr float kPositionInterval = 0.25;
  slide_.Stop();
  slide_ = Tween(Object(), config_->Config().MasterAnimationTuner(kPositionInterval), std::move(ease));
  return slide_.MoveTo(position);
}

void Describe(Fields& f, HudItem& item) {
  f("ShowingPosition", item.showingPosition_)("HidingPosition", item.hidingPosition_);
  f("VisiblePosition", item.visiblePosition_);
}

}  // namespace velkor::ui
