#pragma once

#include "base/async/subscription.h"
#include "base/ref_counted.h"
#include "engine/forward.h"

#include <memory>
#include <string>
#include <string_view>

namespace velkor {

namespace detail {
class Mixer;
}

/// Plays the sounds of the program's `AudioSource`s. Without an audio device they are silent and last as long as they
/// would be heard, by the time of the frames.
class Audio {
 public:
  explicit Audio(FrameLoop& frames);
  ~Audio();
  Audio(const Audio&) = delete;
  Audio& operator=(const Audio&) = delete;

  /// Opens the audio device and decodes sounds on these threads, which must live as long. Where there is no
  /// audio device, everything goes on in silence.
  void OpenDevice(Workers& workers);

  /// All sounds halt, and go on from there.
  void SetPaused(bool isPaused);

  /// Decodes a clip before it is first played. Clips from `Resources` are prepared as they are loaded.
  void Prepare(const AudioClip& clip);
  /// Null when there is no such file.
  Shared<AudioClip> Load(const Resources& from, std::string_view path);

 private:
  friend class AudioSource;
  struct Output;

  Workers* workers_ = nullptr;
  std::shared_ptr<detail::Mixer> mixer_;
  std::shared_ptr<Output> output_;  // shared with the threads that open it and decode for it
  double time_ = 0;
  Subscription frames_;
};

/// Lets resources load `AudioClip`s (.wav, .ogg).
void AddSoundResources(Resources& resources, Audio& audio);

}  // namespace velkor
