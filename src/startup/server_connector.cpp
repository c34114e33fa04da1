/*
 * Takes the boot from no connection to a player's state. CoConnect resets the network, waits until
 * it is reachable, creates an anonymous account if there is none, loads the manifest and ends with
 * CoFetchPlayerState, which can also be called alone. That one goes either through a forced
 * sign-in or through the start-up request. Each stage reports 0 when it begins and 1 when it ends,
 * except the forced sign-in, which reports nothing itself.
 */
#include "startup/server_connector.h"

#include "base/async/answer.h"
#include "base/async/subscription.h"
#include "base/log/log.h"
#include "config/documents/yendra_manifest_loader.h"
#include "framework/loading_progress.h"
#include "network/account/anonymous_account_creater.h"
#include "network/account/i_sign_in_flow.h"
#include "network/i_network_error_handler.h"
#include "network/i_startup_controller.h"
#include "network/transport/network_manager.h"

namespace velkor::startup {

using namespace network;

using State = BootstrapProgressState;

ServerConnector::ServerConnector(NetworkManager& network, IStartupController& startup, ISignInFlow& signIn,
                                 INetworkErrorHandler& dialogs, config::YendraManifestLoader& manifest,
                                 AnonymousAccountCreater& accounts, LoadingProgressModel& progress,
                                 Named<Logger, "NETWORK"> log)
    : network_(network),
      startup_(startup),
      signIn_(signIn),
      dialogs_(dialogs),
      manifest_(manifest),
      accounts_(accounts),
      progress_(progress),
      log_(log) {}

Task<> ServerConnector::CoConnect() {
  progress_.SetBootstrapLoadingProgressState(State::InitializingSocialSdk, 0);
  network_.Reset();
  co_await NextFrame();
  co_await CoWaitForNetwork();
  progress_.SetBootstrapLoadingProgressState(State::InitializingSocialSdk, 1);

  if (!accounts_.HasAnyAccount()) {
    progress_.SetBootstrapLoadingProgressState(State::CreatingAccount, 0);
    // Set before the account is made and not cleared afterwards, so it holds for the life of this
    // object.
    isFreshInstall_ = true;
    co_await accounts_.CreateAnonymousAccount();
    progress_.SetBootstrapLoadingProgressState(State::CreatingAccount, 1);
  }

  progress_.SetBootstrapLoadingProgressState(State::LoadingManifest, 0);
  co_await manifest_.LoadManifest([] { return TaskHandle(); });
  progress_.SetBootstrapLoadingProgressState(State::LoadingManifest, 1);

  co_await CoFetchPlayerState();
}

Task<> ServerConnector::CoFetchPlayerState() {
  if (signIn_.IsForced()) co_return co_await CoForceSignIn();
  progress_.SetBootstrapLoadingProgressState(State::LoadingPlayerState, 0);
  co_await startup_.CoLoopStartupUntilSuccess();
  progress_.SetBootstrapLoadingProgressState(State::LoadingPlayerState, 1);
}

// Each round logs, pauses 2 seconds and shows the dialog. Whether the network is reachable is
// looked at again only after the answer.
Task<> ServerConnector::CoWaitForNetwork() {
  while (!network_.IsReachable()) {
    log_.Error("NO CONNECTION");
    co_await RealSeconds(2);
    Answer<> retry;
    dialogs_.ShowNetworkUnreachableDialog(retry.Giver(), nullptr);
    co_await retry;
  }
}

Task<> ServerConnector::CoForceSignIn() {
  TaskHandle login;
  const Subscription cancel([&login] { login.Stop(); });  // a boot that begins anew starts its own
  for (bool isFirst = true;; isFirst = false) {
    login = signIn_.Login("force");
    co_await login;
    if (signIn_.IsLoggedIn()) co_return;
    Answer<> retry;  // from the second failure on the player decides when to try again
    if (!isFirst) {
      network_.IsConnectionLost() ? dialogs_.ShowNetworkErrorDialog(retry.Giver())
                                  : dialogs_.ShowSignInNeededDialog(retry.Giver());
    }
    // The first failure skips the dialog and waits 1 second. From the second on, a true answer
    // tries again at once and a false one waits the second too.
    if (isFirst || !co_await retry) co_await RealSeconds(1);
  }
}

}  // namespace velkor::startup
