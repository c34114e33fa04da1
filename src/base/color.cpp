/*
 * Turns colours to and from hex text and JSON, and blends them by hue. LerpHue takes both colours
 * apart with ToHueColor, fills in missing hue and saturation, mixes the components and goes back
 * through ToColor.
 */
#include "base/color.h"

#include "base/json/json.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>

namespace velkor {

std::optional<Color> ParseColor(std::string_view text) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return std::nullopt;
  uint32_t value = 0;
  // Parsing stops at the first character that isn't a hex digit, so "12G456" ends early and is
  // refused.
  if (std::from_chars(text.data(), text.data() + text.size(), value, 16).ptr != text.data() + text.size()) {
    return std::nullopt;
  }
  if (text.size() == 6) return Color::FromRgb(value);
  Color color = Color::FromRgb(value >> 8);
  color.a = (value & 0xFF) / 255.f;
  return color;
}

std::string ToText(const Color& color) {
  auto byte = [](float channel) { return static_cast<int>(std::clamp(channel, 0.f, 1.f) * 255); };
  return fmt::format("#{:02X}{:02X}{:02X}{:02X}", byte(color.r), byte(color.g), byte(color.b), byte(color.a));
}

HueColor ToHueColor(const Color& color) {
  auto [r, g, b, a] = color;
  float most = std::max({r, g, b}), range = most - std::min({r, g, b});
  // These two returns keep the divisions below from dividing by zero.
  if (most <= 0) return {0, 0, 0, a};
  if (range == 0) return {0, 0, most, a};
  // Red lies at 0, green at 2, blue at 4. For (1, 0, 0.5) this gives -0.5, which wraps to 5.5
  // sixths.
  float sixths = g == most ? (b - r) / range + 2 : b == most ? (r - g) / range + 4 : (g - b) / range;
  return {(sixths < 0 ? sixths + 6 : sixths) / 6, range / most, most, a};
}

Color ToColor(const HueColor& color) {
  float sixths = color.hue * 6;
  // Each channel is full for a third of the wheel around its own place, and missing around the opposite one.
  auto channel = [&](float place) {
    // The remainder measures around the wheel: from 5.5 to red at 0 it is 0.5, not 5.5, so red
    // stays full.
    float distance = std::abs(std::remainder(sixths - place, 6.f));
    float missing = std::clamp(distance - 1, 0.f, 1.f);
    return std::clamp(color.brightness * (1 - color.saturation * missing), 0.f, 1.f);
  };
  return {channel(0), channel(2), channel(4), color.alpha};
}

Color LerpHue(const Color& from, const Color& to, float t) {
  HueColor a = ToHueColor(from), b = ToHueColor(to);
  t = std::clamp(t, 0.f, 1.f);
  // Black has no colour of its own, grey no hue: they take the other's.
  if (a.brightness == 0) a.saturation = b.saturation;
  // Red fading to black thus keeps saturation 1 and only darkens.
  if (b.brightness == 0) b.saturation = a.saturation;
  // Grey comes with hue 0, which is red's. From grey to blue, both ends now have hue 2/3.
  if (a.saturation == 0 || a.brightness == 0) a.hue = b.hue;
  if (b.saturation == 0 || b.brightness == 0) b.hue = a.hue;
  float way = b.hue - a.hue;
  // Brings the way into (-0.5, 0.5]: from hue 0.1 to 0.9 it is 0.8, less 1, so -0.2.
  way -= std::ceil(way - 0.5f);
  float hue = a.hue + way * t;
  return ToColor({hue - std::floor(hue), std::lerp(a.saturation, b.saturation, t),
                  std::lerp(a.brightness, b.brightness, t), std::lerp(a.alpha, b.alpha, t)});
}

void JsonForm<Color>::Read(FieldContext&, const Json& json, Color& color) {
  // Documents may carry more behind the eight digits.
  const std::string_view text = json.AsText("");
  // Stricter than ParseColor: the sign and eight digits are required.
  const auto parsed = text.starts_with('#') && text.size() >= 9 ? ParseColor(text.substr(0, 9)) : std::nullopt;
  if (!parsed) {
    throw JsonError(fmt::format("Could not convert {} to a Color. It should be in the form #RRGGBBAA.",
                                json.IsText() ? json.AsText() : json.Describe()));
  }
  color = *parsed;
}

Json JsonForm<Color>::Write(FieldContext&, const Color& color) { return ToText(color); }

}  // namespace velkor
