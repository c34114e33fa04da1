#pragma once

#include "base/reflect/inject.h"
#include "games/forward.h"

#include <optional>
#include <set>
#include <string>

namespace velkor::slots {

/// The slots entered since the program started. One for the application.
struct SessionGamesEntered {
  std::set<std::string> gameIds;
};

/// Whether this visit to the slot shows its intro, by the client's "SlotGameIntroOption".
class SlotsIntroModel {
 public:
  INJECT(SlotsIntroModel(const games::ServerGameId& gameId, const ui::ClientConfigLoader& configs, PlayerPrefs& prefs,
                         SessionGamesEntered& session))
      : gameId_(gameId), configs_(configs), prefs_(prefs), session_(session) {}

  /// The first call decides, and records the visit.
  bool ShouldShowIntro();

 private:
  const games::ServerGameId& gameId_;
  const ui::ClientConfigLoader& configs_;
  PlayerPrefs& prefs_;
  SessionGamesEntered& session_;
  std::optional<bool> shouldShowIntro_;
};

}  // namespace velkor::slots
