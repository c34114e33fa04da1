#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"

#include <string>

namespace velkor {
class Context;
}

namespace velkor::startup {
class Program;
}

namespace velkor::devtools {

/// The Lua tester: boots straight into one game, without lobby, tutorial, campaigns or analytics. The back button opens
/// the game again with freshly read documents and scripts.
class ZinthTester {
 public:
  /// Starts the program, in place of `Program::Start`. `gameName` is an id of the game manifest.
  ZinthTester(startup::Program& program, std::string gameName);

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
