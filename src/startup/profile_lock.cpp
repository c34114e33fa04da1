/*
 * Holds an exclusive `flock` on the profile folder for as long as the object lives, creating the
 * folder first if needed.
 */
#include "startup/profile_lock.h"

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>

namespace velkor::startup {

ProfileLock::ProfileLock(const std::filesystem::path& profile) {
  std::error_code ignored;
  std::filesystem::create_directories(profile.parent_path(), ignored);
  mkdir(profile.c_str(), S_IRWXU);
  folder_ = open(profile.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  if (folder_ < 0 || flock(folder_, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;
  // The destructor doesn't run for a constructor that throws, so the descriptor is closed here.
  close(folder_);
  throw std::runtime_error(
      fmt::format("The game is already running with the profile {}. Close it, or choose another with --profile.",
                  profile.string()));
}

ProfileLock::~ProfileLock() {
  if (folder_ >= 0) close(folder_);
}

}  // namespace velkor::startup
