/*
 * Adds up learned weights to decide whether a phrase may end between two letters. The constructor
 * merges three tables into one map, and each query looks up to three keys in it.
 */
#include "ui/widgets/text/phrase_model.h"

#include "base/text/utf8.h"

#include <string_view>

namespace velkor::ui {
namespace {

/// Places with a smaller weight are often inside a word.
constexpr int kLeastWeight = 600;

constexpr std::u32string_view kMarks = U"、。，！？；：…!?; ";

// The letter before fills the upper 32 bits and the one after the lower 32. A 0 on one side keeps
// entries for single letters apart from those for pairs.
constexpr uint64_t KeyOf(char32_t before, char32_t after) { return uint64_t{before} << 32 | after; }

}  // namespace

PhraseModel::PhraseModel(const Json& weights) {
  for (const auto& [letter, weight] : weights["Before"].Members()) {
    std::string_view rest = letter;
    weights_[KeyOf(TakeCharacter(rest), 0)] = weight.AsInt();
  }
  for (const auto& [letter, weight] : weights["After"].Members()) {
    std::string_view rest = letter;
    weights_[KeyOf(0, TakeCharacter(rest))] = weight.AsInt();
  }
  for (const auto& [letters, weight] : weights["Around"].Members()) {
    std::string_view rest = letters;
    const char32_t before = TakeCharacter(rest);
    weights_[KeyOf(before, TakeCharacter(rest))] = weight.AsInt();
  }
}

bool PhraseModel::MayEndBetween(char32_t before, char32_t after) const {
  if (kMarks.find(before) != kMarks.npos) return true;
  int sum = 0;
  for (const uint64_t key : {KeyOf(before, 0), KeyOf(0, after), KeyOf(before, after)}) {
    // Absent keys count as 0: weights of 500 and 200 without a pair give 700, which is enough,
    // while exactly 600 isn't.
    if (const auto weight = weights_.find(key); weight != weights_.end()) sum += weight->second;
  }
  return sum > kLeastWeight;
}

}  // namespace velkor::ui
