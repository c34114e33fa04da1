#include "base/text/text.h"
#include "server/areas.h"

namespace velkor::server {

namespace {

/// In the first language that the browser asks for and the page has, or else in English.
std::string_view Translate(const Json& page, std::string_view acceptedLanguages) {
  for (const std::string_view accepted : Split(acceptedLanguages, ',')) {
    for (const auto& [language, text] : page.Members()) {
      if (Trim(accepted).starts_with(language.substr(0, 2))) return text.AsText();
    }
  }
  return page["en"].AsText();
}

}  // namespace

/// The web pages that the help dialog links to: the texts of rules/Pages.json.
void AddPages(Routes& routes, World& world) {
  world.rulesTypes.Add<Json>("Pages");
  routes.OnOpen("GET pages/*", [&world](Call& call) {
    const Json pages = world.ReadRules("Pages");
    const Json& page = pages[call.arguments[0]];
    if (!page) throw Refusal(404, "There is no such page.");
    call.reply.headers.Set("Content-Type", "text/plain; charset=utf-8");
    call.reply.body = Translate(page, call.request.headers["Accept-Language"]);
    return Json();
  });
}

}  // namespace velkor::server
