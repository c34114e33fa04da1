#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "devtools/forward.h"

#include <string>

namespace velkor::devtools {

/// The Lua tester: boots straight into one game, with null services for the features around it. The back button opens
/// the game again with freshly read documents and scripts.
class ZinthTester {
 public:
  /// As one of several scenes it shows the game alone, without HUD or controls.
  enum class Mode { Solo, MultiContext };

  /// Starts the program, in place of `Program::Start`. `gameName` is an id of the game manifest.
  ZinthTester(startup::Program& program, std::string gameName, Mode mode = Mode::Solo);

 private:
  TaskHandle Boot();
  Task<> CoAppBootstrap();
  TaskHandle OpenGame();
  Task<> CoRestartGame();

  Context& root_;
  const std::string gameName_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::devtools
