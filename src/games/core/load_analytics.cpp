/*
 * Measures how long a game takes to load and logs an event at both ends. The two functions share
 * one named timer of the tracker, so the start has to be logged before the completion for the time
 * to cover the load.
 */
#include "games/core/load_analytics.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/event_action_context.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"
#include "sequencer/routing/event_action.h"

#include <string_view>

namespace velkor::games {

namespace {
constexpr std::string_view kLoadTimer = "Game";
}

void LogLoadStart(analytics::IEventTracker& tracker, const analytics::BIEvent& event,
                  analytics::AWSBIEventDetails details, const sequencer::EventAction& action) {
  // Merges into the by-value copy, so the caller's details stay as they were.
  if (action.triggeringContext) details.Merge(action.triggeringContext->loggingDetails);
  tracker.Timer().Start(kLoadTimer, true);
  tracker.LogEvent(event, details);
}

void LogLoadComplete(analytics::IEventTracker& tracker, const analytics::BIEvent& event,
                     analytics::AWSBIEventDetails details) {
  tracker.Timer().Start(kLoadTimer);
  details.loadTime = tracker.Timer().GetTimeMiliseconds(kLoadTimer, true);
  tracker.LogEvent(event, details);
}

}  // namespace velkor::games
