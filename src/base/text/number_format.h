#pragma once

#include "base/decimal.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace velkor {

/// How a language punctuates numbers. English unless given, whatever the device's language.
struct NumberCulture {
  std::string decimalSeparator = ".";
  std::string groupSeparator = ",";
};

/// "1,234,568", or as another format says: N and F with a count of decimals (2 unless given), P for percent, D and X
/// for whole numbers with their least count of digits, G for the plain text, or a pattern of digits such as "#,##0.00".
/// Halves are rounded away from zero. Throws `FormatError`.
std::string FormatNumber(const Decimal& value, std::string_view format = "N0", const NumberCulture& culture = {});

/// A number as people write it: blanks around it and commas between the thousands are allowed.
std::optional<Decimal> ParseNumber(std::string_view text);

/// 12345 in 5 characters is "12.3K": cut off, not rounded. Numbers below 1000 stay whole; from 10^18 on the text is
/// empty.
std::string FormatNumberToCharacters(int64_t number, int characters);

}  // namespace velkor
