#pragma once

#include "base/json/json.h"

#include <filesystem>
#include <map>

namespace velkor::server {

/// JSON files that are read again when they have changed.
class JsonFiles {
 public:
  /// Missing when there is no such file.
  Json Read(const std::filesystem::path& file);

 private:
  struct Known {
    std::filesystem::file_time_type time;
    Json json;
  };
  std::map<std::filesystem::path, Known> known_;
};

}  // namespace velkor::server
