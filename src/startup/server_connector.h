#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "startup/forward.h"

namespace velkor::startup {

/// The step of the boot that gets the player an account, the list of configuration documents, and the player's state.
class ServerConnector {
 public:
  INJECT(ServerConnector(network::NetworkManager& network, network::IStartupController& startup,
                         network::ISignInFlow& signIn, network::INetworkErrorHandler& dialogs,
                         config::YendraManifestLoader& manifest, network::AnonymousAccountCreater& accounts,
                         LoadingProgressModel& progress, Named<Logger, "NETWORK"> log));

  /// Ends once the player can play. Until then it repeats what fails, and asks the player where that helps.
  Task<> CoConnect();
  /// Its last step, which a restart repeats: signs in where that is forced, and applies the start-up reply.
  Task<> CoFetchPlayerState();
  /// Whether this device got its first account since the program's start. The tutorials begin then.
  bool IsFreshInstall() const { return isFreshInstall_; }

 private:
  Task<> CoWaitForNetwork();
  Task<> CoForceSignIn();

  network::NetworkManager& network_;
  network::IStartupController& startup_;
  network::ISignInFlow& signIn_;
  network::INetworkErrorHandler& dialogs_;
  config::YendraManifestLoader& manifest_;
  network::AnonymousAccountCreater& accounts_;
  LoadingProgressModel& progress_;
  Logger& log_;
  bool isFreshInstall_ = false;
};

}  // namespace velkor::startup
