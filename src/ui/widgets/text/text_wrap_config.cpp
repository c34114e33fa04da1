#include "ui/widgets/text/text_wrap_config.h"

#include "engine/text/line_breaks.h"

namespace velkor::ui {

TextWrapConfig TextWrapConfig::GetTextWrapConfig(std::string_view languageCode) {
  if (languageCode != "zh-Hant" && languageCode != "zh-Hant_HK" && languageCode != "zh-Hans") return {};
  return {WordDivideOption::NonDivided, U"「﹁“《〈【［[(\"'", U"』”'。.:,、」﹂》〉?!;)]】］\" ，；",
          U"abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789"};
}

bool MayBreakJapaneseLine(char32_t before, char32_t after) {
  constexpr std::u32string_view kMarks = U"、。！？…!? ",
                                kPhraseEnds = U"がをにでともはへかよのてただるばうくすらなどまむぶや";
  const auto isHiragana = [](char32_t letter) { return letter >= 0x3041 && letter <= 0x309F; };
  if (!velkor::MayBreakLine(before, after)) return false;
  return kMarks.find(before) != kMarks.npos || before == U'を' ||
         (kPhraseEnds.find(before) != kPhraseEnds.npos && !isHiragana(after));
}

bool TextWrapConfig::MayBreakLine(char32_t before, char32_t after) const {
  const auto has = [](std::u32string_view set, char32_t letter) { return set.find(letter) != set.npos; };
  if (has(leadingCharacters, before) || has(followingCharacters, after)) return false;
  if (has(unbreakableCharacters, before) && has(unbreakableCharacters, after)) return false;
  return velkor::MayBreakLine(before, after);
}

}  // namespace velkor::ui
