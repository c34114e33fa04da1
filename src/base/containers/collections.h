#pragma once

#include <algorithm>
#include <ranges>
#include <utility>

namespace velkor {

template <std::ranges::range Range, class T>
bool Contains(const Range& range, const T& value) {
  return std::ranges::find(range, value) != std::ranges::end(range);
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
