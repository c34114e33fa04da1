/*
 * Checks number formats on their own and the filling of numbered items in a text. FormatNumber
 * turns a Decimal into text by a standard letter or a pattern of 0 and #, and Format finds the
 * items, formats their values and pads them. Whatever can't be read or would grow too large throws
 * a FormatError instead of giving partial text.
 */
#include "base/text/format.h"

#include "base/text/number_format.h"

#include <gtest/gtest.h>

namespace velkor {
namespace {

using namespace literals;
using namespace std::chrono_literals;

TEST(FormatNumber, FollowsTheFormat) {
  struct Case {
    Decimal value;
    const char *format, *expected;
  };
  // Halves are rounded away from zero: 1234.5 gives 1235, where rounding to even would give 1234.
  // The sign is decided after rounding, so -0.4 becomes "0". Negative numbers appear in
  // hexadecimal as 64-bit two's complement, hence sixteen F for -1. In a pattern the minus goes
  // before the literal text: "-~3 pts".
  for (const Case& c : std::initializer_list<Case>{{1234567.5_dec, "N0", "1,234,568"},
                                                   {-999.5_dec, "n0", "-1,000"},
                                                   {-0.4_dec, "N0", "0"},
                                                   {1234.5_dec, "N2", "1,234.50"},
                                                   {1234.5_dec, "F0", "1235"},
                                                   {0.005_dec, "F2", "0.01"},
                                                   {2.5_dec, "F40", "2.5000000000000000000000000000000000000000"},
                                                   {7, "D2", "07"},
                                                   {-7, "D2", "-07"},
                                                   {255, "X2", "FF"},
                                                   {10, "x4", "000a"},
                                                   {-1, "X", "FFFFFFFFFFFFFFFF"},
                                                   {0.256_dec, "P1", "25.6%"},
                                                   {2.50_dec, "G", "2.50"},
                                                   {12.3_dec, "#.##", "12.3"},
                                                   {12, "#.##", "12"},
                                                   {0.5_dec, "#.##", ".5"},
                                                   {0.5_dec, "0.00", "0.50"},
                                                   {1234.5_dec, "#,##0.00", "1,234.50"},
                                                   {7, "000", "007"},
                                                   {0.07_dec, "0%", "7%"},
                                                   {-3, "~0 pts", "-~3 pts"}}) {
    EXPECT_EQ(FormatNumber(c.value, c.format), c.expected) << c.value.ToText() << " as " << c.format;
  }
  // The decimal sign comes first, then the group separator.
  EXPECT_EQ(FormatNumber(1234567.891_dec, "N2", {",", "."}), "1.234.567,89");
  for (const char* wrong : {"Q", "K0", "points", "0.0.0", "0;0"}) EXPECT_THROW(FormatNumber(1, wrong), FormatError);
  EXPECT_THROW(FormatNumber(1.5_dec, "D"), FormatError);
  // The number has 37 digits, too many for the 64 bits of X, and P would need 39 after multiplying
  // by 100.
  for (const char* tooShort : {"X", "P"}) {
    EXPECT_THROW(FormatNumber(1234567890123456789012345678901234567_dec, tooShort), FormatError);
  }
}

TEST(Format, FillsItems) {
  EXPECT_EQ(Format("{0:N0} of {1}", {1250, "many"}), "1,250 of many");
  // Doubled braces are literal, so the first three open a brace and then an item. An item may be
  // used again and in any order.
  EXPECT_EQ(Format("{{{0}}} {1}{0}", {1, true}), "{1} True1");
  // A positive width aligns to the right, a negative one to the left.
  EXPECT_EQ(Format("[{0,4}|{0,-4}|{1,3}]", {7, "億"}), "[   7|7   | 億]") << "wide characters take two places";
  // Doubles are written with few enough digits to hide binary noise: 0.1 + 0.2 gives 0.3, not
  // 0.30000000000000004.
  EXPECT_EQ(Format("{0}/{1}/{2}/{3}", {0.1f, 0.1 + 0.2, 1e15, 2.50_dec}), "0.1/0.3/1E+15/2.50");
  EXPECT_EQ(Format("{0:0.00} {1:d} {2}", {1.5, DateTime(2024, 3, 5), TimeSpan(90min)}), "1.50 2024/03/05 01:30:00");
  // An empty argument writes nothing.
  EXPECT_EQ(Format("{0}{1}", {std::monostate(), std::string_view("x")}), "x");
  EXPECT_EQ(Format("no items", {}), "no items");
}

TEST(Format, RefusesWhatItCantRead) {
  // "{1}" is well formed but only argument 0 exists. The last index is too large for an int and
  // must be refused, not wrapped.
  for (const char* wrong : {"{", "}", "{}", "{0", "{0:N0", "{x}", "{-1}", "{1}", "{0 x}", "{0,}", "{99999999999}"}) {
    EXPECT_THROW(Format(wrong, {1}), FormatError) << wrong;
  }
  // The limit applies to the finished text: three times 500,000 characters exceed it, though the
  // argument alone is accepted as input.
  EXPECT_THROW(Format("{0}{0}{0}", {std::string(500'000, 'x')}), FormatError);
}

TEST(Format, LetsTheCallerWriteItems) {
  // Gets the value and the text after the colon, which is empty for an item without one, and its
  // result goes into the text.
  auto item = [](const FormatArgument& value, std::string_view format) {
    return "<" + std::string(format) + FormatValue(value) + ">";
  };
  EXPECT_EQ(Format("{0:K} {0}", {5}, item), "<K5> <5>");
}

}  // namespace
}  // namespace velkor
