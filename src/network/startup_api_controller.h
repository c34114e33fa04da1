#pragma once

#include "network/controllers/api_controller.h"
#include "network/forward.h"

namespace velkor::network {

class IStartupLocale;
class IStartupResponseProcessor;

/// Asks for the player's whole state.
class StartupApiController : public ApiController {
 public:
  INJECT(StartupApiController(ApiDependencies& api, const DeviceProfile& device, const IStartupLocale& locale,
                              IStartupResponseProcessor& processor, const DeviceClock& clock, NetworkEvents& reports));

  /// One request; whether a reply came and the state has been applied. `Background` keeps it from asking the player.
  Task<bool> CoStartup(CallKind kind = Essential);

 private:
  Request MakeRequest() const;

  const DeviceProfile& device_;
  const IStartupLocale& locale_;
  IStartupResponseProcessor& processor_;
  const DeviceClock& clock_;
  NetworkEvents& reports_;
};

}  // namespace velkor::network
