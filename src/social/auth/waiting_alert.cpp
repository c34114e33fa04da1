/*
 * Shows and hides the alert through signals of the event manager, with one flag so that repeated
 * hiding sends nothing more.
 */
#include "social/auth/waiting_alert.h"

#include "base/async/answer.h"
#include "framework/event_manager.h"

namespace velkor::social {

Task<> WaitingAlert::CoShow(std::string textKey) {
  // Set before the wait, so that hiding the alert before it has been seen still sends the signal.
  isShown_ = true;
  Answer<> seen;
  events_.showWaitingAlertSignal.Dispatch(true, std::move(textKey), [seen = seen.Giver()](auto&) { seen(); }, false);
  co_await seen;
}

Task<> WaitingAlert::CoHide() {
  if (!std::exchange(isShown_, false)) co_return;
  Answer<> gone;
  events_.hideWaitingAlertSignal.Dispatch(gone.Giver());
  co_await gone;
}

void WaitingAlert::Hide() {
  if (std::exchange(isShown_, false)) events_.hideWaitingAlertSignal.Dispatch({});
}

}  // namespace velkor::social
