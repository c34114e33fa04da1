#pragma once

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

namespace velkor {

template <std::ranges::range Range, class T>
bool Contains(const Range& range, const T& value) {
  return std::ranges::find(range, value) != std::ranges::end(range);
}

/// Null if there is none.
template <std::ranges::range Range, class Predicate>
auto* FindIf(Range& range, Predicate predicate) {
  const auto found = std::ranges::find_if(range, predicate);
  return found == std::ranges::end(range) ? nullptr : &*found;
}

/// The first element whose member has that value, or null: `FindBy(cards, id, &Card::id)`.
template <std::ranges::range Range, class T, class Projection>
auto* FindBy(Range& range, const T& value, Projection projection) {
  return FindIf(range, [&](const auto& element) { return std::invoke(projection, element) == value; });
}

/// Appends the value unless the list has it already; answers whether it did.
template <class List>
bool AddDistinct(List& list, typename List::value_type value) {
  if (Contains(list, value)) return false;
  list.push_back(std::move(value));
  return true;
}

/// Appends each value that the list doesn't hold yet; answers whether none was left out.
template <class List, std::ranges::range Values>
bool AddRangeDistinct(List& list, const Values& values) {
  bool all = true;
  for (const auto& value : values) all &= AddDistinct(list, value);
  return all;
}

}  // namespace velkor
