#pragma once

#include "base/json/json.h"

#include <any>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace velkor::server {

/// JSON files and the records that are read from them. They stay as they are until `LookForChanges`; after it, those
/// that have changed are read again.
class JsonFiles {
 public:
  struct File {
    Json json;
    std::any record;  // for whoever reads the file
  };

  /// Null when there is no such file.
  File* Find(const std::filesystem::path& path);
  void LookForChanges() { ++look_; }

 private:
  struct Known : File {
    std::filesystem::file_time_type time;
    uint64_t look = 0;  // the last one that has found it unchanged
  };
  std::map<std::string, Known, std::less<>> known_;  // by path
  uint64_t look_ = 1;
};

}  // namespace velkor::server
