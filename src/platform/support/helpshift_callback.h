/*
 * Declares the receiver of the support desk's events, which sits between the desk and whoever
 * shows the unread count. The desk's callbacks come in as text; the count goes out through a
 * getter and a signal that change together. The other callbacks leave the object as it was, which
 * is why they are const.
 */
#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <string_view>

namespace velkor::platform {

/// Receives the support desk's events and keeps the count of unread messages. What players write is never logged.
class HelpshiftCallback {
 public:
  // The desk, the rating logger and the log are held by reference and must outlive this object.
  INJECT(HelpshiftCallback(ISupportDesk& desk, analytics::AppRatingBILogger& rating, Named<Logger, "HELPSHIFT"> log))
      : desk_(desk), rating_(rating), log_(log) {}

  int UnreadMessagesCount() const { return unreadMessagesCount_; }
  /// Latched.
  ReadOnlySignal<int>& UnreadMessagesCountSignal() { return unreadMessagesCountSignal_; }

  // The texts are views that need to be valid only during the call, since none of them is stored.
  void HelpshiftSessionBegan(std::string_view message) const;
  void HelpshiftSessionEnded(std::string_view message) const;
  void AlertToRateAppAction(std::string_view result) const;
  void DidReceiveNotificationCount(std::string_view count) const;
  void DidReceiveInAppNotificationCount(std::string_view count) const;
  void DidReceiveUnreadMessagesCount(std::string_view count);
  void UpdateMetaData(std::string_view text) const;
  void DidCheckIfConversationActive(std::string_view text) const;
  void NewConversationStarted(std::string_view message) const;
  void ConversationEnded() const;
  void UserRepliedToConversation(std::string_view message) const;
  void UserCompletedCustomerSatisfactionSurvey(std::string_view json) const;

 private:
  ISupportDesk& desk_;
  analytics::AppRatingBILogger& rating_;
  Logger& log_;
  // Starts at 0, so a first report of 0 is no change and isn't published.
  int unreadMessagesCount_ = 0;
  Signal<int> unreadMessagesCountSignal_;
};

}  // namespace velkor::platform
