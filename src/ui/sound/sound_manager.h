#pragma once

#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "base/reflect/enum_names.h"
#include "base/reflect/inject.h"
#include "config/asset_data.h"
#include "engine/audio/audio_source.h"
#include "ui/forward.h"
#include "ui/sound/sound_cache.h"
#include "ui/sound/sound_list.h"

#include <concepts>
#include <cstddef>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::ui {

/// `{"main", SoundList::SFX_back_button}`, or what a document names.
struct SoundAsset : config::AssetData {
  SoundAsset(AssetData asset) : AssetData(std::move(asset)) {}  // NOLINT: both are sounds in bundles
  SoundAsset(std::string bundle, std::string path) : AssetData{std::move(bundle), std::move(path)} {}
  /// Of an enumeration of sounds, each in the file of its name.
  template <NamedEnum Sound>
  SoundAsset(std::string bundle, Sound sound)
      : SoundAsset(std::move(bundle), "audio/" + std::string(EnumName(sound))) {}
};

/// Sounds that play are known by the name of their file, without its folders: "SFX_back_button".
struct SoundName {
  template <NamedEnum Sound>
  SoundName(Sound sound) : text(EnumName(sound)) {}  // NOLINT: written where it is used
  template <std::convertible_to<std::string_view> Text>
  SoundName(const Text& path) : text(path) {  // NOLINT
    text.remove_prefix(text.rfind('/') + 1);
  }
  SoundName(const config::AssetData& sound) : SoundName(sound.asset) {}  // NOLINT

  std::string_view text;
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

/// Plays the game's sound effects and its music, as far as the player wants to hear them. What is asked for several
/// times at once, say for each of some symbols, is heard once: together they would only be louder. A loop, be it music
/// or an effect, fades when it is stopped and later goes on from there, or players would hear little but its beginning.
///
/// Whoever waits for an effect goes on when it has been heard, was stopped, or won't be heard:
/// `co_await sounds.PlaySoundEffect({"main", SoundList::CMN_SFX_Level_up});`
class SoundManager {
 public:
  INJECT(SoundManager(CoroutineRunner& runner, Audio& audio, config::IAssetBundleLoader& bundles, PlayerPrefs& prefs,
                      Named<Logger, "SOUND"> log));

  // The player's settings.
  bool IsSoundEnabled() const { return isSoundEnabled_; }
  bool IsMusicEnabled() const { return isMusicEnabled_; }
  void ToggleSound();
  void ToggleMusic();

  TaskHandle PlaySoundEffect(SoundAsset sound, SoundOptions options = {});
  TaskHandle PlaySoundEffect(Shared<AudioClip> clip, SoundOptions options = {});
  /// All that play it, the music too.
  void StopSoundEffect(SoundName sound);
  /// One loop only.
  void StopLoopingSoundEffect(SoundName sound);
  void StopAllLoopingSoundEffects();
  bool IsLoopingSoundEffectAlreadyPlaying(SoundName sound) const;
  void PauseAllSoundEffects();
  void ResumeAllSoundEffects();

  /// Loads it ahead of its use. Locked ones stay until they are uncached.
  TaskHandle CacheSoundEffect(SoundAsset sound, bool lockInCache = false);
  void UncacheSoundEffect(const SoundAsset& sound) { cache_.Remove(sound); }
  void ClearSoundCache() { cache_.Clear(); }

  /// The present track fades out under the new one. A track that loops already just plays on; if it has been faded out,
  /// it comes back.
  void SwitchMusic(SoundAsset music, MusicOptions options = {});
  /// The same, but lets the present track play to its end first, unless it has been faded out.
  void QueueMusic(SoundAsset music);
  void StopMusic();
  void PauseMusic();
  void ResumeMusic();
  /// `duration` is for a whole unit of volume, in seconds.
  void FadeMusic(float volume, double duration);
  /// What is to be heard now.
  const AudioSource& Music() const { return music_; }

 private:
  struct Effect : RefCounted {
    Effect(Audio& audio, std::string_view name, const SoundOptions& options, double begin)
        : name(name), options(options), begin(begin), source(audio) {}
    const std::string name;
    const SoundOptions options;
    const double begin;  // in real time
    AudioSource source;
    TaskHandle task;
  };

  /// Without a clip, it is loaded first.
  TaskHandle Start(const SoundOptions& options, Shared<AudioClip> clip, config::AssetData sound);
  Task<> CoPlay(Shared<Effect> effect, Shared<AudioClip> clip, config::AssetData sound);
  void Stop(AudioSource& source, double fade);
  Task<> CoCache(config::AssetData sound, bool isLocked);
  Task<> CoSwitchMusic(MusicOptions options);
  /// Or will, once it has been loaded.
  bool IsLoopingAlready(const SoundAsset& music) const;
  void FadeTo(float volume, double duration);
  Task<> CoFade(float volume, double duration);
  template <class Condition>
  void StopEffects(Condition condition, size_t most = SIZE_MAX);

  CoroutineRunner& runner_;
  Audio& audio_;
  config::IAssetBundleLoader& bundles_;
  PlayerPrefs& prefs_;
  Logger& log_;
  SoundCache cache_;
  bool isSoundEnabled_, isMusicEnabled_;

  std::vector<Shared<Effect>> effects_;  // that load, wait or play, in the order in which they were asked for
  AudioSource music_;
  config::AssetData track_;                  // the latest one asked for
  float musicGoal_ = 1;                      // the volume that it has or fades to
  std::map<std::string, double> positions_;  // where loops fell silent
  TaskHandle switching_, fading_;

  TaskScope tasks_;
};

}  // namespace velkor::ui
