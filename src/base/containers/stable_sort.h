#pragma once

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

namespace velkor {

/// Sorts a list by a key; equal keys keep their order. `std::stable_sort` of libstdc++ 12 raises a deprecation warning
/// under clang.
template <class List, class GetKey>
void StableSortBy(List& list, GetKey getKey) {
  std::vector<size_t> order(std::ranges::size(list));
  for (size_t i = 0; i < order.size(); ++i) order[i] = i;
  std::ranges::sort(order, [&](size_t a, size_t b) {
    decltype(auto) first = std::invoke(getKey, list[a]);
    decltype(auto) second = std::invoke(getKey, list[b]);
    return first < second || (a < b && !(second < first));
  });
  List sorted;
  sorted.reserve(order.size());
  for (const size_t i : order) sorted.push_back(std::move(list[i]));
  list = std::move(sorted);
}

}  // namespace velkor
