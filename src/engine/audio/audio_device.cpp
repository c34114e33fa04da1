/*
 * Decodes WAV and Ogg Vorbis bytes into interleaved 16-bit stereo at `kSoundRate`, and opens the
 * SDL device that asks for mixed sound in the same format. WAV data goes through SDL's loader and
 * then `Convert`; Vorbis data is read piece by piece and converted only if its channels or rate
 * differ. Failures to decode become `SoundError`, while a device that doesn't open gives a plain
 * `std::runtime_error`. Once open, the device calls `mix_` on SDL's audio thread until the
 * destructor closes it.
 */
#include "engine/audio/audio_device.h"

#include "base/limits.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/audio/vorbis_stream.h"

#include <SDL.h>

#include <cstring>
#include <mutex>

namespace velkor::detail {
namespace {

/// Steps that are mixed at once: 11 ms.
constexpr int kBlock = 512;

/// SDL's last message, which would leak on threads that SDL hasn't made.
std::string TakeError() {
  // Copied first, because the cleanup frees the memory that the message lies in.
  std::string error = SDL_GetError();
  SDL_TLSCleanup();
  return error;
}

/// To the device's sample format.
std::vector<int16_t> Convert(std::span<const uint8_t> bytes, SDL_AudioFormat format, int channels, int rate) {
  SDL_AudioCVT conversion{};
  if (SDL_BuildAudioCVT(&conversion, format, static_cast<uint8_t>(channels), rate, AUDIO_S16SYS, 2, kSoundRate) < 0) {
    throw SoundError(TakeError());
  }
  // SDL converts in place, so the buffer must hold the largest size in between, `len_mult` times
  // the input.
  const size_t size = bytes.size() * static_cast<size_t>(conversion.len_mult);
  if (size > limits::kDecodedSound) throw SoundError("The sound is too long.");
  // One more, since the division rounds down: 5 bytes need 3 samples.
  std::vector<int16_t> samples(size / sizeof(int16_t) + 1);
  conversion.buf = reinterpret_cast<uint8_t*>(samples.data());
  // `len_cvt` is set here for the case that no conversion is needed; `SDL_ConvertAudio` is then
  // skipped, and the size below is still right.
  conversion.len = conversion.len_cvt = static_cast<int>(bytes.size());
  std::ranges::copy(bytes, conversion.buf);
  if (conversion.needed && SDL_ConvertAudio(&conversion) != 0) throw SoundError(TakeError());
  // Only whole steps of left and right are kept: 10 bytes are 2 steps, so 4 samples.
  samples.resize(static_cast<size_t>(conversion.len_cvt) / (2 * sizeof(int16_t)) * 2);
  samples.shrink_to_fit();
  return samples;
}

std::vector<int16_t> DecodeVorbis(std::string_view file) {
  VorbisStream stream(file);
  if (!stream.IsValid()) throw SoundError("The Vorbis data is damaged.");
  // Asked before the loop, because a failing read drops the decoder, and these need it.
  const int channels = stream.Channels(), rate = stream.Rate();
  std::vector<int16_t> samples;
  for (auto next = stream.ReadNext(); !next.empty(); next = stream.ReadNext()) {
    // Checked before each piece is added, so the samples never outgrow the limit.
    if ((samples.size() + next.size()) * sizeof(int16_t) > limits::kDecodedSound)
      throw SoundError("The sound is too long.");
    samples.insert(samples.end(), next.begin(), next.end());
  }
  if (channels == 2 && rate == kSoundRate) return samples;
  const std::span bytes(reinterpret_cast<const uint8_t*>(samples.data()), samples.size() * sizeof(int16_t));
  return Convert(bytes, AUDIO_S16SYS, channels, rate);
}

/// With no chunk that claims to be longer than the file: SDL would take memory for all of it.
std::string LimitChunks(std::string_view wav) {
  constexpr size_t kFirstChunk = 12, kHead = 8;
  std::string file(wav);
  for (size_t at = kFirstChunk; at + kHead <= file.size();) {
    uint32_t size = 0;
    std::memcpy(&size, &file[at + 4], sizeof size);
    // A chunk at 12 in a file of 100 bytes can have at most 100 - 12 - 8 = 80. The loop's
    // condition keeps this from falling below 0.
    size = static_cast<uint32_t>(std::min<size_t>(size, file.size() - at - kHead));
    std::memcpy(&file[at + 4], &size, sizeof size);
    at += kHead + size + size % 2;
  }
  return file;
}

std::vector<int16_t> DecodeWav(std::string_view wav) {
  const std::string file = LimitChunks(wav);
  SDL_AudioSpec format{};
  uint8_t* bytes = nullptr;
  uint32_t size = 0;
  SDL_RWops* reader = SDL_RWFromConstMem(file.data(), static_cast<int>(file.size()));
  // The 1 has SDL close the reader, whether loading succeeds or not. `file` must live until then,
  // since the reader doesn't copy it.
  if (!SDL_LoadWAV_RW(reader, 1, &format, &bytes, &size)) throw SoundError(TakeError());
  // Frees SDL's buffer even when `Convert` throws.
  const std::unique_ptr<uint8_t, decltype(&SDL_FreeWAV)> owner(bytes, &SDL_FreeWAV);
  return Convert({bytes, size}, format.format, format.channels, format.freq);
}

}  // namespace

std::vector<int16_t> DecodeSound(std::string_view file) {
  return file.starts_with("OggS") ? DecodeVorbis(file) : DecodeWav(file);
}

void AudioDevice::Prepare() {
  SDL_InitSubSystem(SDL_INIT_AUDIO);
  // Decoding looks for hints in SDL's list, which has no lock: those that `Device` sets later must have their place.
  for (const char* hint : {SDL_HINT_VIDEO_ALLOW_SCREENSAVER, SDL_HINT_ORIENTATIONS}) {
    if (!SDL_GetHint(hint)) SDL_SetHint(hint, nullptr);
  }
}

// SDL keeps `this` for the callback, so the object must stay where it is; `mix_` is set before the
// device opens, as the callback needs it.
AudioDevice::AudioDevice(std::function<void(std::span<int16_t>)> mix) : mix_(std::move(mix)) {
  SDL_AudioSpec format{};
  format.freq = kSoundRate;
  format.format = AUDIO_S16SYS;
  format.channels = 2;
  format.samples = kBlock;
  format.userdata = this;
  format.callback = [](void* self, uint8_t* bytes, int size) {
    // The size is in bytes: a block of 512 steps has 2048, which are 1024 samples.
    static_cast<AudioDevice*>(self)->mix_({reinterpret_cast<int16_t*>(bytes), static_cast<size_t>(size) / 2});
  };
  static std::mutex opening;  // a new program's device may open while the last one's still does
  const std::lock_guard lock(opening);
  id_ = SDL_OpenAudioDevice(nullptr, 0, &format, nullptr, 0);
  if (id_ == 0) throw std::runtime_error(TakeError());
  // SDL opens devices paused; the callback gets going here.
  SDL_PauseAudioDevice(id_, 0);
}

// Closing waits for a running callback, so `mix_` isn't destroyed while it is in use.
AudioDevice::~AudioDevice() { SDL_CloseAudioDevice(id_); }

}  // namespace velkor::detail
