#pragma once

#include "network/controllers/api_controller.h"
#include "network/forward.h"

namespace velkor::network {

/// Sees to it that the device has an account to play with.
class AnonymousAccountCreater : public ApiController {
 public:
  INJECT(AnonymousAccountCreater(ApiDependencies& api, CoroutineRunner& runner, const DeviceProfile& device,
                                 StoredCredentials& credentials, INetworkErrorHandler& dialogs, NetworkEvents& events,
                                 Named<Logger, "NETWORK"> log));

  bool HasAnyAccount() const;
  /// Ends once an account is stored; at once when there is one. One task, however many ask for it.
  TaskHandle CreateAnonymousAccount();

 private:
  Task<> CoCreateAnonymousAccount();
  Task<> CoPostDeviceUser();

  const DeviceProfile& device_;
  StoredCredentials& credentials_;
  INetworkErrorHandler& dialogs_;
  NetworkEvents& events_;
  Logger& log_;
  const FrameClock& clock_;
  TaskHandle creating_;
  TaskScope tasks_;
};

}  // namespace velkor::network
