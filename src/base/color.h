#pragma once

#include "base/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

/// Red, green, blue and alpha, normally from 0 to 1.
struct Color {
  float r = 1, g = 1, b = 1, a = 1;
  bool operator==(const Color&) const = default;
  friend constexpr Color operator+(Color a, Color b) { return {a.r + b.r, a.g + b.g, a.b + b.b, a.a + b.a}; }
  friend constexpr Color operator-(Color a, Color b) { return {a.r - b.r, a.g - b.g, a.b - b.b, a.a - b.a}; }
  friend constexpr Color operator*(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }
  friend constexpr Color operator*(Color a, float s) { return {a.r * s, a.g * s, a.b * s, a.a * s}; }

  static constexpr Color FromBytes(uint8_t red, uint8_t green, uint8_t blue, uint8_t alpha = 255) {
    return {red / 255.f, green / 255.f, blue / 255.f, alpha / 255.f};
  }
  /// From 0xRRGGBB.
  static constexpr Color FromRgb(uint32_t rgb) {
    return FromBytes(static_cast<uint8_t>(rgb >> 16), static_cast<uint8_t>(rgb >> 8), static_cast<uint8_t>(rgb));
  }
};

/// "#RRGGBB" or "#RRGGBBAA", also without the sign.
std::optional<Color> ParseColor(std::string_view text);
/// "#RRGGBBAA"
std::string ToText(const Color& color);

/// A colour as hue, saturation, brightness and alpha, all from 0 to 1: red has hue 0, green 1/3, blue 2/3.
struct HueColor {
  float hue = 0, saturation = 0, brightness = 0, alpha = 1;
};
HueColor ToHueColor(const Color& color);
Color ToColor(const HueColor& color);

/// Goes around the colour wheel the shorter way, so it never turns grey in between. `t` from 0 to 1.
Color LerpHue(const Color& from, const Color& to, float t);

class FieldContext;
template <class T>
struct JsonForm;

template <>
struct JsonForm<Color> {
  static void Read(FieldContext& context, const Json& json, Color& color);
  static Json Write(FieldContext& context, const Color& color);
};

}  // namespace velkor
