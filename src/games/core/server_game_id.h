#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <string>

namespace velkor::games {

/// The id of this context's game in the paths of the game server. A bonus game has that of the game that opened it.
class ServerGameId {
 public:
  INJECT(ServerGameId(const Source<sequencer::EventAction>& action, const sequencer::GameManifestModel& games))
      : action_(action), games_(games) {}

  /// Throws a `ConfigException` when the manifest lacks the game.
  std::string Get() const;

 private:
  const Source<sequencer::EventAction>& action_;
  const sequencer::GameManifestModel& games_;
};

}  // namespace velkor::games
