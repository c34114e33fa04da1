#include "engine/audio/vorbis_codebooks.h"

#include "base/limits.h"

#include <ogg/ogg.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cstring>
#include <vector>

namespace velkor::detail {
namespace {

/// Whether there is a page but the first that begins a stream.
bool HasSeveralStreams(std::string_view file) {
  constexpr std::string_view kPage("OggS\0", 5);
  constexpr int kBeginsStream = 2;
  for (size_t at = file.find(kPage, 1); at < file.size() - kPage.size(); at = file.find(kPage, at + 1)) {
    if (file[at + kPage.size()] & kBeginsStream) return true;
  }
  return false;
}

/// The packets of a stream, one after the other.
class PacketReader {
 public:
  explicit PacketReader(std::string_view file) : file_(file) { ogg_sync_init(&pages_); }
  PacketReader(const PacketReader&) = delete;
  PacketReader& operator=(const PacketReader&) = delete;
  ~PacketReader() {
    ogg_stream_clear(&stream_);
    ogg_sync_clear(&pages_);
  }

  /// Valid until the next call.
  bool ReadNext(ogg_packet& packet) {
    while (ogg_stream_packetout(&stream_, &packet) != 1) {
      ogg_page page;
      while (ogg_sync_pageout(&pages_, &page) != 1) {
        if (file_.empty()) return false;
        ReadBlock();
      }
      if (!stream_.body_data) ogg_stream_init(&stream_, ogg_page_serialno(&page));
      ogg_stream_pagein(&stream_, &page);
    }
    return true;
  }

 private:
  void ReadBlock() {
    constexpr size_t kBlock = 4096;
    const std::string_view block = file_.substr(0, kBlock);
    std::memcpy(ogg_sync_buffer(&pages_, kBlock), block.data(), block.size());
    ogg_sync_wrote(&pages_, static_cast<long>(block.size()));
    file_.remove_prefix(block.size());
  }

  std::string_view file_;
  ogg_sync_state pages_{};
  ogg_stream_state stream_{};
};

/// How many vectors of that many dimensions can be made of a list of numbers, so that each has an entry.
long CountNumbers(long entries, long dimensions) {
  const auto fits = [&](long numbers) {
    long vectors = 1;
    for (long i = 0; i < dimensions && vectors <= entries; ++i) vectors *= numbers;
    return vectors <= entries;
  };
  long numbers = 1;
  while (fits(numbers + 1)) ++numbers;
  return numbers;
}

constexpr long kTooMuch = limits::kVorbisCodebooks + 1;

// These read past the parts of the setup header, whose format Vorbis I defines.

/// Answers how many numbers the codebook has, or `kTooMuch`.
long ReadCodebook(oggpack_buffer& bits, long& entries) {
  constexpr long kLeastCost = 8;  // of an entry, whose place in the tables counts, too
  oggpack_adv(&bits, 24);         // a signature
  const long dimensions = oggpack_read(&bits, 16);
  entries = oggpack_read(&bits, 24);
  const long cost = entries * std::max(dimensions, kLeastCost);
  if (dimensions <= 0 || entries <= 0 || cost > limits::kVorbisCodebooks) return kTooMuch;
  const bool isOrdered = oggpack_read(&bits, 1) == 1;
  if (isOrdered) {
    oggpack_adv(&bits, 5);
    for (long i = 0; i < entries;) {
      const long count = oggpack_read(&bits, std::bit_width(static_cast<unsigned long>(entries - i)));
      if (count < 0) return kTooMuch;
      i += count;
    }
  } else {
    const bool isSparse = oggpack_read(&bits, 1) == 1;
    for (long i = 0; i < entries; ++i) {
      if (!isSparse || oggpack_read(&bits, 1) == 1) oggpack_adv(&bits, 5);
    }
  }
  const long kind = oggpack_read(&bits, 4);
  if (kind == 0) return cost;
  oggpack_adv(&bits, 64);  // the smallest number, and the distance to the next
  const long width = oggpack_read(&bits, 4) + 1;
  oggpack_adv(&bits, 1);
  for (long i = kind == 1 ? CountNumbers(entries, dimensions) : entries * dimensions; i > 0; --i) {
    oggpack_adv(&bits, static_cast<int>(width));
  }
  return cost;
}

/// How many of something follow.
long ReadCount(oggpack_buffer& bits, int width) { return oggpack_read(&bits, width) + 1; }

void ReadFloor(oggpack_buffer& bits) {
  if (oggpack_read(&bits, 16) == 0) {
    oggpack_adv(&bits, 54);
    oggpack_adv(&bits, static_cast<int>(8 * ReadCount(bits, 4)));
    return;
  }
  std::vector<size_t> classes(static_cast<size_t>(std::max(oggpack_read(&bits, 5), 0L)));
  for (size_t& one : classes) one = static_cast<size_t>(oggpack_read(&bits, 4) & 15);
  std::array<long, 16> dimensions{};
  for (size_t i = 0; !classes.empty() && i <= std::ranges::max(classes); ++i) {
    dimensions[i] = ReadCount(bits, 3);
    const int subclasses = static_cast<int>(oggpack_read(&bits, 2) & 3);
    oggpack_adv(&bits, (subclasses > 0 ? 8 : 0) + (8 << subclasses));
  }
  oggpack_adv(&bits, 2);
  const long width = std::max(oggpack_read(&bits, 4), 0L);  // -1 at the end of the packet
  for (const size_t one : classes) oggpack_adv(&bits, static_cast<int>(dimensions[one] * width));
}

/// Answers which codebook the residue makes a table of.
size_t ReadResidue(oggpack_buffer& bits) {
  oggpack_adv(&bits, 88);
  const long classes = ReadCount(bits, 6);
  const long codebook = oggpack_read(&bits, 8);
  int others = 0;
  for (long i = 0; i < classes; ++i) {
    others += std::popcount(static_cast<unsigned long>(oggpack_read(&bits, 3) & 7));
    if (oggpack_read(&bits, 1) == 1) others += std::popcount(static_cast<unsigned long>(oggpack_read(&bits, 5) & 31));
  }
  oggpack_adv(&bits, 8 * others);
  return static_cast<size_t>(codebook & 255);
}

}  // namespace

bool HasSmallCodebooks(std::string_view file) {
  if (HasSeveralStreams(file)) return false;
  PacketReader packets(file);
  ogg_packet packet;
  constexpr int kSetup = 3;  // after the identification and the comments
  for (int i = 0; i < kSetup; ++i) {
    if (!packets.ReadNext(packet)) return false;
  }
  oggpack_buffer bits;
  oggpack_readinit(&bits, packet.packet, static_cast<int>(packet.bytes));
  constexpr int kNameBits = 56;
  oggpack_adv(&bits, kNameBits);
  long cost = 0;
  std::vector<long> entries(static_cast<size_t>(ReadCount(bits, 8)));
  for (long& count : entries) {
    cost += ReadCodebook(bits, count);
    if (cost > limits::kVorbisCodebooks) return false;
  }
  oggpack_adv(&bits, static_cast<int>(16 * ReadCount(bits, 6)));
  for (long left = ReadCount(bits, 6); left > 0; --left) ReadFloor(bits);
  for (long left = ReadCount(bits, 6); left > 0; --left) {
    const size_t codebook = ReadResidue(bits);
    if (codebook < entries.size()) cost += entries[codebook];
  }
  return cost <= limits::kVorbisCodebooks;
}

}  // namespace velkor::detail
