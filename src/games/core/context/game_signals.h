#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"

namespace velkor::games {

/// The moments of one game's life cycle that features can join. The game waits for the listeners' tasks.
struct GameSignals {
  INJECT(GameSignals(CoroutineRunner& runner))
      : loadInventorySignal(runner),
        loadComponentsSignal(runner),
        buildScreensSignal(runner),
        bonusGameRerouteHandleSignal(runner) {}

  // After each load of the state, in this order.
  CoroutineSignal<> loadInventorySignal;
  CoroutineSignal<> loadComponentsSignal;  // further documents, such as that of the jackpots

  /// The screens of the game's own document are built; those of further documents follow.
  CoroutineSignal<> buildScreensSignal;
  /// The loaded game is about to hand over to another action.
  CoroutineSignal<> bonusGameRerouteHandleSignal;
  /// A sub-game's intro begins.
  Signal<> gameStartedSignal;
};

/// A bonus game that ran within another game has ended. One for the application.
class ResumeSignal : public Signal<> {};

}  // namespace velkor::games
