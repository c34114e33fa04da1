/*
 * Caches parsed files by path; one that was found isn't checked on disk again until
 * `LookForChanges` raises `look_`.
 */
#include "server/json_files.h"

#include "base/files.h"

namespace velkor::server {

JsonFiles::File* JsonFiles::Find(const std::filesystem::path& path) {
  const auto found = known_.find(path.native());
  if (found != known_.end() && found->second.look == look_) return &found->second;
  std::error_code error;
  const auto time = last_write_time(path, error);
  if (error) return nullptr;
  if (found == known_.end() || found->second.time != time) {
    const std::optional<std::string> text = ReadFile(path);
    if (!text) return nullptr;
    // Replaces the whole entry, so a record made from the former text goes with it.
    return &(known_[path.native()] = {{Json::Parse(*text), {}}, time, look_});
  }
  found->second.look = look_;
  return &found->second;
}

}  // namespace velkor::server
