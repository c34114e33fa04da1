/*
 * Calculates with decimals held as a signed integer of units and a scale, the number of digits
 * behind the point. Wide sums and products are worked out exactly in Wide, and Narrow fits them
 * back with a single rounding. Divide gathers digits until nothing remains or the room is used up,
 * then goes through Narrow too. Conversions to and from double use the text form where plain
 * division would not be exact enough.
 */
#include "base/decimal.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdlib>

namespace velkor {
namespace {

using Magnitude = unsigned __int128;
constexpr int kDigits = Decimal::kDigits;

constexpr Magnitude Power(int exponent) { return static_cast<Magnitude>(Decimal::PowerOfTen(exponent)); }

Magnitude MagnitudeOf(const Decimal& value) { return static_cast<Magnitude>(value.Abs().AllUnits()); }

// Zero has 0 digits, 999 has 3; the count ends at kDigits + 1.
int DigitsOf(Magnitude value) {
  int digits = 0;
  while (digits <= kDigits && value >= Power(digits)) ++digits;
  return digits;
}

/// high * 10^38 + low: holds every product of two decimals' units.
struct Wide {
  static constexpr int kLowDigits = 38;
  Magnitude high, low;

  static Wide Product(Magnitude a, Magnitude b) {
    constexpr Magnitude kHalf = Power(kLowDigits / 2);
    // Multiplies in halves of 19 digits. The cross products straddle the border, so their upper
    // part goes to high and their lower part to low. Each sum stays below 2 * 10^38, which fits
    // 128 bits, so one carry is enough.
    Magnitude cross = a / kHalf * (b % kHalf) + a % kHalf * (b / kHalf);
    return Wide{a / kHalf * (b / kHalf) + cross / kHalf, a % kHalf * (b % kHalf) + cross % kHalf * kHalf}.Carried();
  }
  Wide operator+(const Wide& other) const { return Wide{high + other.high, low + other.low}.Carried(); }
  /// The other one must not be larger.
  Wide operator-(const Wide& other) const {
    bool borrow = low < other.low;
    return {high - other.high - borrow, low + (borrow ? Power(kLowDigits) : 0) - other.low};
  }
  // Compares high, then low, which orders the numbers correctly because low is kept below 10^38.
  auto operator<=>(const Wide&) const = default;
  Wide Carried() const { return low < Power(kLowDigits) ? *this : Wide{high + 1, low - Power(kLowDigits)}; }
};

// Rounds halves to the even neighbour: 25 by 10 gives 2, 35 by 10 gives 4.
bool RoundsUp(Magnitude quotient, Magnitude remainder, Magnitude divisor) {
  Magnitude doubled = remainder * 2;
  return doubled > divisor || (doubled == divisor && quotient % 2);
}

/// Drops decimals until the number fits, with one rounding.
Decimal Narrow(const Wide& value, int scale, bool negative) {
  int digits = value.high ? Wide::kLowDigits + DigitsOf(value.high) : DigitsOf(value.low);
  // Starts with the fewest digits to drop. If that is more than the scale, digits before the point
  // would be lost, so the loop is skipped and the overflow thrown. Each retry starts from the full
  // value, never from a rounded one.
  for (int drop = std::max({digits - kDigits, scale - kDigits, 0}); drop <= scale; ++drop) {
    Magnitude divisor = Power(drop);
    Magnitude units = value.high * Power(Wide::kLowDigits - drop) + value.low / divisor;
    // high * 10^38 is a multiple of the divisor, so low alone gives the remainder.
    units += RoundsUp(units, value.low % divisor, divisor);
    if (units == Power(kDigits)) continue;  // 99…9 became 100…0
    auto result = static_cast<Decimal::Units>(units);
    return Decimal::FromUnits(negative ? -result : result, scale - drop);
  }
  throw DecimalError("Decimal overflow: the result has more than 37 digits before the point.");
}

}  // namespace

Decimal Decimal::AddWide(const Decimal& a, const Decimal& b) {
  int scale = std::max(a.scale_, b.scale_);
  Wide x = Wide::Product(MagnitudeOf(a), Power(scale - a.scale_));
  Wide y = Wide::Product(MagnitudeOf(b), Power(scale - b.scale_));
  // The larger magnitude decides the sign; when opposite numbers cancel out, the zero has none.
  bool negative = x > y ? a.units_ < 0 : b.units_ < 0;
  if ((a.units_ < 0) == (b.units_ < 0)) return Narrow(x + y, scale, negative);
  return Narrow(x > y ? x - y : y - x, scale, negative);
}

Decimal Decimal::MultiplyWide(const Decimal& a, const Decimal& b) {
  return Narrow(Wide::Product(MagnitudeOf(a), MagnitudeOf(b)), a.scale_ + b.scale_, (a.units_ < 0) != (b.units_ < 0));
}

Decimal Decimal::Divide(const Decimal& a, const Decimal& b) {
  if (b.units_ == 0) throw DecimalError("Decimal divided by zero.");
  bool negative = (a.units_ < 0) != (b.units_ < 0);
  Magnitude divisor = MagnitudeOf(b);
  Magnitude quotient = MagnitudeOf(a) / divisor, remainder = MagnitudeOf(a) % divisor;
  int scale = a.scale_ - b.scale_;
  int shortest = std::max(scale, 0);

  // Long division, as many digits at a time as keep the remainder within 38 digits.
  int atOnce = kDigits + 1 - DigitsOf(divisor);
  // A negative scale still lacks digits before the point: 1 / 0.01 starts as 1 with scale -2 and
  // becomes 100. For 1 / 8, one step takes 37 digits and leaves no remainder.
  while (scale < 0 || remainder) {
    int room = std::min(kDigits - DigitsOf(quotient), scale < 0 ? -scale : kDigits - scale);
    if (room <= 0) break;
    int digits = std::min(room, atOnce);
    remainder *= Power(digits);
    quotient = quotient * Power(digits) + remainder / divisor;
    remainder %= divisor;
    scale += digits;
  }
  if (scale < 0) throw DecimalError("Decimal overflow: the quotient has more than 37 digits before the point.");
  quotient += RoundsUp(quotient, remainder, divisor);
  // Only an exact quotient loses its padding zeros, in halving steps: 1 / 8 shrinks to 125 with
  // scale 3. It keeps at least `shortest` decimals, so 2.50 / 1 stays 2.50.
  for (int zeros = remainder ? 0 : 32; zeros; zeros /= 2) {
    while (scale - zeros >= shortest && quotient % Power(zeros) == 0) {
      quotient /= Power(zeros);
      scale -= zeros;
    }
  }
  return Narrow({0, quotient}, scale, negative);
}

Decimal Decimal::Round(int decimals, Rounding rounding) const {
  decimals = std::max(decimals, 0);
  if (scale_ <= decimals) return *this;
  Units divisor = PowerOfTen(scale_ - decimals);
  // Division cuts towards zero and the rest takes the sign of the number. For -2.5 to no decimals,
  // units is -2, rest -5 and doubled 10: HalfEven stays at -2, HalfAwayFromZero goes to -3.
  Units units = units_ / divisor, rest = units_ % divisor;
  Units away = units_ < 0 ? -1 : 1;
  Units doubled = rest * 2 * away;
  switch (rounding) {
    case Rounding::HalfEven:
      if (doubled > divisor || (doubled == divisor && units % 2)) units += away;
      break;
    case Rounding::HalfAwayFromZero:
      if (doubled >= divisor) units += away;
      break;
    case Rounding::Truncate:
      break;
    case Rounding::Down:
      units -= rest < 0;
      break;
    case Rounding::Up:
      units += rest > 0;
      break;
  }
  return Decimal(units, decimals);
}

std::string Decimal::ToText() const {
  // The padding ensures a digit before the point: 5 units with scale 2 become 005, then 0.05.
  std::string text = fmt::format("{:0{}}", MagnitudeOf(*this), scale_ + 1);
  if (scale_) text.insert(text.size() - scale_, 1, '.');
  if (units_ < 0) text.insert(0, 1, '-');
  return text;
}

Decimal Decimal::FromDouble(double value) {
  char text[32];
  // Writes the shortest text that reads back as the same double, so 0.1 isn't spelled out with its
  // binary error.
  auto end = std::to_chars(text, text + sizeof text, value).ptr;
  auto parsed = Parse(std::string_view(text, end));
  if (!parsed) throw DecimalError("No decimal can hold " + std::string(text, end) + ".");
  return *parsed;
}

double Decimal::ToDouble() const {
  // Both are exact as doubles up to these limits, so their quotient is rounded once.
  constexpr Units kExact = Units(1) << 53;
  constexpr int kExactPower = 22;
  if (units_ <= kExact && units_ >= -kExact && scale_ <= kExactPower) {
    return static_cast<double>(units_) / static_cast<double>(PowerOfTen(scale_));
  }
  // Beyond those limits a quotient could be rounded more than once; from_chars rounds the exact
  // text once.
  std::string text = ToText();
  double value = 0;
  std::from_chars(text.data(), text.data() + text.size(), value);
  return value;
}

}  // namespace velkor
