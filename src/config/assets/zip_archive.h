#pragma once

#include "base/text/letter_case.h"

#include <cstddef>
#include <cstdint>
#include <filesystem>
#include <istream>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::config {

/// An ordinary zip archive. Of one on the device, only what is asked for comes into memory. Letter case makes no
/// difference in names.
class ZipArchive {
 public:
  // Both throw a `std::runtime_error` when its table of contents can't be read.
  explicit ZipArchive(const std::filesystem::path& file);
  explicit ZipArchive(std::string content);

  /// Empty when there is no such file in it. Throws `std::runtime_error` when that is damaged.
  std::optional<std::string> Read(std::string_view name);

 private:
  explicit ZipArchive(std::unique_ptr<std::istream> bytes);
  struct Entry {
    uint32_t place, packedSize, size, checksum;
    bool isPacked;
  };
  std::string ReadBytes(uint64_t place, size_t size);

  std::unique_ptr<std::istream> bytes_;
  uint64_t size_ = 0;
  std::map<std::string, Entry, LessIgnoringCase> entries_;
};

/// The checksum that zip archives use.
uint32_t Crc32(std::string_view bytes);

}  // namespace velkor::config
