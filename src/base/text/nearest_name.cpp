/*
 * Looks for the known name with the fewest differences from an unknown one, and words it as a
 * suggestion. Names that differ too much are passed over, and among equally close ones the first
 * wins.
 */
#include "base/text/nearest_name.h"

#include "base/text/letter_case.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

namespace velkor {
namespace {

/// How many letters to insert, remove, replace or swap with their neighbour, whatever their case.
size_t CountDifferences(std::string_view a, std::string_view b) {
  const auto isSame = [](char x, char y) { return EqualIgnoringCase({&x, 1}, {&y, 1}); };
  // `last[j]` counts the differences between the letters of `a` handled so far and the first j of
  // `b`; `beforeLast` is one letter behind, for swaps.
  std::vector<size_t> beforeLast, last(b.size() + 1), row(b.size() + 1);
  std::iota(last.begin(), last.end(), 0);
  for (size_t i = 1; i <= a.size(); ++i) {
    row[0] = i;
    for (size_t j = 1; j <= b.size(); ++j) {
      row[j] = std::min({last[j] + 1, row[j - 1] + 1, last[j - 1] + !isSame(a[i - 1], b[j - 1])});
      // Two swapped neighbours count once instead of as two replacements: "Blel" is one step from
      // "Bell".
      const bool isSwapped = i > 1 && j > 1 && isSame(a[i - 1], b[j - 2]) && isSame(a[i - 2], b[j - 1]);
      if (isSwapped) row[j] = std::min(row[j], beforeLast[j - 2] + 1);
    }
    beforeLast = last;
    std::swap(last, row);
  }
  return last[b.size()];
}

}  // namespace

std::string SuggestName(std::string_view unknown, const std::vector<std::string_view>& known) {
  std::string_view nearest;
  // Nine letters allow three differences, and up to five letters allow one.
  size_t least = std::max<size_t>(1, unknown.size() / 3) + 1;  // more differences are no misspelling
  for (const std::string_view name : known) {
    // Names can't differ by less than their lengths do, so this skips the costly count without
    // losing a match.
    const size_t lengths = std::max(name.size(), unknown.size()) - std::min(name.size(), unknown.size());
    if (name == unknown || lengths >= least) continue;
    if (const size_t differences = CountDifferences(unknown, name); differences < least) {
      least = differences;
      nearest = name;
    }
  }
  return nearest.empty() ? "" : fmt::format("; did you mean \"{}\"?", nearest);
}

}  // namespace velkor
