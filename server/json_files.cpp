#include "server/json_files.h"

#include "base/files.h"

namespace velkor::server {

Json JsonFiles::Read(const std::filesystem::path& file) {
  std::error_code error;
  const auto time = last_write_time(file, error);
  if (error) return {};
  Known& known = known_[file];
  if (known.time != time) {
    const std::optional<std::string> text = ReadFile(file);
    known = {time, text ? Json::Parse(*text) : Json()};
  }
  return known.json;
}

}  // namespace velkor::server
