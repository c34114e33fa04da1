#include "startup/startup_controller.h"

#include "base/async/answer.h"
#include "network/controllers/startup_api_controller.h"

namespace velkor::startup {

Task<> StartupController::CoLoopStartupUntilSuccess() {
  for (int pause = 1; !co_await api_.CoStartup(); ++pause) {
    co_await RealSeconds(pause);
    Answer<> dismissed;
    dialogs_.ShowNetworkErrorDialog(dismissed.Giver());
    co_await dismissed;
  }
}

}  // namespace velkor::startup
