#include "startup/startup_controller.h"

#include "base/async/answer.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/mobile_server.h"
#include "network/startup_api_controller.h"
#include "network/transport/network_manager.h"
#include "network/transport/retry_backoff.h"

namespace velkor::startup {

Task<> StartupController::CoLoopStartupUntilSuccess() {
  for (network::RetryBackoff backoff(clock_);;) {
    const int endsOfPlay = server_.EndsOfPlay();
    const bool isOffline = !network_.IsReachable();
    if (co_await api_.CoStartup()) co_return;
    while (isOffline && !network_.IsReachable()) {  // the player has chosen to play offline
      co_await RealSeconds(1);
      backoff = network::RetryBackoff(clock_);
    }
    if (server_.EndsOfPlay() != endsOfPlay) {
      // The player has been told why, and that dialog leads to a restart, which fetches the state.
      Answer<> applied;
      const Subscription restart = steps_.applied.AddOnce(applied.Giver());
      co_await applied;
      co_return;
    }
    if (!backoff.IsOver()) {
      co_await backoff.Pause();
      continue;
    }
    Answer<> dismissed;
    dialogs_.ShowNetworkErrorDialog(dismissed.Giver());
    co_await dismissed;
    backoff = network::RetryBackoff(clock_);
  }
}

}  // namespace velkor::startup
