#pragma once

#include <array>
#include <cstdint>
#include <vector>

namespace velkor {

struct GlyphImage;

/// Grows letters by a round brush, as thick outlines need it. It is made anew whenever the width changes.
class OutlineBrush {
 public:
  /// The letter, larger by so many pixels on all sides.
  GlyphImage Grow(const GlyphImage& letter, float width);

 private:
  void Make(float width);

  /// What a pixel covers around itself, by how much of it the letter covers.
  static constexpr int kLevels = 16;
  std::array<std::vector<uint8_t>, kLevels> stamps_;
  float width_ = 0;
  int reach_ = 0;
};

}  // namespace velkor
