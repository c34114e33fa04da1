#pragma once

#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "engine/text/font.h"
#include "engine/text/line_breaks.h"
#include "engine/text/markup.h"

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

namespace velkor {

/// All that decides where glyphs go.
struct TextStyle {
  Shared<Font> font{};
  float size = 40;          // units
  float letterSpacing = 0;  // extra spacing between characters and lines, in hundredths of the size
  float lineSpacing = 0;
  float wrapWidth = 0;  // 0: lines end only where the text says so
  int mostLines = 0;    // what comes later is left out; 0: no limit
  /// The point of the text that is at its object's position; lines are aligned to that side.
  AnchorLocation anchor = AnchorLocation::MiddleCenter;
  bool hasEvenDigits = false;  // all as wide as the widest, so that rolling numbers don't jitter
  bool hasMarkup = true;
  bool operator==(const TextStyle&) const = default;
};

struct PlacedLetter {
  Glyph glyph;
  Vector2 place;  // of its left end on the line, y up, seen from the text's anchor
  float width;
  char32_t letter;
  uint32_t offset;  // of its first byte in the text
  uint32_t style;   // see `TextLayout::StyleOf`
};

struct TextLine {
  uint32_t firstLetter, endLetter;
  float left, width;
  float baseline;  // where its glyphs are, seen from the text's anchor
  float size;      // of its largest letter
};

/// The positions of a text's glyphs. It needs no graphics.
class TextLayout {
 public:
  void Set(std::string_view text, const TextStyle& style, const LineBreakRule& mayBreak = MayBreakLine);

  /// The longest line's width, and the height of all lines.
  Vector2 Size() const { return size_; }
  Rectangle Box() const;
  /// In the text's order; line ends and tags have none.
  std::span<const PlacedLetter> Letters() const { return letters_; }
  /// At least one.
  std::span<const TextLine> Lines() const { return lines_; }
  const LetterStyle& StyleOf(const PlacedLetter& letter) const { return styles_[letter.style]; }

 private:
  void Add(char32_t letter, uint32_t offset, const TextStyle& style);
  /// Where the line that has become too long should end.
  uint32_t FindBreak(const LineBreakRule& mayBreak) const;
  void EndLine(uint32_t endLetter, bool isWrapped);
  void Align(const TextStyle& style);

  std::vector<PlacedLetter> letters_;
  std::vector<TextLine> lines_;
  std::vector<LetterStyle> styles_;
  MarkupReader markup_;
  Vector2 size_;
  AnchorLocation anchor_ = AnchorLocation::MiddleCenter;
  float pen_ = 0;  // where the next letter of the last line goes
};

}  // namespace velkor
