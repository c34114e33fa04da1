#pragma once

#include "base/json/json.h"

#include <string>
#include <string_view>

namespace velkor::server {

/// With the words of the mainland, from a text with those of Taiwan.
std::string ToSimplifiedChinese(const std::string& traditional);

/// Adds simplified Chinese to `{"en": "Play", "zh-Hant": "開始"}`, unless it is there.
Json AddSimplifiedChinese(Json translations);

/// A text in that language, or else in English.
Json Translate(const Json& translations, std::string_view language);

}  // namespace velkor::server
