#pragma once

#include "base/reflect/uses.h"
#include "devtools/forward.h"

namespace velkor::devtools {

/// What an operating system does to the app: "/deeplink/<link>", "/device/pause" and "/device/resume".
void AddDeviceRoutes(AutomationServer& server, Uses<Device, platform::NativeBridge> root);

}  // namespace velkor::devtools
