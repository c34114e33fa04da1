#pragma once

#include <chrono>
#include <thread>

namespace velkor {

/// Whether the condition comes true within half a minute of real time, for waits on other threads.
template <class Condition>
bool HappensSoon(Condition condition) {
  const auto deadline = std::chrono::steady_clock::now() + std::chrono::seconds(30);
  while (!condition()) {
    if (std::chrono::steady_clock::now() > deadline) return false;
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  return true;
}

}  // namespace velkor
