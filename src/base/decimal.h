#pragma once

#include <fmt/format.h>

#include <array>
#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velkor {

/// A result too large for a `Decimal`, or a division by zero.
class DecimalError : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

enum class Rounding : uint8_t {
  HalfEven,
  HalfAwayFromZero,
  Truncate,  // towards zero
  Down,      // towards minus infinity
  Up,
};

/// Money and whatever else must be exact: up to 37 digits, any number of them after the point. It remembers how many
/// decimals it was written with, so 2.50 stays 2.50, though it equals 2.5. Results that need more digits are rounded,
/// halves to even; when that can't help, `DecimalError` is thrown.
class Decimal {
 public:
  using Units = __int128;
  static constexpr int kDigits = 37;

  constexpr Decimal() = default;
  template <std::integral T>
    requires(!std::same_as<T, bool>)
  constexpr Decimal(T value) : units_(value) {}  // NOLINT: every integer is a decimal
  /// 250 units of scale 2 are 2.50.
  static constexpr Decimal FromUnits(Units units, int scale) {
    if (!Fits(units) || scale < 0 || scale > kDigits) throw DecimalError("Decimal out of range.");
    return Decimal(units, scale);
  }
  /// The shortest decimal that reads back as this number: 0.1 is 0.1.
  static Decimal FromDouble(double value);
  /// "-12.50", also "+3", ".5" and "1.2e-3". Empty for anything else and for what is too large.
  static constexpr std::optional<Decimal> Parse(std::string_view text);

  std::string ToText() const;
  double ToDouble() const;
  /// Without the decimals; throws `DecimalError` when the type can't hold it.
  template <std::integral T>
  constexpr T ToInteger() const {
    Units whole = units_ / PowerOfTen(scale_);
    if (whole != static_cast<T>(whole)) throw DecimalError("Decimal too large for the integer asked for.");
    return static_cast<T>(whole);
  }

  constexpr Units AllUnits() const { return units_; }
  constexpr int Scale() const { return scale_; }
  constexpr int Sign() const { return (units_ > 0) - (units_ < 0); }
  constexpr Decimal Abs() const { return Decimal(units_ < 0 ? -units_ : units_, scale_); }

  /// At most so many decimals.
  Decimal Round(int decimals = 0, Rounding rounding = Rounding::HalfEven) const;
  Decimal Truncate() const { return Round(0, Rounding::Truncate); }
  Decimal Floor() const { return Round(0, Rounding::Down); }
  Decimal Ceiling() const { return Round(0, Rounding::Up); }

  constexpr Decimal operator-() const { return Decimal(-units_, scale_); }
  friend constexpr Decimal operator+(const Decimal& a, const Decimal& b) {
    int scale = a.scale_ > b.scale_ ? a.scale_ : b.scale_;
    if (a.FitsScale(scale) && b.FitsScale(scale)) {
      Units sum = a.AtScale(scale) + b.AtScale(scale);
      if (Fits(sum)) return Decimal(sum, scale);
    }
    return AddWide(a, b);
  }
  friend constexpr Decimal operator-(const Decimal& a, const Decimal& b) { return a + -b; }
  friend constexpr Decimal operator*(const Decimal& a, const Decimal& b) {
    if (a.IsShort() && b.IsShort() && a.scale_ + b.scale_ <= kDigits) {
      Units product = a.units_ * b.units_;
      if (Fits(product)) return Decimal(product, a.scale_ + b.scale_);
    }
    return MultiplyWide(a, b);
  }
  /// Exact where possible, otherwise 37 digits, of which those behind the 37th decimal are lost.
  friend Decimal operator/(const Decimal& a, const Decimal& b) { return Divide(a, b); }
  constexpr Decimal& operator+=(const Decimal& other) { return *this = *this + other; }
  constexpr Decimal& operator-=(const Decimal& other) { return *this = *this - other; }
  constexpr Decimal& operator*=(const Decimal& other) { return *this = *this * other; }
  Decimal& operator/=(const Decimal& other) { return *this = *this / other; }

