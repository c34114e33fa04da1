#pragma once

#include "base/decimal.h"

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

}  // namespace velkor
