/*
 * Makes 2000 random edits to two ordered maps, one keyed by text and one by number, and to a plain
 * vector of pairs that shows the expected entries in order of insertion.
 */
#include "base/containers/ordered_map.h"

#include <gtest/gtest.h>

#include <random>

namespace velkor {
namespace {

TEST(OrderedMap, FindsEntriesAndKeepsTheirOrder) {
  std::mt19937 random(7);
  OrderedMap<std::string, int> map;
  OrderedMap<int, int> numbers;
  std::vector<std::pair<std::string, int>> expected;
  for (int step = 0; step < 2000; ++step) {
    // Multiples of 1024 share their low ten bits, which is hard on a table that picks buckets by
    // those bits. Only 100 keys exist, so they soon repeat.
    const int number = static_cast<int>(random() % 100) * 1024;
    const std::string key = std::to_string(number);
    const auto found = std::ranges::find(expected, key, &std::pair<std::string, int>::first);
    ASSERT_EQ(map.Contains(key), found != expected.end());
    // Grows first, then shrinks.
    if (random() % 2000 < static_cast<unsigned>(step)) {
      // The chance of a removal is `step` in 2000: none at first, half at step 1000.
      ASSERT_EQ(map.Remove(key), found != expected.end());
      numbers.Remove(number);
      if (found != expected.end()) expected.erase(found);
    } else {
      map[key] = numbers[number] = step;
      // Overwriting keeps an entry's place.
      found == expected.end() ? void(expected.emplace_back(key, step)) : void(found->second = step);
    }
    ASSERT_TRUE(std::ranges::equal(map, expected));
    for (const auto& [name, value] : expected) {
      ASSERT_EQ(map.At(name), value);
      ASSERT_EQ(numbers.At(std::stoi(name)), value);
    }
  }
}

}  // namespace
}  // namespace velkor
