#include "engine/text/line_breaks.h"

#include <string_view>

namespace velkor {
namespace {

/// Scripts without spaces between words: kana, ideographs, their punctuation and wide forms.
constexpr bool IsEastAsian(char32_t letter) {
  return (letter >= 0x2E80 && letter <= 0xA4CF) || (letter >= 0xF900 && letter <= 0xFAFF) ||
         (letter >= 0xFE30 && letter <= 0xFE4F) || (letter >= 0xFF00 && letter <= 0xFFEF) ||
         (letter >= 0x20000 && letter <= 0x3FFFF);
}

constexpr std::u32string_view kOpening = U"\"'([{「『（〔［｛〈《【“‘﹁﹃｢￥＄￡¥$£€＃";
/// Closing punctuation, and small or repeating kana: none may begin a line.
constexpr std::u32string_view kClosing =
    U"\"')]}」』）〕］｝〉》】”’﹂﹄、。，．・：；？！!?,.:;%"
    U"％…‥ー～〜｡､｣･‼⁇⁈⁉ｰﾞﾟｧｨｩｪｫｬｭｮｯ々ゝゞヽヾぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ";

/// Marks that combine with the character before them, and variation selectors.
constexpr bool IsCombining(char32_t letter) {
  return (letter >= 0x300 && letter <= 0x36F) || (letter >= 0x302A && letter <= 0x302F) ||
         (letter >= 0x3099 && letter <= 0x309C) || (letter >= 0xFE00 && letter <= 0xFE0F) ||
         (letter >= 0xE0100 && letter <= 0xE01EF);
}

constexpr bool IsDigit(char32_t letter) {
  return (letter >= '0' && letter <= '9') || (letter >= U'０' && letter <= U'９');
}

}  // namespace

bool MayBreakLine(char32_t before, char32_t after) {
  if (after == ' ' || IsCombining(after) || (IsDigit(before) && IsDigit(after))) return false;
  if (before == ' ' || before == 0x200B) return true;
  if (before == '-' || before == 0x2013 || before == 0x2014) return after < '0' || after > '9';  // but not "-5"
  if (!IsEastAsian(before) && !IsEastAsian(after)) return false;
  return kOpening.find(before) == kOpening.npos && kClosing.find(after) == kClosing.npos;
}

}  // namespace velkor
