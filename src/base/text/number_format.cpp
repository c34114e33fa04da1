/*
 * Writes decimals as text under a format, reads them back and shortens large ones. A format is
 * either a letter with an optional count or a pattern; apart from hexadecimal, both are turned
 * into `Digits`, and `Write` alone does the rounding, padding and grouping. `FormatNumber` reports
 * a `DecimalError` from any of these steps as a `FormatError`, so its callers have one kind of
 * error to handle.
 */
#include "base/text/number_format.h"

#include "base/format_error.h"
#include "base/text/text.h"

#include <fmt/format.h>

namespace velkor {

namespace {

constexpr int kNotGiven = -1;

/// What a format asks of the digits.
struct Digits {
  int leastWhole = 1;
  // The number is rounded to `mostFraction` decimals, then loses trailing zeros down to
  // `leastFraction`.
  int leastFraction = 0, mostFraction = 0;
  bool grouped = false, percent = false;
  // Views into the format, which has to outlive them.
  std::string_view before = {}, after = {};  // texts around the number
};

std::string Write(const Decimal& value, const Digits& digits, const NumberCulture& culture) {
  // Percent is applied before rounding: 0.125 with "P0" becomes 12.5 and then 13%.
  Decimal rounded = (digits.percent ? value * 100 : value).Round(digits.mostFraction, Rounding::HalfAwayFromZero);
  std::string whole = rounded.Abs().ToText();
  std::string fraction;
  if (size_t point = whole.find('.'); point != std::string::npos) {
    fraction = whole.substr(point + 1);
    whole.resize(point);
  }
  while (static_cast<int>(fraction.size()) > digits.leastFraction && fraction.back() == '0') fraction.pop_back();
  if (static_cast<int>(fraction.size()) < digits.leastFraction) fraction.resize(digits.leastFraction, '0');
  // A lone zero is no digit of its own, so `leastWhole` decides whether it shows: 0.5 is ".5"
  // under "#.0" and "0.5" under "0.0".
  if (whole == "0") whole.clear();
  if (static_cast<int>(whole.size()) < digits.leastWhole) whole.insert(0, digits.leastWhole - whole.size(), '0');

  // The minus goes before the leading text: -5 under "$#,##0" is "-$5".
  std::string out = rounded.Sign() < 0 ? "-" : "";
  out += digits.before;
  for (size_t i = 0; i < whole.size(); ++i) {
    // A separator goes wherever the digits still to come are a multiple of three: 12345 gets it
    // before the 3.
    if (digits.grouped && i && (whole.size() - i) % 3 == 0) out += culture.groupSeparator;
    out += whole[i];
  }
  if (!fraction.empty()) out += culture.decimalSeparator + fraction;
  out += digits.after;
  return out;
}

/// "#,##0.00" between texts.
Digits ReadPattern(std::string_view pattern) {
  auto malformed = [&] { return FormatError(fmt::format("The number format '{}' is malformed.", pattern)); };
  constexpr std::string_view kPlaceholders = "0#,.";
  size_t begin = pattern.find_first_of(kPlaceholders);
  if (begin == std::string_view::npos) throw malformed();
  size_t end = std::min(pattern.find_first_not_of(kPlaceholders, begin), pattern.size());
  Digits digits{.leastWhole = 0, .before = pattern.substr(0, begin), .after = pattern.substr(end)};
  // The placeholders have to form one run. Points and commas may follow in the text behind it, but
  // further digits may not.
  if (digits.after.find_first_of("0#;") != std::string_view::npos) throw malformed();
  // The sign counts on either side and stays in the text around the number, so `Write` only has to
  // multiply.
  digits.percent = pattern.find('%') != std::string::npos;

  bool fraction = false;
  for (char c : pattern.substr(begin, end - begin)) {
    if (c == '.') {
      if (std::exchange(fraction, true)) throw malformed();
    } else if (c == ',') {
      if (fraction) throw malformed();
      digits.grouped = true;
    } else if (fraction) {
      ++digits.mostFraction;
      // A zero also makes the places before it required: "0.0##" asks for one to three decimals,
      // "0.#0" for exactly two.
      if (c == '0') digits.leastFraction = digits.mostFraction;
    } else if (c == '0' || digits.leastWhole) {
      ++digits.leastWhole;
    }
  }
  return digits;
}

/// The count behind a standard format's letter; empty when the format is a pattern.
std::optional<int> ReadPrecision(std::string_view format) {
  // A letter and at most two digits make a standard format. So "x0" is hexadecimal, while "x 0" is
  // a pattern with text in front.
  if (format.empty() || format.size() > 3 || !std::isalpha(static_cast<unsigned char>(format[0]))) return std::nullopt;
  int precision = format.size() == 1 ? kNotGiven : 0;
  for (char c : format.substr(1)) {
    if (c < '0' || c > '9') return std::nullopt;
    precision = precision * 10 + (c - '0');
  }
  return precision;
}

std::string WriteHexadecimal(const Decimal& value, int leastDigits, bool upperCase) {
  // A negative number reads as its 64 bits.
  uint64_t bits = value.Sign() < 0 ? static_cast<uint64_t>(value.ToInteger<int64_t>()) : value.ToInteger<uint64_t>();
  return upperCase ? fmt::format("{:0{}X}", bits, leastDigits) : fmt::format("{:0{}x}", bits, leastDigits);
}

}  // namespace

// The try block spans the whole function, and its handler can still name the parameters in the
// message.
std::string FormatNumber(const Decimal& value, std::string_view format, const NumberCulture& culture) try {
  auto precision = ReadPrecision(format);
  if (!precision) return Write(value, format.empty() ? Digits{} : ReadPattern(format), culture);
  int decimals = *precision == kNotGiven ? 2 : *precision;
  // `kNotGiven` is below 1, so a bare "D" asks for one digit, while "D5" writes 42 as 00042.
  int leastWhole = std::max(*precision, 1);
  switch (format[0]) {
    case 'N':
    case 'n':
      return Write(value, {.leastFraction = decimals, .mostFraction = decimals, .grouped = true}, culture);
    case 'F':
    case 'f':
      return Write(value, {.leastFraction = decimals, .mostFraction = decimals}, culture);
    case 'P':
    case 'p':
      return Write(
          value, {.leastFraction = decimals, .mostFraction = decimals, .grouped = true, .percent = true, .after = "%"},
          culture);
    case 'G':
    case 'g':
      // A count behind the G has no effect; the value's own scale sets the decimals.
      return Write(value, {.leastFraction = value.Scale(), .mostFraction = value.Scale()}, culture);
    case 'D':
    case 'd':
    case 'X':
    case 'x':
      if (value != value.Truncate()) {
        throw FormatError(fmt::format("The format '{}' is for whole numbers, not for {}.", format, value));
      }
      if (format[0] == 'D' || format[0] == 'd') return Write(value, {.leastWhole = leastWhole}, culture);
      return WriteHexadecimal(value, leastWhole, format[0] == 'X');
    default:
      throw FormatError(fmt::format("'{}' is no number format.", format));
  }
} catch (const DecimalError&) {
  throw FormatError(fmt::format("The format '{}' has no room for {}.", format, value));
}

std::optional<Decimal> ParseNumber(std::string_view text) {
  std::string digits(Trim(text));
  std::string::iterator point = std::ranges::find(digits, '.');
  // Only commas before the point go, or all of them when there is no point; their places aren't
  // checked. "1,234.5" is parsed as "1234.5".
  digits.erase(std::remove(digits.begin(), point, ','), point);
  return Decimal::Parse(digits);
}

std::string FormatNumberToCharacters(int64_t number, int characters) {
  if (number < 1000) return fmt::to_string(number);
  int scale = 0;
  for (char suffix : {'K', 'M', 'B', 'T', 'Q'}) {
    scale += 3;
    Decimal shortened = Decimal::FromUnits(number, scale);
    if (shortened >= 1000) continue;
    int whole = static_cast<int>(shortened.Truncate().ToText().size());
    // Two characters are kept for the point and the suffix. The whole part is never cut, so 123456
    // in 2 characters is still "123K".
    int decimals = std::max(characters - whole - 2, 0);
    std::string text = shortened.Round(decimals, Rounding::Truncate).ToText();
    // There are no more than `scale` real decimals, so zeros fill the rest: 1234 in 8 characters
    // is "1.23400K".
    if (decimals > scale) text.append(decimals - scale, '0');
    return text + suffix;
  }
  return {};
}

}  // namespace velkor
