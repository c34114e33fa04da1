/*
 * Tests how numbers are written: shortened with a symbol, in full, or fitted into a number of
 * characters. The first two go through a NumberFormatter, whose configuration is built in for a
 * language or read from JSON. FormatNumberToCharacters works without a configuration and has its
 * own capital symbols.
 */
#include "config/number_formatter.h"

#include "base/format_error.h"
#include "base/reflect/fields.h"

#include <gtest/gtest.h>

namespace velkor::config {
namespace {

using namespace literals;

TEST(NumberFormatter, ShortensByLanguage) {
  struct Case {
    const char* language;
    Decimal number;
    const char* expected;
  };
  // Surplus digits are cut, not rounded, so 129,999 gives 129k. Figures that don't fit before the
  // point turn into zeros: 9876 billion becomes 9870B, as there is no larger symbol. Negative
  // numbers and 12.50 stay unshortened. Japanese counts in steps of ten thousand, so 123,456,789
  // is 1.23 times 10^8.
  for (const Case& c : std::initializer_list<Case>{{"en", 999, "999"},
                                                   {"en", 1000, "1k"},
                                                   {"en", 1299, "1k"},
                                                   {"en", 10000, "10k"},
                                                   {"en", 10001, "10k"},
                                                   {"en", 12345, "12.3k"},
                                                   {"en", 129'999, "129k"},
                                                   {"en", 999'999, "999k"},
                                                   {"en", 1'234'567, "1.23M"},
                                                   {"en", 1'000'000'000, "1B"},
                                                   {"en", 9'876'543'210'000, "9870B"},
                                                   {"en", -5000, "-5000"},
                                                   {"en", 12.50_dec, "12.50"},
                                                   {"de", 1'234'567, "1,23M"},
                                                   {"ja", 9999, "9999"},
                                                   {"ja", 12345, "1.23万"},
                                                   {"ja", 123'456'789, "1.23億"},
                                                   {"zh-Hant", 12345, "1.23萬"},
                                                   {"pt", 12345, "12.3k"},
                                                   {"", 12345, "12.3k"}}) {
    EXPECT_EQ(NumberFormatter(BuiltInNumberFormat(c.language)).FormatShort(c.number), c.expected)
        << c.number.ToText() << " in " << c.language;
  }
}

TEST(NumberFormatter, WritesInFull) {
  NumberFormatter english(BuiltInNumberFormat("en"));
  EXPECT_EQ(english.Format(1'234'567), "1,234,567");
  // A half is rounded up here, unlike in the short form, but a zero keeps its decimals.
  EXPECT_EQ(english.Format(2.5_dec), "3");
  EXPECT_EQ(english.Format(0.00_dec), "0.00");
  EXPECT_EQ(NumberFormatter(BuiltInNumberFormat("de")).Format(1'234'567), "1.234.567");
  // A formatter without a configuration has no symbols to shorten with.
  EXPECT_EQ(NumberFormatter().FormatShort(1'234'567), "1234567");
}

TEST(NumberFormatter, TakesTheFiguresOfTheText) {
  NumberFormatter english(BuiltInNumberFormat("en"));
  // The text gives the significant figures and then the decimals, and the tighter limit wins: four
  // figures of 1.234567 would be 1.234, but one decimal leaves 1.2. Larger limits than the number
  // needs add no zeros, and negative ones still leave one figure.
  EXPECT_EQ(english.FormatShort(1'234'567, ShortNumberFigures::Parse("4,1")), "1.2M");
  EXPECT_EQ(english.FormatShort(1'234'567, ShortNumberFigures::Parse(" 1 ")), "1M");
  EXPECT_EQ(english.FormatShort(1'234'567, ShortNumberFigures::Parse("99,99")), "1.234567M");
  EXPECT_EQ(english.FormatShort(1'234'567, ShortNumberFigures::Parse("-1,-1")), "1M");
  // Not a number, a second number left out after the comma, and two numbers without a comma.
  for (const char* wrong : {"x,2", "4,", "4 1"}) EXPECT_THROW(ShortNumberFigures::Parse(wrong), FormatError) << wrong;
}

TEST(NumberFormatter, ReadsItsConfiguration) {
  auto config = Read<NumberFormatConfig>(Json::Parse(R"({"SignificantFigures": 2, "MaxDecimalPlaces": 1,
      "MinFractionalValue": 0, "NumberAbbreviations": [{"Symbol": "", "Value": 0}, {"Symbol": " thousand", "Value": 1000},
      {"Symbol": " million", "Value": 1000000}]})"));
  // 1,290,000 is 1.29 million, and cutting to two figures gives 1.2 where rounding would give 1.3.
  // The space belongs to the symbol.
  EXPECT_EQ(NumberFormatter(config).FormatShort(1'290'000), "1.2 million");
}

TEST(NumberFormatter, FitsNumbersIntoCharacters) {
  // The width includes the point and the symbol. In 5 characters 123,456 gives only "123K", since
  // a fifth would be a bare point; in 12 characters 12.345 is padded with zeros. A number too
  // large for the symbols gives an empty text.
  const std::tuple<int64_t, int, const char*> cases[] = {
      {999, 5, "999"},
      {1000, 5, "1.00K"},
      {12345, 5, "12.3K"},
      {123456, 5, "123K"},
      {1'999'999, 5, "1.99M"},
      {-5000, 5, "-5000"},
      {12345, 3, "12K"},
      {1'000'000'000'000'000'000, 5, ""},
      {12345, 12, "12.34500000K"},
  };
  for (auto [number, characters, expected] : cases) EXPECT_EQ(FormatNumberToCharacters(number, characters), expected);
}

}  // namespace
}  // namespace velkor::config
