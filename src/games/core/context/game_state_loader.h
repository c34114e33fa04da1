#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"

#include <string>

namespace velkor::games {

/// Loads a game's state from the server, then the player's inventory, then the game's further documents.
class GameStateLoader {
 public:
  INJECT(GameStateLoader(Services& services)) : services_(services) {}

  /// When the game opens, and again after each sub-game. False when the state can't be loaded; nothing else is loaded
  /// then.
  Task<bool> CoLoad();
  bool HasLoaded() const { return hasLoaded_; }

 private:
  Task<> CoLoadExtraSequences(std::string configId);

  Services& services_;
  bool hasLoaded_ = false;
};

}  // namespace velkor::games
