/*
 * Builds the table that translates between an enumeration's values and names, and searches it in
 * declared order.
 */
#include "base/reflect/enum_names.h"

#include <algorithm>
#include <charconv>

namespace velkor::detail {

// The names are views into the given text, which must outlive the table. The entry count serves as
// the index: for "Unknown, Apple", Unknown gets `valueAt(0)` and Apple `valueAt(1)`.
EnumTable::EnumTable(std::string_view names, int64_t (*valueAt)(size_t index)) {
  constexpr std::string_view kBetween = ", ";
  while (!names.empty()) {
    const size_t end = std::min(names.find_first_of(kBetween), names.size());
    entries_.push_back({names.substr(0, end), valueAt(entries_.size())});
    names.remove_prefix(std::min(names.find_first_not_of(kBetween, end), names.size()));
  }
}

std::string_view EnumTable::NameOf(int64_t value) const {
  const auto found = std::ranges::find(entries_, value, &Entry::value);
  return found == entries_.end() ? std::string_view() : found->name;
}

std::optional<int64_t> EnumTable::Parse(std::string_view text, LetterCase letterCase) const {
  auto found = std::ranges::find(entries_, text, &Entry::name);
  // The exact search goes first, so names that differ only in case remain distinguishable.
  if (found == entries_.end() && letterCase == LetterCase::Ignored) {
    found = std::ranges::find_if(entries_, [&](const Entry& entry) { return EqualIgnoringCase(entry.name, text); });
  }
  if (found != entries_.end()) return found->value;

  int64_t number = 0;
  const auto [end, error] = std::from_chars(text.begin(), text.end(), number);
  // The whole text must be a number that fits: "4" passes, "4x" doesn't.
  if (error == std::errc() && end == text.end()) return number;
  return std::nullopt;
}

}  // namespace velkor::detail
