#pragma once

#include "network/controllers/api_controller.h"
#include "network/forward.h"

namespace velkor::network {

/// Describes the device to the server, when that asks for it.
class DeviceInfoApiController : public ApiController {
 public:
  INJECT(DeviceInfoApiController(ApiDependencies& api, Device& device, NetworkEvents& events));
  TaskHandle UploadDeviceInfo();

 private:
  Device& device_;
  NetworkEvents& events_;
};

}  // namespace velkor::network
