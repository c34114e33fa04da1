#pragma once

#include <ogg/ogg.h>

#include <cstddef>
#include <string>
#include <utility>
#include <vector>

namespace velkor {

using OggBits = std::vector<std::pair<unsigned, int>>;  // numbers, each with its width

/// A Vorbis file with next to no sound and that setup header.
inline std::string WriteOgg(const OggBits& setup) {
  const OggBits headers[] = {
      {{0, 32}, {1, 8}, {44100, 32}, {0, 32}, {0, 32}, {0, 32}, {0x88, 8}, {1, 1}}, {{0, 32}, {0, 32}, {1, 1}}, setup};
  ogg_stream_state stream;
  ogg_stream_init(&stream, 1);
  std::string file;
  const auto add = [&](std::string packet, int number, bool isLast) {
    ogg_packet added{reinterpret_cast<unsigned char*>(packet.data()),
                     static_cast<long>(packet.size()),
                     number == 0,
                     isLast,
                     isLast ? 64 : 0,
                     number};
    ogg_stream_packetin(&stream, &added);
    for (ogg_page page; ogg_stream_flush(&stream, &page) != 0;) {
      file.append(reinterpret_cast<const char*>(page.header), static_cast<size_t>(page.header_len));
      file.append(reinterpret_cast<const char*>(page.body), static_cast<size_t>(page.body_len));
    }
  };
  for (int i = 0; i < 3; ++i) {
    oggpack_buffer bits;
    oggpack_writeinit(&bits);
    oggpack_write(&bits, static_cast<unsigned>(2 * i + 1), 8);
    for (const char letter : std::string("vorbis")) oggpack_write(&bits, static_cast<unsigned char>(letter), 8);
    for (const auto& [number, width] : headers[i]) oggpack_write(&bits, number, width);
    add({reinterpret_cast<const char*>(oggpack_get_buffer(&bits)), static_cast<size_t>(oggpack_bytes(&bits))}, i,
        false);
    oggpack_writeclear(&bits);
  }
  add(std::string(1, '\0'), 3, false);
  add(std::string(1, '\0'), 4, true);
  ogg_stream_clear(&stream);
  return file;
}

/// A Vorbis file with next to no sound, and one codebook with 2 to the power of `depth` entries that all `residues`
/// use.
inline std::string MakeOgg(int depth, unsigned residues = 1) {
  const unsigned entries = 1u << depth;
  OggBits setup{{0, 8}, {0x564342, 24}, {4, 16}, {entries, 24}, {1, 1}, {depth - 1u, 5}, {entries, depth + 1}};
  // One floor of kind 1. A residue has as many classes as the codebook has entries for; the rest are zeros.
  const unsigned classes = 1u << depth / 4;
  setup.insert(setup.end(), {{0, 32}, {1, 16}, {0, 11}, {residues - 1, 6}});
  for (unsigned i = 0; i < residues; ++i) {
    setup.insert(setup.end(), {{0, 32}, {0, 32}, {0, 24}, {classes - 1, 6}, {0, 8}});
    setup.insert(setup.end(), classes, {0, 4});
  }
  setup.insert(setup.end(), {{0, 32}, {0, 32}, {0, 32}, {0, 1}, {1, 1}});
  return WriteOgg(setup);
}

/// One whose setup ends within a floor. The floor has partitions of one and of eight dimensions.
inline std::string MakeCutOgg() {
  OggBits setup{{0, 8}, {0x564342, 24}, {1, 16}, {2, 24}, {1, 1}, {0, 5}, {2, 2}, {0, 4}, {0, 22}, {0, 6}, {1, 16}};
  setup.insert(setup.end(), {{31, 5}, {0, 4}});
  setup.insert(setup.end(), 30, {1, 4});
  setup.insert(setup.end(), {{0, 13}, {7, 13}});
  return WriteOgg(setup);
}

}  // namespace velkor
