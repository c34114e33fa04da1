#include "server/translations.h"

#include <opencc/opencc.h>

namespace velkor::server {

std::string ToSimplifiedChinese(const std::string& traditional) {
  static const opencc::SimpleConverter kConverter("tw2sp.json");
  return kConverter.Convert(traditional);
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
