#pragma once

#include <cstddef>
#include <cstdint>
#include <random>
#include <stdexcept>

namespace velkor {

/// Random numbers for presentation. What they win is drawn by the server.
class Random {
 public:
  Random();
  /// From now on, default-constructed generators take their seeds from this one, so that a whole run can be repeated.
  static void SeedAll(uint32_t seed);
  /// Draws the same every time, for tests.
  explicit Random(uint32_t seed) : engine_(seed) {}

  /// From `low` to `high`, both possible.
  int Between(int low, int high) { return std::uniform_int_distribution<int>(low, high)(engine_); }
  /// From `low` up to, but not reaching `high`.
  float Between(float low, float high) {
    // The standard's distribution computes two logarithms for each number.
    return low + (high - low) * static_cast<float>(engine_() >> 8) * 0x1p-24f;
  }
  /// One of the list, which must not be empty.
  template <class List>
  auto& Pick(List& list) {
    if (list.empty()) throw std::out_of_range("Nothing to pick from an empty list.");
    return list[std::uniform_int_distribution<size_t>(0, list.size() - 1)(engine_)];
  }

 private:
  std::mt19937 engine_;
};

}  // namespace velkor
