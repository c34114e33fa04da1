#include "engine/text/text_layout.h"

#include "base/text/utf8.h"

#include <algorithm>

namespace velkor {
namespace {

/// So that a text fits the width that it was measured to have.
constexpr float kTolerance = 0.05f;

/// A last line of one word, or narrower than this many times the text's size, looks like a mistake.
constexpr float kNarrowestLastLine = 2.5f;

uint32_t FirstLetterAfter(std::span<const TextLine> lines) { return lines.empty() ? 0 : lines.back().endLetter; }

constexpr bool IsAsciiDigit(char32_t letter) { return letter >= '0' && letter <= '9'; }

/// Where to end the line before the last one so that the last has company for its single word. The last line begins at
/// `last`, which was at `wrapped` before the wrap; it never becomes longer than the line before.
uint32_t FindBreakBeforeShortLine(std::span<const PlacedLetter> letters, uint32_t first, uint32_t last, float wrapped,
                                  float size, const LineBreakRule& mayBreak) {
  const auto isBreak = [&](uint32_t i) { return mayBreak(letters[i - 1].letter, letters[i].letter); };
  const float width = letters.back().place.x + letters.back().width;
  bool hasBreak = false;
  for (uint32_t i = last + 1; i < letters.size() && !hasBreak; ++i) hasBreak = isBreak(i);
  if (hasBreak && width >= kNarrowestLastLine * size) return last;
  for (uint32_t i = last - 1; i > first; --i) {
    const float newWidth = wrapped + width - letters[i].place.x;
    if (newWidth > letters[i].place.x) break;
    if (newWidth >= kNarrowestLastLine * size && isBreak(i)) return i;
  }
  return last;
}

}  // namespace

void TextLayout::Set(std::string_view text, const TextStyle& style, const LineBreakRule& mayBreak) {
  letters_.clear();
  lines_.clear();
  styles_.assign(1, {{}, style.size, false});
  anchor_ = style.anchor;
  pen_ = 0;
  markup_.Start(styles_[0]);
  const auto isFull = [&] { return style.mostLines > 0 && lines_.size() >= static_cast<size_t>(style.mostLines); };

  float wrapped = 0;  // where the last line's first letter was before the wrap; 0 if the text ended the line before
  for (std::string_view rest = style.font ? text : std::string_view(); !rest.empty() && !isFull();) {
    if (style.hasMarkup && rest[0] == '<') {
      if (const auto next = markup_.Take(rest)) {
        styles_.push_back(*next);
        continue;
      }
    }
    const auto offset = static_cast<uint32_t>(text.size() - rest.size());
    const char32_t letter = TakeCharacter(rest);
    if (letter == '\n') {
      EndLine(static_cast<uint32_t>(letters_.size()), false);
      wrapped = 0;
      continue;
    }
    Add(letter, offset, style);
    const auto isTooWide = [&] {
      return letters_.back().place.x + letters_.back().width > style.wrapWidth + kTolerance;
    };
    while (style.wrapWidth > 0 && letter != ' ' && isTooWide() && !isFull()) {
      const uint32_t end = FindBreak(mayBreak);
      if (end == FirstLetterAfter(lines_)) break;  // one letter, wider than the line
      wrapped = letters_[end].place.x;
      EndLine(end, true);
    }
  }
  if (!isFull()) {
    if (wrapped > 0) {
      const auto [first, last] = std::pair(lines_.back().firstLetter, lines_.back().endLetter);
      const uint32_t end = FindBreakBeforeShortLine(letters_, first, last, wrapped, style.size, mayBreak);
      if (end < last) {
        for (uint32_t i = last; i < letters_.size(); ++i) letters_[i].place.x += wrapped;
        pen_ += wrapped;
        lines_.pop_back();
        EndLine(end, true);
      }
    }
    EndLine(static_cast<uint32_t>(letters_.size()), false);
  }
  letters_.resize(lines_.back().endLetter);
  Align(style);
}

void TextLayout::Add(char32_t letter, uint32_t offset, const TextStyle& style) {
  const auto index = static_cast<uint32_t>(styles_.size() - 1);
  const LetterStyle& own = styles_[index];
  const Glyph& glyph = style.font->Find(letter);
  const bool isFirst = letters_.size() == FirstLetterAfter(lines_);
  const bool isEven = style.hasEvenDigits && IsAsciiDigit(letter);
  if (!isFirst && !isEven) {
    const char32_t before = letters_.back().letter;
    if (!style.hasEvenDigits || !IsAsciiDigit(before)) pen_ += style.font->Kerning(before, letter) * own.size;
  }
  float advance = glyph.advance * own.size, indent = 0;
  if (own.isBold) advance += FontFile::kBoldWidth * own.size;
  if (isEven) {
    const float width = style.font->DigitAdvance() * own.size;
    indent = (width - advance) / 2;
    advance = width;
  }
  letters_.push_back({glyph, {pen_ + indent, 0}, advance - indent, letter, offset, index});
  pen_ += advance + style.letterSpacing / 100 * own.size;
}

uint32_t TextLayout::FindBreak(const LineBreakRule& mayBreak) const {
  const uint32_t first = FirstLetterAfter(lines_);
  const auto last = static_cast<uint32_t>(letters_.size() - 1);
  const auto findLast = [&](const LineBreakRule& isAllowed) {
    uint32_t end = last;
    while (end > first && !isAllowed(letters_[end - 1].letter, letters_[end].letter)) --end;
    return end;
  };
  uint32_t end = findLast(mayBreak);
  // A language may want to keep words together, but not at the price of a line that is nearly empty.
  if (end == first || letters_[end].place.x < letters_[last].place.x / 3) end = std::max(end, findLast(MayBreakLine));
  return end > first ? end : last;  // a word longer than the line is cut
}

void TextLayout::EndLine(uint32_t endLetter, bool isWrapped) {
  TextLine line{FirstLetterAfter(lines_), endLetter, 0, 0, 0, 0};
  uint32_t lastSeen = endLetter;
  if (isWrapped) {  // spaces at its end don't count
    while (lastSeen > line.firstLetter && letters_[lastSeen - 1].letter == ' ') --lastSeen;
  }
  if (lastSeen > line.firstLetter) line.width = letters_[lastSeen - 1].place.x + letters_[lastSeen - 1].width;
  for (uint32_t i = line.firstLetter; i < endLetter; ++i) line.size = std::max(line.size, StyleOf(letters_[i]).size);
  if (line.size == 0) line.size = styles_.back().size;
  lines_.push_back(line);

  const float start = endLetter < letters_.size() ? letters_[endLetter].place.x : pen_;
  for (uint32_t i = endLetter; i < letters_.size(); ++i) letters_[i].place.x -= start;
  pen_ -= start;
}

void TextLayout::Align(const TextStyle& style) {
  const float lineHeight = style.font ? style.font->LineHeight() : 1;
  const float capitalHeight = style.font ? style.font->CapitalHeight() : 1;
  const float extra = style.lineSpacing / 100 * style.size;
  size_ = {0, extra * static_cast<float>(lines_.size() - 1)};
  for (const TextLine& line : lines_) size_ = {std::max(size_.x, line.width), size_.y + line.size * lineHeight};

  const Vector2 anchor = ToPoint(style.anchor);
  float top = size_.y * (1 - anchor.y);
  for (TextLine& line : lines_) {
    line.left = -line.width * anchor.x;
    // A line lies around the middle of its capitals, so that centred texts look centred in every font.
    line.baseline = top - line.size * (lineHeight + capitalHeight) / 2;
    top -= line.size * lineHeight + extra;
    for (uint32_t i = line.firstLetter; i < line.endLetter; ++i) {
      letters_[i].place = {letters_[i].place.x + line.left, line.baseline};
    }
  }
}

Rectangle TextLayout::Box() const {
  const Vector2 anchor = ToPoint(anchor_);
  return {-size_.x * anchor.x, -size_.y * anchor.y, size_.x, size_.y};
}

}  // namespace velkor
