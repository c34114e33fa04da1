#pragma once

#include "base/inject.h"
#include "base/task_loop.h"
#include "network/neighbours.h"

namespace velkor::network {
class StartupApiController;
}

namespace velkor::startup {

/// Fetches the player's whole state, at the start, at restarts and when the server has lost the session.
class StartupController final : public network::IStartupController {
 public:
  INJECT(StartupController(CoroutineRunner& runner, network::StartupApiController& api,
                           network::INetworkErrorHandler& dialogs));

  /// Asks again, with longer and longer pauses, until the state has arrived and is applied.
  TaskHandle LoopStartupUntilSuccess() override;

 private:
  Task<> CoLoopStartup();

  network::StartupApiController& api_;
  network::INetworkErrorHandler& dialogs_;
  TaskScope tasks_;
};

}  // namespace velkor::startup
