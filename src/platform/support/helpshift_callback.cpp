/*
 * Translates the support desk's callbacks into log lines, rating analytics and one stored number.
 * Several events only prompt a new request for the unread count; `DidReceiveUnreadMessagesCount`
 * alone changes it and tells the listeners. Where a callback may carry a conversation or personal
 * data, only its size is logged.
 */
#include "platform/support/helpshift_callback.h"

#include "analytics/events/app_rating_bi_logger.h"
#include "base/log/log.h"
#include "base/text/text.h"
#include "platform/support/i_support_desk.h"

namespace velkor::platform {

void HelpshiftCallback::HelpshiftSessionBegan(std::string_view message) const {
  log_.Info("Session was initiate by user with message: {}", message);
}

void HelpshiftCallback::HelpshiftSessionEnded(std::string_view message) const {
  log_.Info("Session ended by user with message: {}", message);
  // The player may have read messages during the session, so the old count can be out of date.
  desk_.RequestUnreadMessagesCount();
}

// The result is one of a few fixed codes. Closing, feedback and success each go to analytics; a
// failure is only logged as an error, and an unknown code leaves just the first log line.
void HelpshiftCallback::AlertToRateAppAction(std::string_view result) const {
  log_.Info("User action on alert :{}", result);
  if (result == "HS_RATE_ALERT_CLOSE") {
    log_.Info("User closes review alert.");
    rating_.LogAppRatingDialogClose();
  } else if (result == "HS_RATE_ALERT_FEEDBACK") {
    log_.Info("User goes to conversation screen.");
    rating_.LogSendFeedbackInAppRating();
  } else if (result == "HS_RATE_ALERT_SUCCESS") {
    log_.Info("User goes to rate the app.");
    rating_.LogRateInStore();
  } else if (result == "HS_RATE_ALERT_FAIL") {
    log_.Error("Unable to show the review alert.");
  }
}

// The count given here is logged but not stored. The desk is asked for the unread count instead,
// so the number that listeners see has a single source.
void HelpshiftCallback::DidReceiveNotificationCount(std::string_view count) const {
  log_.Info("Notification async count : {}", count);
  desk_.RequestUnreadMessagesCount();
}

void HelpshiftCallback::DidReceiveInAppNotificationCount(std::string_view count) const {
  log_.Info("In-app Notification count : {}", count);
  desk_.RequestUnreadMessagesCount();
}

void HelpshiftCallback::DidReceiveUnreadMessagesCount(std::string_view count) {
  log_.Info("Unread message count : {}", count);
  // The count arrives as text. If it isn't a number, the last good count stays and nobody is told.
  const std::optional<int> number = ParseInteger<int>(count);
  if (!number || *number == unreadMessagesCount_) return;
  // Stored before publishing, so a listener that calls `UnreadMessagesCount` gets the new number.
  // After "3", another "3" publishes nothing, while "0" publishes 0.
  unreadMessagesCount_ = *number;
  unreadMessagesCountSignal_.Publish(*number);
}

// Logs the length in place of the text, as do the other callbacks that receive free content.
void HelpshiftCallback::UpdateMetaData(std::string_view text) const {
  log_.Info("Update meta data received from HelpShift with message: {} bytes", text.size());
}

void HelpshiftCallback::DidCheckIfConversationActive(std::string_view text) const {
  log_.Info("Conversation active status : {}", text);
}

void HelpshiftCallback::NewConversationStarted(std::string_view message) const {
  log_.Info("New conversation started, received message: {} bytes", message.size());
}

void HelpshiftCallback::ConversationEnded() const { log_.Info("Conversation ended."); }

// The message is compared with known phrases and never logged itself. One that matches none is
// dropped without a trace.
void HelpshiftCallback::UserRepliedToConversation(std::string_view message) const {
  if (message == "User accepted the solution") {
    log_.Info("User has accepted the solution to his problem");
  } else if (message == "User rejected the solution") {
    log_.Info("User has rejected the solution provided to his problem");
  } else if (message == "User sent a screenshot") {
    log_.Info("User has provided a screenshot to his problem");
  }
}

void HelpshiftCallback::UserCompletedCustomerSatisfactionSurvey(std::string_view json) const {
  log_.Info("Customer satisfaction information : {} bytes", json.size());
}

}  // namespace velkor::platform
