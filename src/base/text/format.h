#pragma once

#include "base/decimal.h"
#include "base/format_error.h"
#include "base/time/date_time.h"

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace velkor {

/// A value to be written into a text. `std::monostate` is written as nothing.
struct FormatArgument : std::variant<std::monostate, bool, int64_t, double, Decimal, std::string, DateTime, TimeSpan> {
  using variant::variant;
  FormatArgument(std::string_view text) : variant(std::string(text)) {}  // NOLINT: all of these are values
  FormatArgument(float value);                                           // NOLINT
};

/// The arguments of one call, `{amount, "chips"}` or any array of them. It owns nothing, so it fits parameters only.
struct FormatArguments : std::span<const FormatArgument> {
  using span::span;
  FormatArguments(std::initializer_list<FormatArgument> arguments) : span(arguments.begin(), arguments.size()) {}
};

/// The value in English: "2.50", "True". The format is one of `FormatNumber` or `DateTime::ToText`; texts and yes-or-no
/// values ignore it.
std::string FormatValue(const FormatArgument& value, std::string_view format = {});

/// Writes one item, `format` being what follows its colon.
using ItemFormatter = std::function<std::string(const FormatArgument& value, std::string_view format)>;

/// `Format("{0:N0} of {1}", {won, total})`. An item is an index, perhaps a width ("{0,5}", "{0,-5}" to the left) and a
/// format; doubled braces are braces. Throws `FormatError`.
std::string Format(std::string_view text, FormatArguments arguments, const ItemFormatter& item = FormatValue);

}  // namespace velkor
