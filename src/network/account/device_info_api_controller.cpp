#include "network/account/device_info_api_controller.h"

#include "network/account/native_bridge.h"
#include "network/network_events.h"

namespace velkor::network {

DeviceInfoApiController::DeviceInfoApiController(ApiServices& api, INativeBridge& device, NetworkEvents& events)
    : ApiController(api, api.endPoints.deviceInfo), device_(device), events_(events) {}

TaskHandle DeviceInfoApiController::UploadDeviceInfo() {
  const Json info = Json::Object({{"DeviceName", device_.DeviceName()},
                                  {"MemorySizeMegabytes", device_.MemorySizeMegabytes()},
                                  {"ModelName", device_.ModelName()},
                                  {"OperatingSystemName", device_.OperatingSystem()},
                                  {"ProcessorName", device_.ProcessorName()}});
  const auto onFailure = [this](const Transaction&) {
    events_.reportSignal.Dispatch(NetworkEvent::DeviceInfoFailure, {});
    return true;
  };
  return Send<>(Request::Put(GetPath(), info), {.recovery = RecoveryStrategy::NoRecovery, .onFailure = onFailure},
                [this](std::monostate&) {
                  events_.reportSignal.Dispatch(NetworkEvent::DeviceInfoSuccess, {});
                  return ApiCallbackResult::Ok;
                })
      .Detach();
}

}  // namespace velkor::network
