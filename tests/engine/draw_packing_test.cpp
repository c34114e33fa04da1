/*
 * Packs random rectangles into one page and checks that each lies inside it, overlaps none of the
 * others, and that together they fill it well.
 */
#include "engine/math.h"
#include "tools/art/packing.h"

#include <gtest/gtest.h>

#include <random>

namespace velkor {
namespace {

TEST(Packing, PlacesDrawingsSideBySide) {
  std::mt19937 random(7);
  Page page(512);
  std::vector<Rectangle> placed;
  float covered = 0;
  for (int i = 0; i < 400; ++i) {
    int width = 1 + static_cast<int>(random() % 60), height = 1 + static_cast<int>(random() % 60);
    std::optional<Page::Place> place = page.Add(width, height);
    // A full page refuses a drawing, but a smaller one may still fit later.
    if (!place) continue;
    Rectangle area{static_cast<float>(place->x), static_cast<float>(place->y), static_cast<float>(width),
                   static_cast<float>(height)};
    ASSERT_TRUE(area.x >= 0 && area.y >= 0 && area.Right() <= 512 && area.Top() <= 512);
    for (const Rectangle& other : placed) ASSERT_FALSE(area.Overlaps(other));
    placed.push_back(area);
    covered += area.width * area.height;
  }
  // Guards against a packer that avoids overlaps by wasting space.
  EXPECT_GT(covered, 512 * 512 * 0.75f);
  EXPECT_FALSE(page.Add(513, 1));
}

}  // namespace
}  // namespace velkor
