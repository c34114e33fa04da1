#include "base/text/text.h"
#include "server/translations.h"
#include "server/world.h"

namespace velkor::server {

namespace {

using Page = OrderedMap<std::string, std::string>;  // its text by language

/// In the first of the languages, separated by commas, that the page has, or else in English.
std::string Translate(const Page& page, std::string_view acceptedLanguages) {
  for (const std::string_view entry : Split(acceptedLanguages, ',')) {
    const std::string_view accepted = Trim(entry);
    const bool isSimplified = accepted.starts_with("zh-Hans") || accepted.starts_with("zh-CN");
    for (const auto& [language, text] : page) {
      if (accepted.starts_with(language.substr(0, 2))) return isSimplified ? ToSimplifiedChinese(text) : text;
    }
  }
  return page.At("en");
}

}  // namespace

/// The web pages that the help dialog links to: the texts of rules/Pages.json.
void AddPages(Routes& routes, World& world) {
  using Pages = OrderedMap<std::string, Page>;
  world.rulesTypes.Add<Pages>("Pages", "page");
  routes.OnOpen("GET pages/*", [&world](Call& call) {
    const Page* page = world.Rules<Pages>("Pages").Find(call.arguments[0]);
    if (!page) throw Refusal(404, "There is no such page.");
    call.reply.headers.Set("Content-Type", "text/plain; charset=utf-8");
    // The game asks for the player's language; anybody else gets the browser's.
    const std::string& language = call.query["language"];
    call.reply.body = Translate(*page, language.empty() ? call.request.headers["Accept-Language"] : language);
    return Json();
  });
}

}  // namespace velkor::server
