/*
 * Starts sessions from the headers of the request, and answers heartbeats with the server's UTC
 * time as ISO text.
 */
#include "base/time/device_clock.h"
#include "server/world.h"

namespace velkor::server {

void AddSessions(Routes& routes, World& world) {
  routes.OnOpen("POST session", [&world](Call& call) { return world.sessions.Start(call.request.headers); });
  routes.On("GET heartbeat", [&world](Call&) { return Json::Object({{"ServerTime", world.clock.UtcNow().ToIso()}}); });
}

}  // namespace velkor::server
