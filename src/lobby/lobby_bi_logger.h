#pragma once

#include "base/reflect/inject.h"
#include "lobby/forward.h"
#include "sequencer/routing/event_action.h"

#include <string>

namespace velkor::lobby {

/// Reports how long a lobby takes to open, and that it was seen.
class LobbyBILogger {
 public:
  INJECT(LobbyBILogger(analytics::IEventTracker& tracker)) : tracker_(tracker) {}

  void LogLoadingStart(sequencer::EventAction action);
  /// For the action of the last start.
  void LogLoadingComplete();
  void LogViewed(bool isHome);

 private:
  analytics::AWSBIEventDetails CreateDetails() const;
  std::string TimerKey() const;

  analytics::IEventTracker& tracker_;
  sequencer::EventAction action_;
};

}  // namespace velkor::lobby
