/*
 * Runs an alert from opening to destruction: it locks what lies behind, animates in, and on
 * closing animates out, destroys its object and reports the dismissal. The closing flag makes each
 * alert close just once, whichever button, key or call comes first.
 */
#include "ui/dialogs/alerts/alert.h"

#include "framework/event_manager.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/gui_widget_manager.h"
#include "ui/widgets/raycast_manager.h"

namespace velkor::ui {

void AlertBase::Open() {
  locks_ += Locker().Lock(LockerResponsible::AlertManager);
  locks_ += services_.Get<RaycastManager>().PushRayLimit(RaycastManager::kDialogRayLimit);
}

void AlertBase::OnFirstFrame() {
  DialogBase::OnFirstFrame();
  // An alert closed before its first frame never starts to appear.
  if (!isClosing_) appearing_ = StartTask(CoAppear());
}

Task<> AlertBase::CoAppear() {
  PlayOpenSound();
  SetLayerForDialogItems(Object());
  co_await CoAnimateIn();
  if (const Callback ready = std::exchange(readyCallback_, nullptr)) ready(*this);
}

Task<> AlertBase::CoAnimateIn() { co_await CoScaleIn(); }

Task<> AlertBase::CoAnimateOut() { co_await CoScaleOut(Ease::BackIn); }

void AlertBase::OnDeactivated(bool animateOut) {
  if (std::exchange(isClosing_, true)) return;
  // The closing lock is taken before the opening ones are released, so there is no gap in which
  // the screen is unlocked.
  Subscription lock = Locker().Lock(LockerResponsible::Alert);
  locks_.Clear();
  locks_ += std::move(lock);
  appearing_.Stop();
  if (!shouldAnimateOut_ || !animateOut || !appearing_) return OnAnimateOutComplete();  // or it was never visible
  StartTask(CoDisappear());
}

Task<> AlertBase::CoDisappear() {
  co_await CoAnimateOut();
  OnAnimateOutComplete();
}

void AlertBase::OnAnimateOutComplete() {
  // Moved into a local, because the callback runs after the object is destroyed.
  const auto dismissed = std::exchange(dismissedCallback_, nullptr);
  Object().Destroy();
  if (dismissed) dismissed();
}

void AlertBase::OnDestroyed() { locks_.Clear(); }

bool AlertBase::IsInputEnabled() const { return services_.Get<GuiWidgetManager>().IsInputEnabled(); }

void AlertBase::CloseWith(Callback callback) {
  if (isClosing_) return;
  Close();
  if (callback) callback(*this);
}

void AlertBase::OnOk() {
  if (!IsInputEnabled()) return;
  // An alert whose OK button doesn't dismiss stays open, but its callback is used up by the first
  // press.
  if (IsOkButtonDismissing()) Close();
  if (const Callback once = std::exchange(okCallback_, nullptr)) once(*this);
}

void AlertBase::OnCancel() {
  if (IsInputEnabled()) CloseWith(cancelCallback_);
}

void AlertBase::OnBack() {
  if (IsInputEnabled()) Close();
}

void AlertBase::OnClose() {
  if (!IsInputEnabled()) return;
  PlayCloseButtonSound();
  CloseWith(cancelCallback_);
}

bool AlertBase::OnAndroidBackButtonPressed() {
  // The press is consumed even when there is no close button, and then nothing happens.
  if (IsCloseButtonAvailable()) OnCancel();
  return true;
}

Task<> Alert::CoAnimateIn() {
  services_.Get<EventManager>().alertOpenedSignal.Dispatch(*this);
  co_await CoScaleIn();
}

Task<> Alert::CoAnimateOut() {
  co_await CoScaleOut(Ease::QuadInOut);
  services_.Get<EventManager>().alertClosedSignal.Dispatch(*this);
}

void WaitingAlert::OnFirstFrame() {
  constexpr float kNonBlockingDepth = 125;
  const Vector3 position = Object().LocalPosition();
  // Placed before the base starts the appearing animation: a blocking alert at depth 0, another at
  // 125.
  Object().SetLocalPosition({position.x, position.y, isBlocking_ ? 0 : kNonBlockingDepth});
  Alert::OnFirstFrame();
}

bool WaitingAlert::OnAndroidBackButtonPressed() {
  if (!isBlocking_) OnCancel();
  return true;
}

}  // namespace velkor::ui
