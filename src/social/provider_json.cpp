/*
 * Converts JSON from and to text for providers: parsing turns malformed input into a missing value
 * instead of an exception, and writing leaves only ASCII.
 */
#include "social/provider_json.h"

#include "base/json/json.h"
#include "base/text/utf8.h"

namespace velkor::social {

Json ParseOrMissing(std::string_view text) {
  try {
    return Json::Parse(text);
  } catch (const JsonError&) {
    return {};
  }
}

std::string ToAsciiText(const Json& json) {
  const std::string utf8 = json.ToText();
  std::string ascii;
  for (std::string_view text = utf8; !text.empty();) {
    const uint32_t letter = TakeCharacter(text);
    if (letter < 127) {
      ascii += static_cast<char>(letter);
    } else if (letter <= 0xFFFF) {
      ascii += fmt::format("\\u{:04X}", letter);
    } else {
      // A surrogate pair; 0xD7C0 is 0xD800 less 0x10000 >> 10. U+1F600 gives 0xD7C0 + 0x7D = D83D
      // and 0xDC00 + 0x200 = DE00.
      ascii += fmt::format("\\u{:04X}\\u{:04X}", 0xD7C0 + (letter >> 10), 0xDC00 + (letter & 0x3FF));
    }
  }
  return ascii;
}

}  // namespace velkor::social
