#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"

#include <cstddef>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::bonus {

/// Turns the server's choice ids into the keys that the game's document uses. Mistakes of the document are thrown as
/// `std::invalid_argument`.
class ChoiceKeyMap {
 public:
  INJECT(ChoiceKeyMap(const ISource<games::GameConfig>& document)) : document_(document) {}

  const std::string& GetChoiceKey(int choiceId) const;
  /// In the order of the document.
  std::vector<std::string> GetChoiceKeys() const;

  /// The entry of a document's "ChoiceKeyFormats" for this choice. A format is any record with a `choiceKey`.
  template <class Format>
  const Format& GetFormatConfig(const std::vector<Format>& formats, int choiceId) const {
    std::vector<std::string_view> keys;
    for (const Format& format : formats) keys.push_back(format.choiceKey);
    return formats[FindFormat(keys, choiceId)];
  }

 private:
  std::map<int, std::string> ReadKeys() const;
  size_t FindFormat(const std::vector<std::string_view>& formatKeys, int choiceId) const;

  const ISource<games::GameConfig>& document_;
  mutable std::map<int, std::string> keys_;  // read on first use
};

}  // namespace velkor::bonus
