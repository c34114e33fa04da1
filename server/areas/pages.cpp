#include "server/areas.h"

namespace velkor::server {

/// The web pages that the help dialog links to: the texts of rules/Pages.json.
void AddPages(Routes& routes, World& world) {
  world.rulesTypes.Add<Json>("Pages");
  routes.OnOpen("GET pages/*", [&world](Call& call) {
    const Json pages = world.ReadRules("Pages");
    const Json& page = pages[call.arguments[0]];
    if (!page) throw Refusal(404, "There is no such page.");
    call.reply.headers.Set("Content-Type", "text/plain; charset=utf-8");
    call.reply.body = page.AsText();
    return Json();
  });
}

}  // namespace velkor::server
