#pragma once

#include <chrono>
#include <thread>

namespace velkor {

/// Whether the condition comes true, for waits on other threads. A slow machine may take its time: the limit only ends
/// a hang.
template <class Condition>
bool HappensSoon(Condition condition) {
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::minutes(5);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > deadline) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

}  // namespace velkor
