#pragma once

#include <filesystem>

namespace velkor::startup {

/// Keeps a second process from using the same profile, where both would create an account and one would lose it. The
/// operating system releases the lock when the process dies.
class ProfileLock {
 public:
  /// Throws a `std::runtime_error` when another process holds it. A profile that can't be written isn't locked.
  explicit ProfileLock(const std::filesystem::path& profile);
  ~ProfileLock();
  ProfileLock(const ProfileLock&) = delete;
  ProfileLock& operator=(const ProfileLock&) = delete;

 private:
  int folder_ = -1;
};

}  // namespace velkor::startup
