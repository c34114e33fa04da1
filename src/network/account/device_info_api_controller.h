#pragma once

#include "network/controllers/api_controller.h"

namespace velkor::network {

struct NetworkEvents;

/// Describes the device to the server, when that asks for it.
class DeviceInfoApiController : public ApiController {
 public:
  INJECT(DeviceInfoApiController(ApiServices& api, INativeBridge& device, NetworkEvents& events));
  TaskHandle UploadDeviceInfo();

 private:
  INativeBridge& device_;
  NetworkEvents& events_;
};

}  // namespace velkor::network
