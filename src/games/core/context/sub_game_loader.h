#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "games/forward.h"

namespace velkor::games {

/// A game that other games can run within.
class ISubGameHost {
 public:
  virtual ~ISubGameHost() = default;

  /// Reloads its state and goes on.
  virtual void ResumeAfterSubGame() = 0;
};

/// Opens a game within this context's game, such as a slot's bonus game.
class SubGameLoader {
 public:
  using Dependencies = Uses<ui::ConfiguredContexts, FeatureRegistry, GameReloader, ISubGameHost*,
                            Named<Logger, "OMBRANT">, TextureLoader, ui::ViewContainer, ui::ViewLockerManager>;

  INJECT(SubGameLoader(Dependencies services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  /// Ends when the sub-game's intro has begun. One that has nothing to show gives control back to the host; one that
  /// fails to open ends in the host's restart dialog.
  TaskHandle LoadSubGame(const sequencer::EventAction& action);

 private:
  Task<> CoLoad(sequencer::EventAction action);
  /// False when the game reroutes.
  Task<bool> CoOpen(VelkorContextView& game);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::games
