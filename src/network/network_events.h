#pragma once

#include "base/async/signal.h"
#include "base/reflect/enum_names.h"

#include <string>

namespace velkor::network {

/// What calls to the server report to the analytics.
enum class NetworkEvent {
  CreateDeviceAccountSuccess,
  CreateDeviceAccountFailure,
  ServerRequestDuringLoginError,
  StartupInfoSuccess,
  StartupInfoFailure,
  DeviceInfoSuccess,
  DeviceInfoFailure,
};
ENUM_NAMES(NetworkEvent, CreateDeviceAccountSuccess, CreateDeviceAccountFailure, ServerRequestDuringLoginError,
           StartupInfoSuccess, StartupInfoFailure, DeviceInfoSuccess, DeviceInfoFailure)

struct NetworkEventDetails {
  std::string url = {};
  std::string errorString = {};
  std::string errorCode = {};  // the HTTP status
};

struct NetworkEvents {
  Signal<NetworkEvent, NetworkEventDetails> reportSignal;
  Signal<> sessionEndedSignal;  // for the partner's event tracker
};

}  // namespace velkor::network
