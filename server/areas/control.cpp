#include "server/world.h"

namespace velkor::server {

/// For tests and for whoever wants to see what the client does when things go wrong.
void AddControl(Routes& routes, World& world) {
  routes.OnOpen("POST control/misbehave", [&world](Call& call) {
    world.misbehaviours.Add(Read<Misbehaviour>(call.body));
    return Json::Object();
  });
  routes.OnOpen("POST control/behave", [&world](Call&) {
    world.misbehaviours.Clear();
    return Json::Object();
  });
}

}  // namespace velkor::server
