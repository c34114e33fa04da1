#pragma once

#include "base/reflect/uses.h"

namespace velkor {
class Device;
}
namespace velkor::platform {
class NativeBridge;
}

namespace velkor::devtools {

class AutomationServer;

/// What an operating system does to the app: "/deeplink/<link>", "/device/pause" and "/device/resume".
void AddDeviceRoutes(AutomationServer& server, Uses<Device, platform::NativeBridge> root);

}  // namespace velkor::devtools
