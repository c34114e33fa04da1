/*
 * Gives a text in the language asked for, or else in English, and derives simplified Chinese from
 * traditional when a translation lacks it. Translate does so on each call and leaves its argument
 * as it was.
 */
#include "server/translations.h"

#include <opencc/opencc.h>

namespace velkor::server {

std::string ToSimplifiedChinese(const std::string& traditional) {
  // Static, so that the configuration is loaded once, on the first call.
  static const opencc::SimpleConverter kConverter("tw2sp.json");
  constexpr std::string_view kOldSpelling = "帐号", kSpelling = "账号";  // of "account"
  std::string text = kConverter.Convert(traditional);
  // The search goes on from the last replacement; it ends because the new spelling doesn't contain
  // the old one.
  for (size_t at = 0; (at = text.find(kOldSpelling, at)) != std::string::npos;)
    text.replace(at, kOldSpelling.size(), kSpelling);
  return text;
}

Json AddSimplifiedChinese(Json translations) {
  const Json traditional = translations["zh-Hant"];
  if (!traditional || translations["zh-Hans"]) return translations;
  return translations.Set("zh-Hans", ToSimplifiedChinese(std::string(traditional.AsText(""))));
}

Json Translate(const Json& translations, std::string_view language) {
  const Json all = AddSimplifiedChinese(translations);
  return all[language] ? all[language] : all["en"];
}

}  // namespace velkor::server