  friend constexpr std::weak_ordering operator<=>(const Decimal& a, const Decimal& b) {
    int scale = a.scale_ > b.scale_ ? a.scale_ : b.scale_;
    if (!a.FitsScale(scale)) return a.units_ <=> 0;  // larger than b can be
    if (!b.FitsScale(scale)) return 0 <=> b.units_;
    return a.AtScale(scale) <=> b.AtScale(scale);
  }
  friend constexpr bool operator==(const Decimal& a, const Decimal& b) { return (a <=> b) == 0; }

  static constexpr Units PowerOfTen(int exponent) { return kPowers[exponent]; }

 private:
  static constexpr std::array<Units, kDigits + 2> kPowers = [] {
    std::array<Units, kDigits + 2> powers{1};
    for (size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
    return powers;
  }();

  constexpr Decimal(Units units, int scale) : units_(units), scale_(static_cast<uint8_t>(scale)) {}
  static constexpr bool Fits(Units units) { return units < kPowers[kDigits] && units > -kPowers[kDigits]; }
  constexpr bool IsShort() const { return units_ == static_cast<int64_t>(units_); }
  constexpr bool FitsScale(int scale) const {
    Units limit = kPowers[kDigits - (scale - scale_)];
    return units_ < limit && units_ > -limit;
  }
  constexpr Units AtScale(int scale) const { return units_ * kPowers[scale - scale_]; }

  static Decimal AddWide(const Decimal& a, const Decimal& b);
  static Decimal MultiplyWide(const Decimal& a, const Decimal& b);
  static Decimal Divide(const Decimal& a, const Decimal& b);

  Units units_ = 0;
  uint8_t scale_ = 0;
};

constexpr std::optional<Decimal> Decimal::Parse(std::string_view text) {
  size_t at = 0;
  auto digit = [&] { return at < text.size() && text[at] >= '0' && text[at] <= '9'; };
  auto sign = [&] {
    bool negative = at < text.size() && text[at] == '-';
    if (negative || (at < text.size() && text[at] == '+')) ++at;
    return negative;
  };

  bool negative = sign();
  Units units = 0;
  int scale = 0;       // may be negative until the end, for digits that had no space
  int firstLost = -1;  // the first digit without room, and whether a later one counts
  bool moreLost = false, any = false, fraction = false;
  for (;; ++at) {
    if (!fraction && at < text.size() && text[at] == '.') {
      fraction = true;
      continue;
    }
    if (!digit()) break;
    any = true;
    int value = text[at] - '0';
    if (firstLost < 0 && units < kPowers[kDigits - 1]) {
      units = units * 10 + value;
      scale += fraction;
    } else {
      moreLost |= firstLost >= 0 && value;
      if (firstLost < 0) firstLost = value;
      scale -= !fraction;
    }
  }
  if (!any) return std::nullopt;

  if (at < text.size() && (text[at] == 'e' || text[at] == 'E')) {
    ++at;
    bool small = sign();
    if (!digit()) return std::nullopt;
    int exponent = 0;
    for (; digit(); ++at) exponent = exponent < 100'000 ? exponent * 10 + (text[at] - '0') : exponent;
    scale += small ? exponent : -exponent;
  }
  if (at != text.size()) return std::nullopt;

  if (units == 0) return Decimal(0, scale < 0 ? 0 : scale > kDigits ? kDigits : scale);
  for (; scale > kDigits; --scale) {
    moreLost |= firstLost > 0;
    firstLost = static_cast<int>(units % 10);
    units /= 10;
  }
  if (firstLost > 5 || (firstLost == 5 && (moreLost || units % 2))) ++units;
  if (!Fits(units) && scale > 0) {  // 0.99… has become 1
    units /= 10;
    --scale;
  }
  for (; scale < 0 && units < kPowers[kDigits - 1]; ++scale) units *= 10;
  if (scale < 0 || !Fits(units)) return std::nullopt;
  return Decimal(negative ? -units : units, scale);
}

namespace literals {

/// `2.50_dec`
consteval Decimal operator""_dec(const char* text) { return Decimal::Parse(text).value(); }

}  // namespace literals

}  // namespace velkor

template <>
struct fmt::formatter<velkor::Decimal> : fmt::formatter<std::string_view> {
  auto format(const velkor::Decimal& value, fmt::format_context& context) const {
    return fmt::formatter<std::string_view>::format(value.ToText(), context);
  }
};
