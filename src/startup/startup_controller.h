#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/i_network_error_handler.h"
#include "network/i_startup_controller.h"
#include "startup/forward.h"

namespace velkor::startup {

/// Fetches the player's whole state, at the start, at restarts and when the server has lost the session.
class StartupController final : public network::IStartupController {
 public:
  INJECT(StartupController(CoroutineRunner& runner, network::StartupApiController& api,
                           const network::MobileServer& server, network::StartupReplySteps& steps,
                           network::INetworkErrorHandler& dialogs, const network::NetworkManager& network))
      : clock_(runner.Loop().Clock()),
        api_(api),
        server_(server),
        steps_(steps),
        dialogs_(dialogs),
        network_(network) {}

  /// Asks again, with longer and longer pauses and then a dialog, until the state has arrived and is applied.
  Task<> CoLoopStartupUntilSuccess() override;

 private:
  const FrameClock& clock_;
  network::StartupApiController& api_;
  const network::MobileServer& server_;
  network::StartupReplySteps& steps_;
  network::INetworkErrorHandler& dialogs_;
  const network::NetworkManager& network_;
};

}  // namespace velkor::startup
