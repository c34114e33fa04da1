/*
 * Writes amounts in full or shortened, in the way of a language. A NumberFormatConfig, built in or
 * read from a document, goes into a NumberFormatter, and Shorten does the work for short numbers:
 * it picks an abbreviation, cuts the digits, divides and writes the rest. Figures that a text asks
 * for replace the language's for that call.
 */
#include "config/number_formatter.h"

#include "base/format_error.h"
#include "base/reflect/fields.h"
#include "base/text/text.h"

#include <fmt/format.h>

#include <algorithm>

namespace velkor::config {
namespace {

NumberFormatConfig Western(std::string decimal, std::string thousands) {
  return {.decimalSeparator = std::move(decimal),
          .thousandsSeparator = std::move(thousands),
          .numberAbbreviations = {{"B", 1'000'000'000}, {"M", 1'000'000}, {"k", 1'000}}};
}

// Decimals start with the first shortened amount, as minFractionalValue is 0: 12,345 is cut to
// 12,340, divided to 1.234 and shown as 1.23 with the symbol for 10,000.
NumberFormatConfig Asian(std::string hundredMillion, std::string tenThousand) {
  return {.significantFigures = 4,
          .minShortenValue = 10'000,
          .minFractionalValue = 0,
          .numberAbbreviations = {{std::move(hundredMillion), 100'000'000}, {std::move(tenThousand), 10'000}}};
}

/// Keeps the first digits and puts zeros in place of the others.
Decimal CutToFigures(const Decimal& number, int figures) {
  // For 1,234,567 and 3 figures, 4 of the 7 digits are dropped: 123 times 10,000 gives 1,230,000.
  // Abs keeps a minus sign from counting as a digit.
  int wholeDigits = static_cast<int>(number.Abs().Truncate().ToText().size());
  int dropped = wholeDigits - figures;
  if (dropped <= 0) return number.Round(-dropped, Rounding::Truncate);
  Decimal unit = Decimal::FromUnits(Decimal::PowerOfTen(dropped), 0);
  return (number / unit).Truncate() * unit;
}

}  // namespace

void Describe(Fields& f, NumberAbbreviationConfig& c) { f("Symbol", c.symbol)("Value", c.value); }

void Describe(Fields& f, NumberFormatConfig& c) {
  f("DecimalSeparator", c.decimalSeparator)("ThousandsSeparator", c.thousandsSeparator);
  f("SignificantFigures", c.significantFigures)("MaxDecimalPlaces", c.maxDecimalPlaces);
  f("MinShortenValue", c.minShortenValue)("MinFractionalValue", c.minFractionalValue);
  f("NumberAbbreviations", c.numberAbbreviations);
}

// Codes must match exactly; "de-AT" would get the English separators.
NumberFormatConfig BuiltInNumberFormat(std::string_view languageCode) {
  if (languageCode == "ja") return Asian("億", "万");
  if (languageCode == "ko") return Asian("억", "만");
  if (languageCode == "zh-Hant" || languageCode == "zh-Hant_HK") return Asian("億", "萬");
  if (languageCode == "zh-Hans") return Asian("亿", "万");
  if (languageCode == "de") return Western(",", ".");
  return Western(".", ",");
}

ShortNumberFigures ShortNumberFigures::Parse(std::string_view format) {
  ShortNumberFigures figures;
  if (format.empty()) return figures;
  std::vector<std::string_view> parts = Split(format, ',');
  // "4,1" sets both and "4" leaves the decimals to the language. Parts after the second are
  // ignored.
  for (size_t i = 0; i < parts.size() && i < 2; ++i) {
    auto number = ParseInteger<int>(Trim(parts[i]));
    if (!number) {
      throw FormatError(
          fmt::format("Custom short format '{}' is invalid. Expecting SignificantFigures[,MaxDecimalPlaces].", format));
    }
    (i == 0 ? figures.significantFigures : figures.maxDecimalPlaces) = number;
  }
  return figures;
}

NumberFormatter::NumberFormatter(NumberFormatConfig config)
    : config_(std::move(config)), culture_{config_.decimalSeparator, config_.thousandsSeparator} {
  // Shorten divides by these values, so a zero must not get there.
  std::erase_if(config_.numberAbbreviations, [](const auto& abbreviation) { return abbreviation.value < 1; });
}

std::string NumberFormatter::Format(const Decimal& number) const {
  return number == 0 ? number.ToText() : FormatNumber(number, "N0", culture_);
}

std::string NumberFormatter::FormatShort(const Decimal& number, const ShortNumberFigures& figures) const {
  Parts parts = Shorten(number, figures);
  return parts.number + parts.symbol;
}

NumberFormatter::Parts NumberFormatter::Shorten(const Decimal& number, const ShortNumberFigures& figures) const {
  const NumberAbbreviationConfig* largest = nullptr;
  for (const NumberAbbreviationConfig& abbreviation : config_.numberAbbreviations) {
    // The list may be in any order. Negative numbers reach no abbreviation, since each value is at
    // least 1, and so are not shortened.
    if (number >= abbreviation.value && (!largest || abbreviation.value > largest->value)) largest = &abbreviation;
  }
  if (!largest || number < config_.minShortenValue) return {number.ToText(), {}};

  int significantFigures = figures.significantFigures.value_or(config_.significantFigures);
  int decimals = figures.maxDecimalPlaces.value_or(config_.maxDecimalPlaces);
  // This also overrides decimals that a text asks for: with the English format, 1,234 becomes 1k,
  // but 12,345 becomes 12.3k.
  if (number <= config_.minFractionalValue) decimals = 0;
  // At least one figure is kept, since with none the whole amount would be cut to 0.
  Decimal scaled = CutToFigures(number, std::max(significantFigures, 1)) / largest->value;
  decimals = std::clamp(decimals, 0, Decimal::kDigits);
  // Digits are truncated before the pattern sees them, so that it has nothing to round up. Each #
  // drops a trailing zero: 1.50 is written as 1.5.
  return {FormatNumber(scaled.Round(decimals, Rounding::Truncate), "0." + std::string(decimals, '#'), culture_),
          largest->symbol};
}

}  // namespace velkor::config
