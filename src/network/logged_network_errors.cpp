/*
 * Logs the dialog's name, then starts a coroutine that waits three seconds and runs the action if
 * there is one.
 */
#include "network/logged_network_errors.h"

#include "base/log/log.h"

namespace velkor::network {

namespace {

Task<> CoChoose(INetworkErrorHandler::Action action) {
  co_await RealSeconds(3);
  if (action) action();
}

}  // namespace

void LoggedNetworkErrors::Show(std::string_view dialog, Action action) {
  log_.Warn("The network {} dialog would show now.", dialog);
  tasks_.Start(CoChoose(std::move(action)));
}

}  // namespace velkor::network
