/*
 * Uploads a description of the device in a single background PUT without recovery, and reports
 * success or failure as a network event.
 */
#include "network/account/device_info_api_controller.h"

#include "engine/device/device.h"
#include "network/network_events.h"

namespace velkor::network {

DeviceInfoApiController::DeviceInfoApiController(ApiDependencies& api, Device& device, NetworkEvents& events)
    : ApiController(api, api.endPoints.deviceInfo), device_(device), events_(events) {}

TaskHandle DeviceInfoApiController::UploadDeviceInfo() {
  const DeviceInfo& device = device_.Info();
  // Built before sending, so the request carries the values of this moment.
  const Json info = Json::Object({{"DeviceName", device.name},
                                  {"MemorySizeMegabytes", device.memoryMegabytes},
                                  {"ModelName", device.model},
                                  {"OperatingSystemName", device.operatingSystem},
                                  {"ProcessorName", device.processor}});
  // Reports every failure and answers true, whether or not the server gave an error code.
  const auto onFailure = [this](const Transaction&) {
    events_.reportSignal.Dispatch(NetworkEvent::DeviceInfoFailure, {});
    return true;
  };
  // The callbacks hold `this` and can run after the method has returned, so the controller has to
  // outlive the request.
  return Send<>(Background, Request::Put(GetPath(), info),
                {.recovery = RecoveryStrategy::NoRecovery, .onFailure = onFailure},
                [this](std::monostate&) {
                  events_.reportSignal.Dispatch(NetworkEvent::DeviceInfoSuccess, {});
                  return ApiCallbackResult::Ok;
                })
      .Detach();
}

}  // namespace velkor::network
