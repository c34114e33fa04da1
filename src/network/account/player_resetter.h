#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"

namespace velkor::network {

/// Forgets what the program knows of the player, when another account takes over. Every feature that keeps some of it
/// listens to the three signals.
class PlayerResetter {
 public:
  INJECT(PlayerResetter(SessionController& session, EventManager& events, PlayerPrefs& prefs))
      : session_(session), events_(events), prefs_(prefs) {}
  void Reset();

 private:
  SessionController& session_;
  EventManager& events_;
  PlayerPrefs& prefs_;
};

}  // namespace velkor::network
