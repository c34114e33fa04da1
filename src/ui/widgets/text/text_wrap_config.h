#pragma once

#include "engine/forward.h"
#include "engine/text/line_breaks.h"

#include <cstdint>
#include <string_view>

namespace velkor::ui {

enum class WordDivideOption : uint8_t { NonDivided, Divided };

/// Where the lines of a script may end.
struct TextWrapConfig {
  /// For "zh-Hant", "zh-Hant_HK" and "zh-Hans" the Chinese rules, otherwise those of languages with spaces.
  static TextWrapConfig GetTextWrapConfig(std::string_view languageCode);
  /// The engine's rule, without the breaks that these characters forbid.
  bool MayBreakLine(char32_t before, char32_t after) const;

  WordDivideOption wordDivide = WordDivideOption::Divided;
  std::u32string_view leadingCharacters = {};      // may not end a line
  std::u32string_view followingCharacters = {};    // may not start a line
  std::u32string_view unbreakableCharacters = {};  // stay with each other
};

/// The rule of a language: its marks stay with their neighbours, and phrases stay whole if there is a `PhraseModel`.
LineBreakRule MakeLineBreakRule(Resources& resources, std::string_view languageCode);

}  // namespace velkor::ui
