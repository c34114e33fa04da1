#pragma once

#include "engine/text/font_file.h"

#include <array>
#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

namespace velkor {

/// A letter's shape in the file that has it.
struct Glyph {
  FontFile* file = nullptr;  // none: nothing to draw
  uint32_t index = 0;
  float advance = 0;  // to the next letter, at size 1
};

/// What texts are set in: the shapes of one file, and those of other fonts for letters that it lacks.
class Font final : public RefCounted {
 public:
  Font(std::string name, Shared<FontFile> file);

  const std::string& Name() const { return name_; }

  /// Asked in their order, each with its own file only.
  const std::vector<Shared<Font>>& Fallbacks() const { return fallbacks_; }
  /// Before the others, as the font of the present language; takes out one of the same name. Texts on the screen
  /// follow.
  void AddFallback(Shared<Font> font);
  /// Changes with the fallbacks.
  uint32_t Version() const { return version_; }

  const Glyph& Find(char32_t letter) {
    if (letter < latin_.size() && isKnown_[letter]) return latin_[letter];
    return FindElsewhere(letter);
  }
  /// What the second letter moves by, at size 1.
  float Kerning(char32_t first, char32_t second) { return file_->Kerning(first, second); }
  /// Of the widest digit.
  float DigitAdvance();
  float LineHeight() const { return file_->LineHeight(); }
  float CapitalHeight() const { return file_->CapitalHeight(); }

 private:
  const Glyph& FindElsewhere(char32_t letter);
  Glyph Look(char32_t letter) const;

  std::string name_;
  Shared<FontFile> file_;
  std::vector<Shared<Font>> fallbacks_;
  uint32_t version_ = 0;
  float digitAdvance_ = 0;
  std::array<Glyph, 0x180> latin_;
  std::array<bool, 0x180> isKnown_{};
  std::unordered_map<char32_t, Glyph> others_;
};

}  // namespace velkor
