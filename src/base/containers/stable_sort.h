#pragma once

#include <algorithm>
#include <functional>

namespace velkor {

/// Sorts a short list by a key; equal keys keep their order. `std::stable_sort` of libstdc++ 12 raises a deprecation
/// warning under clang.
template <class List, class GetKey>
void StableSortBy(List& list, GetKey getKey) {
  for (auto item = list.begin(); item != list.end(); ++item) {
    const auto place = std::ranges::upper_bound(list.begin(), item, std::invoke(getKey, *item), {}, getKey);
    std::rotate(place, item, item + 1);
  }
}

}  // namespace velkor
