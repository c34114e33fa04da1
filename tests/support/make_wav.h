/*
 * Builds a WAV file in memory: a header, then one sample value repeated for the whole length.
 */
#pragma once

#include <cstdint>
#include <string>

namespace velkor {

/// One channel of 16 bits, 8000 steps a second.
inline std::string MakeWav(double seconds, int16_t sample = 0) {
  const auto count = static_cast<uint32_t>(seconds * 8000);
  std::string file;
  // The argument's type sets the width in the file: `16u` takes four bytes, `uint16_t{1}` two.
  auto add = [&file](auto number) { file.append(reinterpret_cast<const char*>(&number), sizeof number); };
  file += "RIFF";
  // The size of all that follows this field: one second has 16000 bytes of samples, which gives
  // 16036.
  add(36 + count * 2);
  file += "WAVEfmt ";
  add(16u);
  add(uint16_t{1});
  add(uint16_t{1});
  add(8000u);
  add(16000u);
  add(uint16_t{2});
  add(uint16_t{16});
  file += "data";
  add(count * 2);
  for (uint32_t i = 0; i < count; ++i) add(sample);
  return file;
}

}  // namespace velkor
