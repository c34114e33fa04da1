/*
 * Turns calls into signals and remembers in isShown_ whether a hide is still owed, so that a
 * second hide, or the destructor after one, sends nothing.
 */
#include "ui/dialogs/alerts/waiting_alert_scope.h"

#include "base/async/answer.h"
#include "framework/event_manager.h"

namespace velkor::ui {

void WaitingAlertScope::Show(std::string textKey) {
  isShown_ = true;
  events_.showWaitingAlertSignal.Dispatch(true, std::move(textKey), {}, false);
}

Task<> WaitingAlertScope::CoShow(std::string textKey) {
  isShown_ = true;
  Answer<> seen;
  events_.showWaitingAlertSignal.Dispatch(true, std::move(textKey), [seen = seen.Giver()](auto&) { seen(); }, false);
  co_await seen;
}

Task<> WaitingAlertScope::CoHide() {
  // Cleared before the wait, so a Hide() that comes meanwhile does not send the signal again.
  if (!std::exchange(isShown_, false)) co_return;
  Answer<> gone;
  events_.hideWaitingAlertSignal.Dispatch(gone.Giver());
  co_await gone;
}

void WaitingAlertScope::Hide() {
  if (std::exchange(isShown_, false)) events_.hideWaitingAlertSignal.Dispatch({});
}

}  // namespace velkor::ui
