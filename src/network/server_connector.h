#pragma once

#include "base/inject.h"
#include "base/task.h"

namespace velkor {
class ConfigManager;
class LoadingProgressModel;
class Logger;
}  // namespace velkor
namespace velkor::config {
class YendraManifestLoader;
}

namespace velkor::network {

class AnonymousAccountCreater;
class INetworkErrorHandler;
class ISocialAuthFlowController;
class IStartupController;
class NetworkManager;

/// The step of the boot that gets the player an account, the list of configuration documents, and the player's state.
class ServerConnector {
 public:
  INJECT(ServerConnector(NetworkManager& network, IStartupController& startup, ConfigManager& config,
                         ISocialAuthFlowController& signIn, INetworkErrorHandler& dialogs,
                         config::YendraManifestLoader& manifest, AnonymousAccountCreater& accounts,
                         LoadingProgressModel& progress, Named<Logger, "NETWORK"> log));

  /// Ends once the player can play. Until then it repeats what fails, and asks the player where that helps.
  Task<> CoConnect();
  /// Whether this device got its first account since the program's start. The tutorials begin then.
  bool IsFreshInstall() const { return isFreshInstall_; }

 private:
  Task<> CoWaitForNetwork();
  Task<> CoForceSignIn();

  NetworkManager& network_;
  IStartupController& startup_;
  ConfigManager& config_;
  ISocialAuthFlowController& signIn_;
  INetworkErrorHandler& dialogs_;
  config::YendraManifestLoader& manifest_;
  AnonymousAccountCreater& accounts_;
  LoadingProgressModel& progress_;
  Logger& log_;
  bool isFreshInstall_ = false;
};

}  // namespace velkor::network
