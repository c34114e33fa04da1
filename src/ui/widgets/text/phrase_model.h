#pragma once

#include "base/json/json.h"

#include <cstdint>
#include <unordered_map>

namespace velkor::ui {

/// Knows between which letters a phrase may end in a language without spaces. The models in `Localization/Phrases/`
/// were learned from many texts.
class PhraseModel {
 public:
  /// Weights by the letter before a place, by the one after it, and by both.
  explicit PhraseModel(const Json& weights);

  bool MayEndBetween(char32_t before, char32_t after) const;

 private:
  std::unordered_map<uint64_t, int> weights_;  // by the two letters, 0 for any
};

}  // namespace velkor::ui
