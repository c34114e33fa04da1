#pragma once

namespace velkor {
class Services;
}

namespace velkor::devtools {

class AutomationServer;

/// What an operating system does to the app: "/deeplink/<link>", "/device/pause" and "/device/resume".
void AddDeviceRoutes(AutomationServer& server, Services& root);

}  // namespace velkor::devtools
