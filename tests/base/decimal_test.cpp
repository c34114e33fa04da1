/*
 * Checks a decimal number of up to 37 digits: text, rounding, division and conversion by example,
 * and arithmetic against exact fractions. The random test builds pairs of decimals, turns them
 * into fractions with ExactOf and hands each operation to ExpectNearest. That function accepts a
 * rounded result or a DecimalError only where the exact value justifies it.
 */
#include "base/decimal.h"

#include <boost/multiprecision/cpp_int.hpp>
#include <gtest/gtest.h>

#include <random>

namespace velkor {
namespace {

using namespace literals;
using Big = boost::multiprecision::cpp_int;
using Exact = boost::multiprecision::cpp_rational;

std::string Text(std::string_view text) {
  auto value = Decimal::Parse(text);
  return value ? value->ToText() : "none";
}

// Checked by the compiler, so literals, arithmetic and comparison must stay usable in constant
// expressions.
static_assert(2.50_dec + 1 == 3.5_dec && 0.5_dec * 3 > 1 && -1.5_dec < 0);

TEST(Decimal, ReadsAndWrites) {
  // Trailing zeros are kept: "2.50" isn't "2.5". Surplus decimals are rounded away, while surplus
  // digits before the point are refused: 1e37 would need 38 digits. Exponents too large for an int
  // must not wrap round either, so 1e-99999999999 ends as zero and its positive twin as "none".
  const std::pair<const char*, const char*> cases[] = {
      {"2.50", "2.50"},
      {"-0.007", "-0.007"},
      {"-0", "0"},
      {".5", "0.5"},
      {"1234567890123456789012345678", "1234567890123456789012345678"},
      {"0.1234567890123456789012345678", "0.1234567890123456789012345678"},
      {"1.25e3", "1250"},
      {"1e-3", "0.001"},
      {"0.12345678901234567890123456789012345675", "0.1234567890123456789012345678901234568"},
      {"0.99999999999999999999999999999999999999", "1.000000000000000000000000000000000000"},
      {"9999999999999999999999999999999999999.5", "none"},
      {"1e37", "none"},
      {"1e99999999999", "none"},
      {"1e-99999999999", "0.0000000000000000000000000000000000000"},
      {"", "none"},
      {"-", "none"},
      {".", "none"},
      {"1.2.3", "none"},
      {"1 ", "none"},
      {"1e", "none"},
      {"NaN", "none"},
  };
  for (auto [text, expected] : cases) EXPECT_EQ(Text(text), expected) << text;
}

TEST(Decimal, Rounds) {
  struct Case {
    const char* value;
    int decimals;
    const char *even, *away, *truncated, *down, *up;
  };
  // -2.5 tells the modes apart: half to even gives -2, half away from zero -3, truncating -2, down
  // -3 and up -2. Down and up follow the number line, not the magnitude. The last row shows that
  // rounding to more decimals than there are adds no zeros.
  for (const Case& c : std::initializer_list<Case>{{"2.5", 0, "2", "3", "2", "2", "3"},
                                                   {"-2.5", 0, "-2", "-3", "-2", "-3", "-2"},
                                                   {"3.5", 0, "4", "4", "3", "3", "4"},
                                                   {"0.125", 2, "0.12", "0.13", "0.12", "0.12", "0.13"},
                                                   {"-1.01", 1, "-1.0", "-1.0", "-1.0", "-1.1", "-1.0"},
                                                   {"7.1", 3, "7.1", "7.1", "7.1", "7.1", "7.1"}}) {
    Decimal value = *Decimal::Parse(c.value);
    // Without a mode, halves go to the even neighbour.
    EXPECT_EQ(value.Round(c.decimals).ToText(), c.even);
    EXPECT_EQ(value.Round(c.decimals, Rounding::HalfAwayFromZero).ToText(), c.away);
    EXPECT_EQ(value.Round(c.decimals, Rounding::Truncate).ToText(), c.truncated);
    EXPECT_EQ(value.Round(c.decimals, Rounding::Down).ToText(), c.down);
    EXPECT_EQ(value.Round(c.decimals, Rounding::Up).ToText(), c.up);
  }
}

TEST(Decimal, Divides) {
  EXPECT_EQ((1_dec / 4).ToText(), "0.25");
  // Division keeps the decimals of the dividend, but an exact quotient gets no further zeros.
  EXPECT_EQ((2.50_dec / 1).ToText(), "2.50");
  EXPECT_EQ((100_dec / 0.001_dec).ToText(), "100000");
  EXPECT_EQ((2_dec / 3).ToText(), "0.6666666666666666666666666666666666667");
  EXPECT_THROW(1_dec / 0, DecimalError);
}

TEST(Decimal, Converts) {
  // Takes the short text that stands for the double, not its full binary value
  // 0.1000000000000000055...
  EXPECT_EQ(Decimal::FromDouble(0.1).ToText(), "0.1");
  EXPECT_EQ(Decimal::FromDouble(-1.5e20).ToText(), "-150000000000000000000");
  EXPECT_EQ((0.1_dec).ToDouble(), 0.1);
  EXPECT_EQ((12345678901234567890.123_dec).ToDouble(), 12345678901234567890.123);
  EXPECT_THROW(Decimal::FromDouble(std::nan("")), DecimalError);
  EXPECT_THROW(Decimal::FromDouble(1e40), DecimalError);
  // The fraction is cut towards zero; a value outside the target type throws instead of wrapping.
  EXPECT_EQ((-7.9_dec).ToInteger<int>(), -7);
  EXPECT_EQ(Decimal(UINT64_MAX).ToInteger<uint64_t>(), UINT64_MAX);
  EXPECT_THROW(Decimal(UINT64_MAX).ToInteger<int64_t>(), DecimalError);
  EXPECT_THROW((-1_dec).ToInteger<uint64_t>(), DecimalError);
}

// Rebuilds the value as units over a power of ten: "-0.050" loses its point, sign and leading
// zeros, and becomes -50 / 1000. The zeros must go because cpp_int reads a number with a leading 0
// as octal. If nothing is left, the value is zero.
Exact ExactOf(const Decimal& value) {
  std::string text = value.ToText();
  std::erase(text, '.');
  bool negative = text[0] == '-';
  size_t first = text.find_first_not_of("-0");
  Big units(first == std::string::npos ? "0" : text.substr(first));
  return Exact(negative ? Big(-units) : units, boost::multiprecision::pow(Big(10), value.Scale()));
}

/// The result must be the nearest number with its count of decimals, and lose none that there was space for.
void ExpectNearest(const std::function<Decimal()>& compute, const Exact& expected, const std::string& what) {
  // The smallest whole number that has too many digits.
  const Exact limit = Exact(boost::multiprecision::pow(Big(10), Decimal::kDigits));
  try {
    Decimal result = compute();
    Exact error = abs(ExactOf(result) - expected);
    Exact unit(1, boost::multiprecision::pow(Big(10), result.Scale()));
    // At most half a unit of the last decimal, whichever way a tie is rounded.
    EXPECT_LE(error * 2, unit) << what;
    if (error != 0 && result.Scale() < Decimal::kDigits) {
      // With one more decimal the value would have had to reach the limit. The 5 allows for values
      // just below it, which round up to the limit when their last digit is dropped.
      EXPECT_GE(abs(expected) * 10 / unit, limit - 5) << what << ": dropped a decimal without need";
    }
  } catch (const DecimalError&) {
    // An error is right only if the value reaches the limit once it is rounded to a whole number.
    EXPECT_GE(abs(expected) + Exact(1, 2), limit) << what;
  }
}

TEST(Decimal, AgreesWithExactArithmetic) {
  // The fixed seed repeats the same pairs in each run, so a failure can be reproduced.
  std::mt19937_64 random(20240229);
  auto any = [&] {
    int digits = static_cast<int>(random() % Decimal::kDigits) + 1;
    std::string text = random() % 2 ? "-" : "";
    // One number in eight consists of nines only, so that rounding carries through all its digits.
    bool nines = random() % 8 == 0;
    for (int i = 0; i < digits; ++i) text += nines ? '9' : static_cast<char>('0' + random() % 10);
    // At most 37 digits and an exponent from -37 to 0 always fit, so the parsed value can be used
    // unchecked.
    return *Decimal::Parse(text + "e-" + std::to_string(random() % (Decimal::kDigits + 1)));
  };
  for (int i = 0; i < 5'000 && !testing::Test::HasFailure(); ++i) {
    Decimal a = any(), b = any();
    Exact x = ExactOf(a), y = ExactOf(b);
    std::string what = a.ToText() + " and " + b.ToText();
    ExpectNearest([&] { return a + b; }, x + y, "sum of " + what);
    ExpectNearest([&] { return a - b; }, x - y, "difference of " + what);
    ExpectNearest([&] { return a * b; }, x * y, "product of " + what);
    if (y != 0) ExpectNearest([&] { return a / b; }, x / y, "quotient of " + what);
    EXPECT_EQ(a < b, x < y) << what;
    EXPECT_EQ(a == b, x == y) << what;
  }
}

}  // namespace
}  // namespace velkor
