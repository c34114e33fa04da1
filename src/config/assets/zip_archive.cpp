/*
 * Reads zip archives from a file or from memory through one stream. The constructor finds the end
 * record, follows it to the table of contents and indexes the entries by name; `Read` then fetches
 * and checks a single file. Every access goes through `ReadBytes`, which compares the range with
 * the archive's size before it allocates memory.
 */
#include "config/assets/zip_archive.h"

#include "base/limits.h"

#include <zlib.h>

#include <bit>
#include <cstring>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace velkor::config {

namespace {

static_assert(std::endian::native == std::endian::little, "as the numbers in archives are");

// The parts of an archive, whose names are those of its format.
constexpr std::string_view kEndOfTable("PK\5\6", 4), kTableEntry("PK\1\2", 4), kFileHeader("PK\3\4", 4);
// The sizes cover the fixed part of each record; names, extra fields and comments follow it. A
// comment's length is a 16-bit number, hence the limit.
constexpr size_t kEndOfTableSize = 22, kTableEntrySize = 46, kFileHeaderSize = 30, kLongestComment = 0xFFFF;
constexpr uint16_t kStored = 0, kDeflated = 8;

// Copies the bytes because numbers in an archive needn't be aligned. The caller has to make sure
// that the whole number lies within the bytes.
template <class T>
T NumberAt(std::string_view bytes, size_t place) {
  T number;
  std::memcpy(&number, &bytes[place], sizeof number);
  return number;
}

[[noreturn]] void Fail(std::string_view what) { throw std::runtime_error(fmt::format("The archive {}.", what)); }

std::string Unpack(const std::string& packed, size_t size) {
  constexpr size_t kBestRatio = 1032;  // of this method: a larger size isn't true, and might not fit into memory
  // For 10 packed bytes, a size of 11351 still passes, as the division gives 10, and 11352 fails.
  // Dividing avoids an overflow.
  if (size / kBestRatio > packed.size()) Fail("is damaged");
  if (size > limits::kFile) Fail("has a file that is too large");
  std::string content(size, '\0');
  z_stream stream{};
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
  stream.avail_in = static_cast<uInt>(packed.size());
  stream.next_out = reinterpret_cast<Bytef*>(content.data());
  stream.avail_out = static_cast<uInt>(size);
  // Negative window bits select raw deflate data, without the zlib header and trailer, as zip
  // archives store it.
  if (inflateInit2(&stream, -MAX_WBITS) != Z_OK) throw std::bad_alloc();
  const int result = inflate(&stream, Z_FINISH);
  inflateEnd(&stream);
  // The data must end exactly where the table says. Longer data doesn't reach the stream's end
  // within the buffer, and shorter data leaves the total too small.
  if (result != Z_STREAM_END || stream.total_out != size) Fail("is damaged");
  return content;
}

}  // namespace

uint32_t Crc32(std::string_view bytes) {
  return static_cast<uint32_t>(crc32_z(0, reinterpret_cast<const Bytef*>(bytes.data()), bytes.size()));
}

ZipArchive::ZipArchive(const std::filesystem::path& file)
    : ZipArchive(std::make_unique<std::ifstream>(file, std::ios::binary)) {}

ZipArchive::ZipArchive(std::string content) : ZipArchive(std::make_unique<std::istringstream>(std::move(content))) {}

ZipArchive::ZipArchive(std::unique_ptr<std::istream> bytes) : bytes_(std::move(bytes)) {
  // A file that couldn't be opened shows up here, because seeking fails on its stream.
  if (!bytes_->seekg(0, std::ios::end)) Fail("can't be opened");
  size_ = static_cast<uint64_t>(bytes_->tellg());

  // The end record sits before a comment of unknown length, so up to 22 + 65535 = 65557 bytes are
  // searched, from the back.
  const size_t tailSize = std::min<uint64_t>(size_, kEndOfTableSize + kLongestComment);
  const std::string tail = ReadBytes(size_ - tailSize, tailSize);
  const size_t end = tail.rfind(kEndOfTable);
  if (end == tail.npos || end + kEndOfTableSize > tail.size()) Fail("is no zip archive, or a part of one");
  // The end record holds the table's size at 12 and its place at 16.
  const std::string table = ReadBytes(NumberAt<uint32_t>(tail, end + 16), NumberAt<uint32_t>(tail, end + 12));

  for (size_t at = 0; at + kTableEntrySize <= table.size();) {
    const auto nameSize = NumberAt<uint16_t>(table, at + 28);
    const auto method = NumberAt<uint16_t>(table, at + 10);
    if (!table.substr(at, 4).starts_with(kTableEntry) || at + kTableEntrySize + nameSize > table.size() ||
        (method != kStored && method != kDeflated)) {
      Fail("has a table of contents that can't be read");
    }
    // Names that differ only in letter case share one entry, and the later one in the table wins.
    entries_[table.substr(at + kTableEntrySize, nameSize)] = {
        NumberAt<uint32_t>(table, at + 42), NumberAt<uint32_t>(table, at + 20), NumberAt<uint32_t>(table, at + 24),
        NumberAt<uint32_t>(table, at + 16), method == kDeflated};
    // Steps over the name, extra field and comment: with a name of 9 bytes and neither of the
    // others, the next entry is 55 bytes on.
    at += kTableEntrySize + nameSize + NumberAt<uint16_t>(table, at + 30) + NumberAt<uint16_t>(table, at + 32);
  }
}

std::optional<std::string> ZipArchive::Read(std::string_view name) {
  const auto found = entries_.find(name);
  if (found == entries_.end()) return std::nullopt;
  const Entry& entry = found->second;
  const std::string header = ReadBytes(entry.place, kFileHeaderSize);
  if (!header.starts_with(kFileHeader)) Fail("is damaged");
  // The lengths come from the file's own header, as its extra field may differ from the table's. A
  // header at 100 with a name of 9 and an extra field of 28 puts the content at 167.
  const uint64_t place =
      entry.place + kFileHeaderSize + NumberAt<uint16_t>(header, 26) + NumberAt<uint16_t>(header, 28);
  std::string content = ReadBytes(place, entry.packedSize);
  if (entry.isPacked) content = Unpack(content, entry.size);
  // Also covers stored files, which skip `Unpack` and its check of the size.
  if (content.size() != entry.size || Crc32(content) != entry.checksum) Fail("is damaged");
  return content;
}

std::string ZipArchive::ReadBytes(uint64_t place, size_t size) {
  // Places come from 32-bit numbers or from the archive's size, so this 64-bit sum doesn't wrap.
  if (place + size > size_) Fail("is cut short");
  if (size > limits::kFile) Fail("has a file that is too large");
  std::string bytes(size, '\0');
  // Moves the one stream that all reads share, so two reads must not run at the same time.
  bytes_->seekg(static_cast<std::streamoff>(place));
  if (!bytes_->read(bytes.data(), static_cast<std::streamsize>(size))) Fail("can't be read");
  return bytes;
}

}  // namespace velkor::config
