#include "engine/audio/audio_device.h"

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <cstring>
#include <mutex>

namespace velkor::detail {
namespace {

/// Steps that are mixed at once: 11 ms.
constexpr int kBlock = 512;

/// A new device may open while the last job of an old one still ends on another thread.
std::mutex opening;
const AudioDevice* present = nullptr;

/// SDL's last message, which would leak on threads that SDL hasn't made.
std::string TakeError() {
  std::string error = SDL_GetError();
  SDL_TLSCleanup();
  return error;
}

}  // namespace

void AudioDevice::Prepare() {
  SDL_InitSubSystem(SDL_INIT_AUDIO);
  // Decoding looks for hints in SDL's list, which has no lock: those that `Device` sets later must have their place.
  for (const char* hint : {SDL_HINT_VIDEO_ALLOW_SCREENSAVER, SDL_HINT_ORIENTATIONS}) {
    if (!SDL_GetHint(hint)) SDL_SetHint(hint, nullptr);
  }
}

AudioDevice::AudioDevice(std::function<void(std::span<int16_t>)> mix) : mix_(std::move(mix)) {
  const std::lock_guard lock(opening);
  if (Mix_OpenAudioDevice(kSoundRate, AUDIO_S16SYS, 2, kBlock, nullptr, 0) != 0) throw std::runtime_error(TakeError());
  Mix_Init(MIX_INIT_OGG);
  present = this;
  Mix_HookMusic(
      [](void* self, uint8_t* bytes, int size) {
        static_cast<AudioDevice*>(self)->mix_({reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / 2});
      },
      this);
}

AudioDevice::~AudioDevice() {
  const std::lock_guard lock(opening);
  if (present == this) Mix_HookMusic(nullptr, nullptr);
  Mix_CloseAudio();
}

std::vector<int16_t> AudioDevice::Decode(const std::string& file) const {
  Mix_Chunk* chunk = Mix_LoadWAV_RW(SDL_RWFromConstMem(file.data(), static_cast<int>(file.size())), 1);
  if (!chunk) throw SoundError(TakeError());
  std::vector<int16_t> samples(chunk->alen / 4 * 2);
  std::memcpy(samples.data(), chunk->abuf, samples.size() * 2);
  Mix_FreeChunk(chunk);
  return samples;
}

}  // namespace velkor::detail
