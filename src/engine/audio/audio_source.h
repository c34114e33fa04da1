#pragma once

#include "base/ref_counted.h"
#include "engine/audio/audio_clip.h"

#include <memory>
#include <vector>

namespace velkor {

class Audio;
namespace detail {
struct Voice;
}

/// Plays one clip at a time, and others once beside it. Ends with its sounds.
class AudioSource {
 public:
  enum class State { Stopped, Playing, Paused };

  explicit AudioSource(Audio& audio) : audio_(audio) {}
  ~AudioSource() { Stop(); }
  AudioSource(const AudioSource&) = delete;
  AudioSource& operator=(const AudioSource&) = delete;

  const Shared<AudioClip>& Clip() const { return clip_; }
  /// Stops the one before.
  void SetClip(Shared<AudioClip> clip);

  /// From the beginning, or on from where it was paused. Without a clip, nothing happens.
  void Play();
  /// Plays it to its end beside whatever this source plays.
  void PlayOnce(const Shared<AudioClip>& clip, float volume = 1);
  /// Everything that this source plays.
  void Pause();
  /// What it played fades out within `fade` seconds, whatever it plays next.
  void Stop(double fade = 0);

  /// A paused source is neither playing nor finished.
  State GetState() const;
  bool IsPlaying() const { return GetState() == State::Playing; }
  bool IsPaused() const { return GetState() == State::Paused; }

  /// Seconds from the beginning of the clip; 0 when it is stopped.
  double Position() const;
  /// Of a clip that is playing or paused. A loop begins anew at its end.
  void SetPosition(double seconds);

  /// From 0 to 1.
  float Volume() const { return volume_; }
  void SetVolume(float volume);
  bool IsLooping() const { return isLooping_; }
  void SetLooping(bool isLooping);

 private:
  using Voice = std::shared_ptr<detail::Voice>;

  Voice Start(const AudioClip& clip, float volume, bool isLooping);
  void ApplyVolume();  // with the mixer locked

  Audio& audio_;
  Shared<AudioClip> clip_;
  std::vector<Voice> voices_;
  Voice main_;  // the one that plays the clip
  float volume_ = 1;
  bool isLooping_ = false;
};

}  // namespace velkor
