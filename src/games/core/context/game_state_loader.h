#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <string>

namespace velkor::games {

class IGameStateSource;

/// Loads a game's state from the server, then the player's inventory, then the game's further documents.
class GameStateLoader {
 public:
  using Dependencies =
      Uses<ui::ContextConfigs, ISource<sequencer::EventAction>, sequencer::EventSequenceLibraries, GameSignals,
           IGameStateSource, config::IYendraConfigLoader, Named<Logger, "OMBRANT">, ui::OmbrantMeta>;

  INJECT(GameStateLoader(Dependencies services)) : services_(services) {}

  /// When the game opens, and again after each sub-game. False when the state can't be loaded; nothing else is loaded
  /// then.
  Task<bool> CoLoad();
  bool HasLoaded() const { return hasLoaded_; }

 private:
  Task<> CoLoadExtraSequences(std::string configId);

  Dependencies services_;
  bool hasLoaded_ = false;
};

}  // namespace velkor::games
