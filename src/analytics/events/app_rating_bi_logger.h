/*
 * Turns the steps of the rating dialog into events without details and hands them to the tracker
 * at once. It keeps no state and doesn't check the order of the steps, so callers must report each
 * as it happens.
 */
#pragma once

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/reflect/inject.h"

namespace velkor::analytics {

/// The steps of asking the player to rate the app.
class AppRatingBILogger {
 public:
  INJECT(AppRatingBILogger(IEventTracker& tracker)) : tracker_(tracker) {}

  void LogAppRatingDialogOpen() { tracker_.LogEvent(BIEventsList::AppRatingDialogOpen, {}); }
  void LogSendFeedbackInAppRating() { tracker_.LogEvent(BIEventsList::SendFeedbackInAppRating, {}); }
  void LogAppRatingDialogClose() { tracker_.LogEvent(BIEventsList::AppRatingDialogClose, {}); }
  void LogRateInStore() { tracker_.LogEvent(BIEventsList::RateInStore, {}); }

 private:
  IEventTracker& tracker_;
};

}  // namespace velkor::analytics
