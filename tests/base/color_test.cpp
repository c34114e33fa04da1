/*
 * Checks colours as hexadecimal text, as hue colours and as blends around the hue wheel. Results
 * of float arithmetic are compared through ExpectNear, parsed ones exactly.
 */
#include "base/color.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

void ExpectNear(const Color& a, const Color& b) {
  constexpr float kNear = 1e-5f;
  EXPECT_TRUE(std::abs(a.r - b.r) < kNear && std::abs(a.g - b.g) < kNear && std::abs(a.b - b.b) < kNear &&
              std::abs(a.a - b.a) < kNear)
      << ToText(a) << " and " << ToText(b);
}

TEST(Color, ReadsAndWritesHexadecimal) {
  EXPECT_EQ(ParseColor("#FF8000"), Color::FromBytes(255, 128, 0));
  EXPECT_EQ(ParseColor("ff800040"), Color::FromBytes(255, 128, 0, 64));
  EXPECT_EQ(Color::FromRgb(0x123456), Color::FromBytes(18, 52, 86));
  for (const char* wrong : {"", "#FFF", "#GG0000", "#FF00000", "#-F0000", "red"}) {
    EXPECT_FALSE(ParseColor(wrong)) << wrong;
  }
  // Channels are clamped to 0 to 1 and then cut, not rounded: 0.5 * 255 = 127.5 becomes 7F.
  EXPECT_EQ(ToText({1, 0.5f, -1, 7}), "#FF7F00FF");
}

TEST(Color, TurnsIntoHueAndBack) {
  const std::pair<Color, float> cases[] = {
      {{1, 0, 0, 1}, 0},          {{1, 0.5f, 0, 1}, 1 / 12.f},
      {{1, 1, 0, 1}, 1 / 6.f},    {{0, 1, 0, 0.5f}, 1 / 3.f},
      {{0, 0.5f, 0.5f, 1}, 0.5f}, {{0, 0, 1, 1}, 2 / 3.f},
      {{1, 0, 1, 1}, 5 / 6.f},    {{0.4f, 0.4f, 0.4f, 1}, 0},
      {{0, 0, 0, 1}, 0},          {{0.9f, 0.2f, 0.3f, 1}, 0.9761905f},
  };
  // Hue runs from 0 to 1. For the last colour it is (0.2 - 0.3) / 0.7 / 6 = -0.0238, which wraps
  // to 0.9762.
  for (auto [color, hue] : cases) {
    EXPECT_NEAR(ToHueColor(color).hue, hue, 1e-5) << ToText(color);
    ExpectNear(ToColor(ToHueColor(color)), color);
  }
}

TEST(Color, FadesAroundTheWheel) {
  Color red{1, 0, 0, 1}, blue{0, 0, 1, 0}, black{0, 0, 0, 1}, grey{0.5f, 0.5f, 0.5f, 1};
  // The short way from hue 0 to 2/3 leads backwards through 1, so halfway lies 5/6, magenta.
  ExpectNear(LerpHue(red, blue, 0.5f), {1, 0, 1, 0.5f});
  ExpectNear(LerpHue(blue, red, 2), red);
  // Black has no hue or saturation of its own and takes both from red, so only the brightness
  // fades.
  ExpectNear(LerpHue(black, red, 0.5f), {0.5f, 0, 0, 1});
  ExpectNear(LerpHue(red, black, 0.5f), {0.5f, 0, 0, 1});
  ExpectNear(LerpHue(grey, red, 1), red);
  ExpectNear(LerpHue({0, 1, 1, 1}, red, 0.5f), {0.5f, 0, 1, 1});
}

}  // namespace
}  // namespace velkor
