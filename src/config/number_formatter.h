#pragma once

#include "base/decimal.h"
#include "base/text/number_format.h"
#include "config/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

struct NumberAbbreviationConfig {
  std::string symbol;
  int64_t value = 0;  // 1M is as much as this
};

/// How a language writes amounts.
struct NumberFormatConfig {
  std::string decimalSeparator = ".";
  std::string thousandsSeparator = ",";
  int significantFigures = 3;
  int maxDecimalPlaces = 2;
  int minShortenValue = 0;         // smaller numbers are never shortened
  int minFractionalValue = 10000;  // up to here, short numbers have no decimals
  std::vector<NumberAbbreviationConfig> numberAbbreviations;
};

void Describe(Fields& f, NumberAbbreviationConfig& c);
void Describe(Fields& f, NumberFormatConfig& c);

/// The format that the program brings along for a language, English for those it doesn't know.
NumberFormatConfig BuiltInNumberFormat(std::string_view languageCode);

/// Significant digits that a text asks of its short numbers, in place of the language's.
struct ShortNumberFigures {
  std::optional<int> significantFigures, maxDecimalPlaces;
  /// "4,1" or "4". Throws `FormatError`.
  static ShortNumberFigures Parse(std::string_view format);
};

/// Writes amounts in full (1,234,567) and short (1.23M). Short numbers are cut off, never rounded up: players are not
/// shown more than they have.
class NumberFormatter {
 public:
  /// English, and short numbers are not shortened.
  NumberFormatter() = default;
  explicit NumberFormatter(NumberFormatConfig config);

  std::string Format(const Decimal& number) const;
  std::string FormatShort(const Decimal& number, const ShortNumberFigures& figures = {}) const;

  struct Parts {
    std::string number;
    std::string symbol;  // empty when the number was not shortened
  };
  Parts Shorten(const Decimal& number, const ShortNumberFigures& figures = {}) const;

 private:
  NumberFormatConfig config_;
  NumberCulture culture_;
};

}  // namespace velkor::config
