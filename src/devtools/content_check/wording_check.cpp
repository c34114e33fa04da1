/*
 * Compares the words in `Wording.json` with two kinds of texts: those below "texts" and "rules",
 * where the key of a text names its language, and the localization file of each language that the
 * list mentions. Both kinds pass through the same `check`, which adds at most one mistake per
 * text. A file that is absent or malformed counts as an empty object, so without a word list there
 * are no mistakes.
 */
#include "devtools/content_check/wording_check.h"

#include "base/files.h"
#include "base/text/letter_case.h"

#include <algorithm>
#include <cctype>

namespace velkor::devtools {
namespace {

// In UTF-8 each byte of a character beyond ASCII has its high bit set, so "é" counts as a letter.
// The cast is needed because `isalpha` is undefined for negative values.
bool IsLetter(char c) { return std::isalpha(static_cast<unsigned char>(c)) || (c & 0x80) != 0; }

/// In scripts with spaces a word stands alone: "connection" isn't "connect".
bool HasWord(std::string_view text, std::string_view word) {
  // A word that starts beyond ASCII, such as a Chinese one, matches anywhere, since its neighbors
  // are letters too.
  const bool standsAlone = !word.empty() && (word[0] & 0x80) == 0;
  for (auto from = text.begin();;) {
    const auto found = std::ranges::search(from, text.end(), word.begin(), word.end(), {}, ToLower, ToLower);
    if (found.empty()) return false;
    const bool isPart = (found.begin() != text.begin() && IsLetter(found.begin()[-1])) ||
                        (found.end() != text.end() && IsLetter(*found.end()));
    if (!standsAlone || !isPart) return true;
    // Goes on one byte after a rejected match: in "connection, connect" the match at 0 is followed
    // by "i", and the one at 12 counts.
    from = found.begin() + 1;
  }
}

}  // namespace

std::vector<ContentMistake> CheckWording(const std::filesystem::path& folder) {
  std::vector<ContentMistake> mistakes;
  const auto read = [](const std::filesystem::path& file) {
    try {
      return Json::Parse(ReadFile(file).value_or("{}"));
    } catch (const JsonError&) {
      return Json::Object();  // reported by whoever reads the file
    }
  };
  const Json wording = read(folder / "Wording.json");
  const auto check = [&](const std::filesystem::path& file, std::string key, std::string_view language,
                         const Json& text) {
    if (!text.IsText() || !wording[language].IsObject()) return;
    for (const auto& [word, better] : wording[language].Members()) {
      if (!HasWord(text.AsText(), word)) continue;
      mistakes.push_back({file.lexically_relative(folder).string(), std::move(key),
                          fmt::format("players know \"{}\" as \"{}\"", word, better.AsText(""))});
      // Has to stop here, because `key` has been moved away.
      return;
    }
  };
  for (const char* place : {"texts", "rules"}) {
    // With an error code, an absent folder gives an empty range instead of an exception.
    std::error_code absent;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder / place, absent)) {
      if (entry.path().extension() != ".json") continue;
      Walk(read(entry.path()), [&](const JsonPlace& at) { check(entry.path(), at.path, at.key, at.value); });
    }
  }
  for (const auto& [language, words] : wording.Members()) {
    const auto file = folder / fmt::format("resources/Localization/Texts/Localization_{}.json", language);
    for (const Json& text : read(file)["LanguageSource"]["Data"].Items())
      check(file, std::string(text["Key"].AsText("")), language, text["Value"]);
  }
  return mistakes;
}

}  // namespace velkor::devtools
