#pragma once

#include <algorithm>
#include <string_view>

namespace velkor {

enum class LetterCase { Exact, Ignored };

/// Only A to Z have two cases here: for keys and names, not for what players read.
constexpr char ToLower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + ('a' - 'A')) : c; }

constexpr bool EqualIgnoringCase(std::string_view a, std::string_view b) {
  return std::ranges::equal(a, b, {}, ToLower, ToLower);
}

/// Orders the keys of a map.
struct LessIgnoringCase {
  using is_transparent = void;
  constexpr bool operator()(std::string_view a, std::string_view b) const {
    return std::ranges::lexicographical_compare(a, b, {}, ToLower, ToLower);
  }
};

}  // namespace velkor
