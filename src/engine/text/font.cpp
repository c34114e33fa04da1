/*
 * Finds the glyph for a letter and remembers the answer. FindElsewhere fills two caches, `latin_`
 * for the low letters and `others_` for the rest, while Look does the search: own file first, then
 * the fallbacks in order, then the sign for a missing letter. A new fallback can change earlier
 * answers, so adding one empties both caches.
 */
#include "engine/text/font.h"

#include <algorithm>

namespace velkor {
namespace {

/// Joiners, marks of direction and the like: they have no width.
bool IsInvisible(char32_t letter) {
  return letter < 0x20 || letter == 0xAD || (letter >= 0x200B && letter <= 0x200F) ||
         (letter >= 0x202A && letter <= 0x202E) || (letter >= 0x2060 && letter <= 0x2064) ||
         (letter >= 0xFE00 && letter <= 0xFE0F) || letter == 0xFEFF;
}

}  // namespace

Font::Font(std::string name, Shared<FontFile> file) : name_(std::move(name)), file_(std::move(file)) {}

void Font::AddFallback(Shared<Font> font) {
  // A fallback of the same name is replaced, and the newest is asked first.
  std::erase_if(fallbacks_, [&font](const Shared<Font>& present) { return present->name_ == font->name_; });
  fallbacks_.insert(fallbacks_.begin(), std::move(font));
  ++version_;
  isKnown_.fill(false);
  others_.clear();
}

const Glyph& Font::FindElsewhere(char32_t letter) {
  if (letter < latin_.size()) {
    isKnown_[letter] = true;
    return latin_[letter] = Look(letter);
  }
  auto [known, isNew] = others_.try_emplace(letter);
  if (isNew) known->second = Look(letter);
  return known->second;
}

Glyph Font::Look(char32_t letter) const {
  if (IsInvisible(letter)) return {};
  if (const auto own = file_->Find(letter)) return {file_.Get(), own->glyph, own->advance};
  for (const Shared<Font>& font : fallbacks_) {
    // Asks only the fallback's own file, not its fallbacks, so fonts that name each other can't go
    // round in circles.
    if (const auto found = font->file_->Find(letter)) return {font->file_.Get(), found->glyph, found->advance};
  }
  const FontFile::Measure missing = file_->Missing();
  return {file_.Get(), missing.glyph, missing.advance};
}

float Font::DigitAdvance() {
  // 0 means not measured yet. The widest digit counts: of 5, 7 and 6 it is 7.
  if (digitAdvance_ == 0) {
    for (char32_t digit = '0'; digit <= '9'; ++digit) digitAdvance_ = std::max(digitAdvance_, Find(digit).advance);
  }
  return digitAdvance_;
}

}  // namespace velkor
