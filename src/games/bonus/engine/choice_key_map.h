#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <algorithm>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::bonus {

/// Turns the server's choice ids into the keys that the game's document uses. A mistake of the document is logged, and
/// only costs the choice its look: the player gets what the server has drawn.
class ChoiceKeyMap {
 public:
  INJECT(ChoiceKeyMap(const ISource<games::GameConfig>& document)) : document_(document) {}

  /// Empty for a choice that the document doesn't name.
  const std::string& GetChoiceKey(int choiceId) const;
  /// In the order of the document.
  std::vector<std::string> GetChoiceKeys() const;

  /// The first entry of a document's "ChoiceKeyFormats" for this choice, or an empty one. A format is any record with a
  /// `choiceKey`.
  template <class Format>
  const Format& GetFormatConfig(const std::vector<Format>& formats, int choiceId) const {
    static const Format kNone;
    const std::string& key = GetChoiceKey(choiceId);
    const auto format = std::ranges::find(formats, key, &Format::choiceKey);
    if (format != formats.end()) return *format;
    LogMissingFormat(key);
    return kNone;
  }

 private:
  std::map<int, std::string> ReadKeys() const;
  static void LogMissingFormat(std::string_view key);

  const ISource<games::GameConfig>& document_;
  mutable std::map<int, std::string> keys_;  // read on first use
};

}  // namespace velkor::bonus
