/*
 * Adds routes that open a deep link or pause and resume the device, as the system would. The
 * handlers keep a copy of `root` and look up the service when they are called.
 */
#include "devtools/automation/device_routes.h"

#include "base/text/text.h"
#include "devtools/automation/automation_server.h"
#include "engine/device/device.h"
#include "platform/native_bridge.h"

namespace velkor::devtools {
namespace {

using Request = AutomationServer::Request;

/// The link's query arrives as the request's own, which may also hold the automation token.
std::string LinkOf(const Request& request, std::string_view path) {
  std::string link(path.substr(path.empty() ? 0 : 1));
  char separator = '?';
  for (const std::string_view part : Split(request.query, '&')) {
    // A parameter of the link itself that is called "token" is left out as well.
    if (part.empty() || part.starts_with("token=")) continue;
    // Gives '?' before the first part that is kept and '&' before the later ones, even if the
    // token came first.
    link += std::exchange(separator, '&');
    link += part;
  }
  return link;
}

}  // namespace

void AddDeviceRoutes(AutomationServer& server, Uses<Device, platform::NativeBridge> root) {
  server.AddRoute("/deeplink", [root](const Request& request, std::string_view path) {
    const std::string link = LinkOf(request, path);
    if (link.empty()) return AutomationServer::Text("This needs a link.\n", 400);
    root.Get<platform::NativeBridge>().OpenDeeplink(link);
    return AutomationServer::Text("");
  });
  for (const bool isPaused : {true, false}) {
    server.AddRoute(isPaused ? "/device/pause" : "/device/resume", [root, isPaused](const Request&, std::string_view) {
      root.Get<Device>().SetPaused(isPaused);
      return AutomationServer::Text("");
    });
  }
}

}  // namespace velkor::devtools
