#pragma once

#include "base/enum_names.h"
#include "base/inject.h"
#include "base/log.h"
#include "base/subscription.h"
#include "base/task_loop.h"
#include "engine/sound/audio_source.h"
#include "ui/sound/sound_cache.h"
#include "ui/sound/sound_list.h"

#include <concepts>
#include <cstddef>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {
class Device;
class PlayerPrefs;
}  // namespace velkor

namespace velkor::ui {

/// A sound's path in its bundle, or the member of an enumeration that has its name: `SoundList::SFX_back_button` stands
/// for "audio/SFX_back_button".
struct SoundPath {
  template <NamedEnum Sound>
  SoundPath(Sound sound) : text("audio/" + std::string(EnumName(sound))) {}  // NOLINT: written where it is used
  template <std::convertible_to<std::string_view> Text>
  SoundPath(const Text& path) : text(std::string_view(path)) {}  // NOLINT
  /// Without folders: sounds are known by it while they play.
  std::string_view Name() const { return std::string_view(text).substr(text.rfind('/') + 1); }

  std::string text;
};

struct SoundOptions {
  float volume = 1;
  double delay = 0;  // in real seconds
  bool loop = false;
  /// Whether a loop that plays already begins anew, or just goes on.
  bool replace = true;
  /// With so many of them playing, another isn't heard. -1: any number.
  int maxPlayingInstances = -1;
};

struct MusicOptions {
  float volume = 1;
  double delay = 0;           // in real seconds
  double fadeInDuration = 0;  // for a whole unit of volume
  bool loop = true;
};

/// Plays the game's sound effects and its music, as far as the player wants to hear them.
///
/// Whoever waits for an effect goes on when it has been heard, was stopped, or won't be heard:
/// `co_await sounds.PlaySoundEffect("main", SoundList::CMN_SFX_Level_up);`
class SoundManager {
 public:
  INJECT(SoundManager(CoroutineRunner& runner, Audio& audio, ISoundLoader& loader, PlayerPrefs& prefs, Device& device,
                      Named<Logger, "SOUND"> log));

  // The player's settings.
  bool IsSoundEnabled() const { return isSoundEnabled_; }
  bool IsMusicEnabled() const { return isMusicEnabled_; }
  void ToggleSound();
  void ToggleMusic();

  TaskHandle PlaySoundEffect(std::string bundle, SoundPath sound, SoundOptions options = {});
  TaskHandle PlaySoundEffect(Shared<AudioClip> clip, SoundOptions options = {});
  /// All that play it, the music too.
  void StopSoundEffect(const SoundPath& sound);
  /// One loop only.
  void StopLoopingSoundEffect(const SoundPath& sound);
  void StopAllLoopingSoundEffects();
  bool IsLoopingSoundEffectAlreadyPlaying(const SoundPath& sound) const;
  void PauseAllSoundEffects();
  void ResumeAllSoundEffects();

  /// Loads it ahead of its use. Locked ones stay until they are uncached.
  TaskHandle CacheSoundEffect(std::string bundle, SoundPath sound, bool lockInCache = false);
  void UncacheSoundEffect(std::string_view bundle, const SoundPath& sound) { cache_.Remove(bundle, sound.text); }
  void ClearSoundCache() { cache_.Clear(); }

  /// A track that loops already just plays on; if it has been faded out, it comes back.
  void SwitchMusic(std::string bundle, SoundPath music, MusicOptions options = {});
  /// Begins when the present track has come to its end.
  void QueueMusic(std::string bundle, SoundPath music);
  void StopMusic();
  void PauseMusic();
  void ResumeMusic();
  /// `duration` is for a whole unit of volume, in seconds.
  void FadeMusic(float volume, double duration);
  /// What is to be heard now.
  const AudioSource& Music() const { return music_; }

 private:
  struct Effect : RefCounted {
    Effect(Audio& audio, std::string_view name, const SoundOptions& options)
        : name(name), options(options), source(audio) {}
    const std::string name;
    const SoundOptions options;
    AudioSource source;
    TaskHandle task;
  };
  struct Track {
    std::string bundle, path;
    bool operator==(const Track&) const = default;
  };

  /// Without a clip, it is loaded first.
  TaskHandle Start(const SoundOptions& options, Shared<AudioClip> clip, std::string bundle, SoundPath sound);
  Task<> CoPlay(Shared<Effect> effect, Shared<AudioClip> clip, std::string bundle, std::string path);
  Task<> CoCache(std::string bundle, std::string path, bool isLocked);
  Task<> CoSwitchMusic(MusicOptions options);
  Task<> CoFadeMusic(float volume, double duration);
  template <class Condition>
  void StopEffects(Condition condition, size_t most = SIZE_MAX);

  CoroutineRunner& runner_;
  Audio& audio_;
  ISoundLoader& loader_;
  PlayerPrefs& prefs_;
  Logger& log_;
  SoundCache cache_;
  bool isSoundEnabled_, isMusicEnabled_;

  std::vector<Shared<Effect>>
      effects_;  // that are loading, waiting or playing, in the order in which they were asked for
  AudioSource music_;
  Track track_;          // the latest one asked for
  float musicGoal_ = 1;  // the volume that it has or fades to
  TaskHandle switching_, fading_;

  Subscriptions subscriptions_;
  TaskScope tasks_;
};

}  // namespace velkor::ui
