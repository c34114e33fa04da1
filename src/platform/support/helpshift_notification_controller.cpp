/*
 * Keeps the badge in step with the unread messages: it shows the count on the first frame and
 * again after each signal, reading the current number from `support_`, which has to be injected
 * before that.
 */
#include "platform/support/helpshift_notification_controller.h"

#include "engine/templates/fields.h"
#include "engine/text/text.h"
#include "platform/support/helpshift_callback.h"

namespace velkor::platform {

void Describe(Fields& f, HelpshiftNotificationController& controller) { f("AlertBadge", controller.alertBadge_); }

void HelpshiftNotificationController::OnFirstFrame() {
  if (!alertBadge_) alertBadge_ = Object().Find("AlertBadge");
  Keep(support_->UnreadMessagesCountSignal().AddListener([this](int) { ShowCount(); }));
  // The count may have arrived before the listener was added, so it is also shown once without a
  // signal.
  ShowCount();
}

void HelpshiftNotificationController::ShowCount() const {
  // Without a badge in the field or among the children, there is nothing to update.
  if (!alertBadge_) return;
  const int count = support_->UnreadMessagesCount();
  alertBadge_->SetActive(count > 0);
  if (Text* text = alertBadge_->GetComponentInChildren<Text>(true)) text->SetText(std::to_string(count));
}

}  // namespace velkor::platform
