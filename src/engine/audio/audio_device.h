#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

namespace velkor::detail {

/// The device's, through SDL_mixer. There is only one.
class AudioDevice {
 public:
  /// On the main thread, before the first is opened.
  static void Prepare();

  /// Calls `mix` from a thread of its own whenever it needs sound. Throws `std::runtime_error` where there is none.
  explicit AudioDevice(std::function<void(std::span<int16_t>)> mix);
  ~AudioDevice();
  AudioDevice(const AudioDevice&) = delete;
  AudioDevice& operator=(const AudioDevice&) = delete;

  /// What is in a sound file, in the device's sample format. Throws `SoundError`.
  std::vector<int16_t> Decode(const std::string& file) const;

 private:
  std::function<void(std::span<int16_t>)> mix_;
};

}  // namespace velkor::detail
