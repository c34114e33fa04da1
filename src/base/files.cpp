/*
 * Reads files whole, replaces them by way of a temporary neighbour, checks names and finds the
 * data folder of a profile. WriteFile makes the folders, fills the neighbour, flushes it and
 * renames it over the target, in that order; until the rename the target is untouched. Failed
 * system calls are reported from `errno`.
 */
#include "base/files.h"

#include "base/limits.h"
#include "base/text/text.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cerrno>
#include <cstdlib>
#include <system_error>

namespace velkor {

namespace {

// Takes the reason from `errno`, so no other system call may come between the failure and this.
[[noreturn]] void Fail(const char* what, const std::filesystem::path& file) {
  throw std::system_error(errno, std::generic_category(), fmt::format("Can't {} {}", what, file.string()));
}

// Closes its number exactly once. A copy would close it a second time, when the number may already
// belong to another file.
class FileDescriptor {
 public:
  explicit FileDescriptor(int number) : number_(number) {}
  FileDescriptor(const FileDescriptor&) = delete;
  FileDescriptor& operator=(const FileDescriptor&) = delete;
  ~FileDescriptor() {
    if (number_ >= 0) close(number_);
  }
  operator int() const { return number_; }  // NOLINT: system calls take it as it is

 private:
  int number_;
};

/// The new content, beside the file it will replace. Removed again unless it got there.
class Replacement {
 public:
  // The temporary file lies in the target's folder because `rename` can't cross file systems.
  explicit Replacement(const std::filesystem::path& target)
      : target_(target), path_(target.string() + ".XXXXXX"), file_(mkostemp(path_.data(), O_CLOEXEC)) {
    if (file_ < 0) Fail("write beside", target);
  }
  ~Replacement() {
    if (!done_) unlink(path_.c_str());
  }

  void Write(std::string_view content) {
    // `write` may take only part of the content, and a signal may interrupt it; the loop goes on
    // with what is left.
    while (!content.empty()) {
      ssize_t count = write(file_, content.data(), content.size());
      if (count >= 0) {
        content.remove_prefix(static_cast<size_t>(count));
      } else if (errno != EINTR) {
        Fail("write", path_);
      }
    }
  }
  void MoveToTarget() {
    // Without this the new name can reach the disk before the content does.
    if (fsync(file_) != 0) Fail("write", path_);
    if (rename(path_.c_str(), target_.c_str()) != 0) Fail("replace", target_);
    done_ = true;
  }

 private:
  // Only a reference: the caller's path must outlive this object.
  const std::filesystem::path& target_;
  // Must stay declared before `file_`: members are initialized in this order, and `mkostemp`
  // writes the name it chose into this string.
  std::string path_;
  FileDescriptor file_;
  bool done_ = false;
};

// Tries the deepest folder first and climbs only on ENOENT. For a/b/c where only a exists, c
// fails, the recursion makes a/b, and the second try makes c. EEXIST is fine both times, since
// another process may be faster. A bare file name has an empty parent and needs nothing.
void MakeFolder(const std::filesystem::path& folder) {
  if (folder.empty() || mkdir(folder.c_str(), 0700) == 0 || errno == EEXIST) return;
  if (errno != ENOENT) Fail("make the folder", folder);
  MakeFolder(folder.parent_path());
  if (mkdir(folder.c_str(), 0700) != 0 && errno != EEXIST) Fail("make the folder", folder);
}

}  // namespace

std::optional<std::string> ReadFile(const std::filesystem::path& file) {
  FileDescriptor source(open(file.c_str(), O_RDONLY | O_CLOEXEC));
  if (source < 0) {
    if (errno == ENOENT) return std::nullopt;
    Fail("read", file);
  }
  struct stat status{};
  if (fstat(source, &status) != 0) Fail("read", file);
  if (static_cast<size_t>(status.st_size) > limits::kFile) {
    // No system call failed here, so the reason that Fail reports is set by hand.
    errno = EFBIG;
    Fail("read", file);
  }
  std::string content;
  content.resize(static_cast<size_t>(status.st_size) + 1);  // one more, so that the end shows without another round
  size_t size = 0;
  while (true) {
    ssize_t count = read(source, content.data() + size, content.size() - size);
    if (count == 0) break;
    if (count > 0) {
      size += static_cast<size_t>(count);
      // Reached when the file has more content than `fstat` reported, for instance because it is
      // growing.
      if (size == content.size()) content.resize(size * 2);
    } else if (errno != EINTR) {
      Fail("read", file);
    }
  }
  content.resize(size);
  return content;
}

void WriteFile(const std::filesystem::path& file, std::string_view content) {
  MakeFolder(file.parent_path());
  Replacement replacement(file);
  replacement.Write(content);
  replacement.MoveToTarget();
}

bool IsPlainFileName(std::string_view name) {
  // The length 4 makes the zero byte part of the forbidden set; without it the set would end
  // before that byte.
  return !name.empty() && name != "." && name != ".." &&
         name.find_first_of(std::string_view("/\\:\0", 4)) == std::string_view::npos;
}

bool IsPlainPath(std::string_view path) { return std::ranges::all_of(Split(path, '/'), IsPlainFileName); }

std::filesystem::path DataFolder(std::string_view profile) {
  if (!IsPlainFileName(profile)) throw std::invalid_argument(fmt::format("\"{}\" can't name a profile", profile));
  std::filesystem::path folder;
  // A relative XDG_DATA_HOME is passed over as if it were unset.
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data == '/') {
    folder = data;
  } else if (const char* home = std::getenv("HOME"); home && *home) {
    folder = std::filesystem::path(home) / ".local" / "share";
  } else {
    throw std::runtime_error("No place for the player's data: neither XDG_DATA_HOME nor HOME is set");
  }
  return folder / "velkor" / profile;
}

}  // namespace velkor
