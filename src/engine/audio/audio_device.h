#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

namespace velkor::detail {

/// What is in a WAV or Ogg Vorbis file, in the device's sample format. Throws `SoundError`.
std::vector<int16_t> DecodeSound(std::string_view file);

/// The device that sounds are heard from.
class AudioDevice {
 public:
  /// On the main thread, before the first is opened.
  static void Prepare();

  /// Calls `mix` from a thread of its own whenever it needs sound. Throws `std::runtime_error` where there is none.
  explicit AudioDevice(std::function<void(std::span<int16_t>)> mix);
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;
  AudioDevice& operator=(const AudioDevice&) = delete;

 private:
  std::function<void(std::span<int16_t>)> mix_;
  uint32_t id_ = 0;
};

}  // namespace velkor::detail
