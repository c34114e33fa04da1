/*
 * Connects the mixer with the frames, the audio device and the worker threads. Each frame tells
 * the mixer how much real time has passed, while the device fetches samples from it. Opening the
 * device and decoding run as worker jobs that share `Output`; call `OpenDevice` before `Prepare`,
 * which does nothing without workers.
 */
#include "engine/audio/audio.h"

#include "base/async/workers.h"
#include "base/log/log.h"
#include "engine/audio/audio_clip.h"
#include "engine/audio/audio_device.h"
#include "engine/audio/mixer.h"
#include "engine/resources.h"
#include "engine/scene/frame_loop.h"

namespace velkor {

using detail::AudioDevice;
using detail::Mixer;
using detail::Sound;

struct Audio::Output {
  std::optional<AudioDevice> device;
  // Becomes true after the attempt to open the device, whether it succeeded or not.
  std::atomic<bool> isTried = false;
};

Audio::Audio(FrameLoop& frames)
    : mixer_(std::make_shared<Mixer>()), frames_(frames.At(FrameStep::Input).AddListener([this, &frames] {
        const double now = frames.Clock().RealTime();
        mixer_->Advance(now - std::exchange(time_, now));
      })) {
  // Sets the base, so that the first frame counts only the time since construction.
  time_ = frames.Clock().RealTime();
}

Audio::~Audio() = default;

void Audio::OpenDevice(Workers& workers) {
  workers_ = &workers;
  output_ = std::make_shared<Output>();
  AudioDevice::Prepare();
  // The job holds shared pointers and not `this`, so it may outlast the `Audio` object.
  workers.Run([output = output_, mixer = mixer_] {
    try {
      output->device.emplace([mixer](std::span<int16_t> samples) { mixer->Mix(samples); });
    } catch (const std::exception& error) {
      Logger::Get("SOUND").Warn(error, "Sounds are silent:");
    }
    // Set after a failure too; otherwise the decoding jobs would wait forever.
    output->isTried = true;
    output->isTried.notify_all();
  });
}

void Audio::SetPaused(bool isPaused) {
  const auto lock = mixer_->Lock();
  mixer_->SetPaused(isPaused);
}

void Audio::Prepare(const AudioClip& clip) {
  const std::shared_ptr<Sound>& sound = clip.sound_;
  // `isPrepared` is tested last, so a call made before there are workers leaves the clip free to
  // be prepared later.
  if (!workers_ || sound->isStreamed || std::exchange(sound->isPrepared, true)) return;
  // The weak pointer lets a clip that is dropped while queued go without being decoded.
  workers_->Run([output = output_, waiting = std::weak_ptr(sound), name = clip.Name()] {
    output->isTried.wait(false);
    const std::shared_ptr<Sound> sound = waiting.lock();
    if (!output->device || !sound) return;
    try {
      sound->samples = detail::DecodeSound(sound->file);
    } catch (const std::exception& error) {
      Logger::Get("SOUND").Error(error, "Sound \"{}\" is silent:", name);
    }
    sound->file.clear();
    // Must stay last: the release order makes the samples visible to a thread that reads this flag
    // with acquire. It is set after a decoding error as well.
    sound->isDecoded.store(true, std::memory_order_release);
  });
}

Shared<AudioClip> Audio::Load(const Resources& from, std::string_view path) {
  std::optional<std::string> file = from.Read(path, {".ogg", ".wav"});
  if (!file) return {};
  // The clip is named after the last part of its path, "Click" for "Lobby/Click". Without a slash
  // `npos + 1` wraps to 0 and the whole path is the name.
  Shared<AudioClip> clip(new AudioClip(std::string(path.substr(path.rfind('/') + 1)), std::move(*file)));
  Prepare(*clip);
  return clip;
}

void AddSoundResources(Resources& resources, Audio& audio) {
  resources.AddType<AudioClip>([&](Resources& from, std::string_view path) { return audio.Load(from, path); });
}

}  // namespace velkor
