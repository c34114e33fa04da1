#pragma once

#include "games/forward.h"

namespace velkor::games {

/// Logs that the game of this action starts to load, with what its opener wants to have logged.
void LogLoadStart(analytics::IEventTracker& tracker, const analytics::BIEvent& event,
                  analytics::AWSBIEventDetails details, const sequencer::EventAction& action);
/// Logs the time since the last start. It counts once: for another game that finishes after it, such as the second part
/// of a combined bonus game, the time is 0.
void LogLoadComplete(analytics::IEventTracker& tracker, const analytics::BIEvent& event,
                     analytics::AWSBIEventDetails details);

}  // namespace velkor::games
