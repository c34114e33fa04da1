/*
 * Writes a ZIP archive in memory, with the files stored uncompressed. One pass over the files
 * fills two strings: the archive with a header and the content of each, and the table with the
 * directory entries, which goes behind the last file and before the end record.
 */
#pragma once

#include "config/assets/zip_archive.h"

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace velkor::config {

/// An archive of these files, as they are.
inline std::string MakeZip(const std::map<std::string, std::string>& files) {
  std::string archive, table;
  // Each number is written as wide as its type, so changing the type of a variable passed here
  // changes the format.
  const auto add = [](std::string& to, std::string_view signature, auto... numbers) {
    to += signature;
    (to.append(reinterpret_cast<const char*>(&numbers), sizeof numbers), ...);
  };
  constexpr uint16_t kNone = 0, kVersion = 20;
  for (const auto& [name, content] : files) {
    // Taken before the header is appended, as the directory must point to its start. After a first
    // file "a" of 3 bytes, the second is at 30 + 1 + 3 = 34.
    const auto place = static_cast<uint32_t>(archive.size()), size = static_cast<uint32_t>(content.size());
    const uint32_t date = 0, checksum = Crc32(content);
    const auto nameSize = static_cast<uint16_t>(name.size());
    add(archive, "PK\3\4", kVersion, kNone, kNone, date, checksum, size, size, nameSize, kNone);
    archive += name + content;
    // The second `date` only serves as a zero of 32 bits, for the external attributes.
    add(table, "PK\1\2", kVersion, kVersion, kNone, kNone, date, checksum, size, size, nameSize, kNone, kNone, kNone,
        kNone, date, place);
    table += name;
  }
  const auto count = static_cast<uint16_t>(files.size());
  const auto place = static_cast<uint32_t>(archive.size()), size = static_cast<uint32_t>(table.size());
  archive += table;
  add(archive, "PK\5\6", kNone, kNone, count, count, size, place, kNone);
  return archive;
}

}  // namespace velkor::config
