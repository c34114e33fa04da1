/*
 * Grows a letter by pressing a round stamp on its edge pixels and keeping the larger value at each
 * place. Make prepares 16 stamps for a width, one for each step of coverage, so that soft edges
 * stay soft in the outline. The width must be above 0: the brush begins with width 0 and has no
 * stamps for it.
 */
#include "engine/text/outline_brush.h"

#include "engine/text/font_file.h"

#include <algorithm>
#include <cmath>

namespace velkor {

void OutlineBrush::Make(float width) {
  width_ = width;
  reach_ = static_cast<int>(std::ceil(width));
  const int side = 2 * reach_ + 1;
  for (int level = 0; level < kLevels; ++level) {
    std::vector<uint8_t>& stamp = stamps_[level];
    stamp.resize(static_cast<size_t>(side) * side);
    // The letter's edge runs through the pixel; from there it is the brush's width to the edge of the outline.
    const float radius = width + static_cast<float>(level + 1) / kLevels;
    for (int y = -reach_, i = 0; y <= reach_; ++y) {
      for (int x = -reach_; x <= reach_; ++x, ++i) {
        const float distance = std::sqrt(static_cast<float>(x * x + y * y));
        // For width 2 and the last level the radius is 3: a pixel 2 away gets 255, one 2.83 away
        // gets 43.
        stamp[i] = static_cast<uint8_t>(std::clamp(radius - distance, 0.0f, 1.0f) * 255);
      }
    }
  }
}

GlyphImage OutlineBrush::Grow(const GlyphImage& letter, float width) {
  if (width != width_) Make(width);
  const int side = 2 * reach_ + 1;
  GlyphImage grown{
      letter.left - reach_, letter.top + reach_, letter.width + 2 * reach_, letter.height + 2 * reach_, {}};
  grown.coverage.resize(static_cast<size_t>(grown.width) * grown.height);
  const auto at = [&letter](int x, int y) {
    const bool isInside = x >= 0 && y >= 0 && x < letter.width && y < letter.height;
    return isInside ? letter.coverage[static_cast<size_t>(y) * letter.width + x] : uint8_t{0};
  };
  for (int y = 0; y < letter.height; ++y) {
    for (int x = 0; x < letter.width; ++x) {
      const uint8_t coverage = at(x, y);
      if (coverage == 0) continue;
      uint8_t* middle = &grown.coverage[static_cast<size_t>(y + reach_) * grown.width + x + reach_];
      *middle = 255;
      // Only four full neighbours give 255 here, and places outside the letter count as 0. Pixels
      // further inside are filled without a stamp.
      const bool isEdge = (at(x - 1, y) & at(x + 1, y) & at(x, y - 1) & at(x, y + 1)) != 255;
      if (!isEdge) continue;
      // Coverage 128 picks stamp 8, and 255 picks the last, 15.
      const uint8_t* stamp = stamps_[coverage * kLevels / 256].data();
      // The margin of reach_ on all sides keeps the whole stamp within the grown image.
      uint8_t* row = middle - static_cast<ptrdiff_t>(reach_) * grown.width - reach_;
      for (int i = 0; i < side; ++i, row += grown.width, stamp += side) {
        for (int j = 0; j < side; ++j) row[j] = std::max(row[j], stamp[j]);
      }
    }
  }
  return grown;
}

}  // namespace velkor
