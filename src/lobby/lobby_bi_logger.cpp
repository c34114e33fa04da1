/*
 * Sends the lobby's loading and viewing events to the tracker. A start stores its action and
 * starts a timer; the completion reads both, so it has to follow its start. The viewed event
 * depends on neither.
 */
#include "lobby/lobby_bi_logger.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/events/event_action_context.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/i_event_tracker.h"

namespace velkor::lobby {

using analytics::AWSBIEventDetails;

void LobbyBILogger::LogLoadingStart(sequencer::EventAction action) {
  // Stored first, because the timer's key and the details are both made from it. A second start
  // replaces the action that a completion reports.
  action_ = std::move(action);
  tracker_.Timer().Start(TimerKey(), true);
  tracker_.LogEvent(analytics::BIEventsList::LobbyLoadingStart, CreateDetails());
}

void LobbyBILogger::LogLoadingComplete() {
  AWSBIEventDetails details = CreateDetails();
  details.loadTime = tracker_.Timer().GetTimeMiliseconds(TimerKey(), true);
  tracker_.LogEvent(analytics::BIEventsList::LobbyLoadingCompleted, details);
}

void LobbyBILogger::LogViewed(bool isHome) {
  AWSBIEventDetails details;
  details.lobbyName = isHome ? AWSBIEventDetails::kLobbyHome : AWSBIEventDetails::kLobbyCollection;
  tracker_.LogEvent(analytics::BIEventsList::LobbyViewed, details);
}

AWSBIEventDetails LobbyBILogger::CreateDetails() const {
  AWSBIEventDetails details =
      action_.triggeringContext ? action_.triggeringContext->loggingDetails : AWSBIEventDetails();
  details.loadingLobbyName = action_.GetLoggingName();
  return details;
}

// The system's name keeps equal ids of different systems on separate timers.
std::string LobbyBILogger::TimerKey() const { return std::string(EnumName(action_.system)) + action_.actionId; }

}  // namespace velkor::lobby
