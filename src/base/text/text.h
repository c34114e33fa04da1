#pragma once

#include "base/containers/ordered_map.h"

#include <charconv>
#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

/// The parts between the separators, empty ones included: always at least one.
std::vector<std::string_view> Split(std::string_view text, char separator);

/// Without blanks, tabs and line ends at both ends.
std::string_view Trim(std::string_view text);

/// A to Z only: see `ToLower`.
std::string InLowerCase(std::string text);

/// The whole text as a number, perhaps with a sign; empty for anything else and for what the type can't hold.
template <std::integral T>
std::optional<T> ParseInteger(std::string_view text) {
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  T value{};
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

/// "page?a=1&b" gives a = "1" and b = "". Percent signs are left as they are; of two equal keys the last counts.
OrderedMap<std::string, std::string> ParseQueryString(std::string_view text);

bool IsValidEmail(std::string_view text);

}  // namespace velkor
