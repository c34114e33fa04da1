#pragma once

#include "base/ref_counted.h"

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace velkor {

/// How a letter is drawn, apart from its shape.
struct GlyphLook {
  float size = 0;     // in pixels
  float outline = 0;  // pixels to grow by on all sides
  bool isBold = false;
  bool operator==(const GlyphLook&) const = default;
};

/// How much of each pixel a letter covers; rows from the top.
struct GlyphImage {
  int left = 0, top = 0;  // of its upper left corner, seen from the letter's place on the line, y up
  int width = 0, height = 0;
  std::vector<uint8_t> coverage;
};

/// The shapes in a font file. The file stays on the disk: only what is used comes into memory. All measures are those
/// of a font of size 1.
class FontFile final : public RefCounted {
 public:
  /// `face` picks one of a collection. Throws `std::runtime_error` when the file can't be used.
  explicit FontFile(const std::string& path, int face = 0);
  ~FontFile() override;

  /// No other file has it, nor will have it.
  uint32_t Id() const { return id_; }
  float LineHeight() const { return lineHeight_; }
  /// Of a capital letter.
  float CapitalHeight() const { return capitalHeight_; }

  struct Measure {
    uint32_t glyph;
    float advance;
  };
  /// Empty when the file has no such letter.
  std::optional<Measure> Find(char32_t letter) const;
  /// What replaces letters that no file has.
  Measure Missing() const;
  /// What the second letter moves by when it follows the first.
  float Kerning(char32_t first, char32_t second);

  /// How much wider bold letters are.
  static constexpr float kBoldWidth = 1 / 30.0f;
  GlyphImage Draw(uint32_t glyph, const GlyphLook& look);

 private:
  struct Libraries;
  float FindKerning(char32_t first, char32_t second) const;

  std::unique_ptr<Libraries> libraries_;
  uint32_t id_;
  float lineHeight_, capitalHeight_;
  std::vector<float> kerning_;  // of pairs of ASCII letters, as far as they are known
};

}  // namespace velkor
