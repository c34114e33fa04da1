#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <stdexcept>
#include <string>
#include <string_view>

namespace velkor::soak {

/// The latest actions, requests and errors of a run, for the report of a failure.
class Journal {
 public:
  /// With `echoes`, every entry is also printed at once.
  explicit Journal(bool echoes) : echoes_(echoes) {}

  void Advance(double seconds) { seconds_ += seconds; }
  /// Virtual seconds since the run began.
  double Now() const { return seconds_; }

  void Add(std::string_view text);
  void Print() const;
  /// Adds an entry such as "dialog StoreDialog", and counts it.
  void AddReached(std::string_view kind, std::string_view name);
  const std::map<std::string, int>& Reached() const { return reached_; }
  /// A hash of all entries so far. Two runs with the same seed must have the same.
  uint32_t Fingerprint() const { return fingerprint_; }

 private:
  const bool echoes_;
  double seconds_ = 0;
  uint32_t fingerprint_ = 0;
  std::deque<std::string> entries_;
  std::map<std::string, int> reached_;
};

/// Logged as errors, but none: a quest that waits for the player to join, more videos than a day has, and a video or an
/// offer wall that the player leaves before it opens.
bool IsExpected(std::string_view error);

/// A broken invariant.
class Violation : public std::runtime_error {
  using runtime_error::runtime_error;
};

}  // namespace velkor::soak
