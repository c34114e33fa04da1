/*
 * Turns the parameters of sequence actions into calls of the `SoundManager`. Each parameter struct
 * has a `Describe` that ties its fields to their names in the data. `AddSoundActions` registers
 * the actions by name: `PlaySoundAction` is a class, as it may repeat its sound over time and be
 * interrupted, while the others are lambdas that finish at once.
 */
#include "ui/sound/sound_actions.h"

#include "base/random.h"
#include "base/text/text.h"
#include "sequencer/params/param_values.h"
#include "sequencer/playback/action_map.h"
#include "ui/sound/sound_manager.h"

#include <cmath>

namespace velkor::ui {

namespace {

using config::AssetData;

// Returns its argument, so that a call can check and use the clip in one expression. The bundle
// isn't checked.
const AssetData& RequireClip(const AssetData& clip) {
  if (clip.asset.empty()) throw sequencer::InvalidMethodParamsException("AudioClip is missing.");
  return clip;
}

struct PlaySoundParams {
  AssetData audioClip;
  bool loop = false;
  float volume = 1;
  // Text, so that a value that isn't a number can be told from a missing one and quoted in the
  // error.
  std::optional<std::string> iterations;
  float interval = 0;  // in milliseconds
  int maxPlayingInstances = -1;
};
void Describe(Fields& f, PlaySoundParams& p) {
  f("AudioClip", p.audioClip)("Loop", p.loop)("Volume", p.volume)("Iterations", p.iterations);
  f("Interval", p.interval)("MaxPlayingInstances", p.maxPlayingInstances);
}

/// Plays an effect once, or repeats it at an interval. Fast-forward stops it.
class PlaySoundAction final : public sequencer::SequenceAction {
 public:
  INJECT(PlaySoundAction(PlaySoundParams params, SoundManager& sounds, CoroutineRunner& runner))
      : params_(std::move(params)),
        iterations_(params_.iterations ? ParseInteger<int>(Trim(*params_.iterations)) : 0),
        sounds_(sounds),
        runner_(runner) {}

  // Only a count of 1 or more takes time. Missing, 0 and unreadable counts play once through
  // `ExecuteInstant`; "1" goes through `CoExecute`, which also waits one interval after the sound.
  bool IsInstant() const override { return iterations_.value_or(0) < 1; }
  void ExecuteInstant() override {
    Play();
    // A missing count has become 0, so just an unreadable one gets past this, after its sound was
    // asked for.
    if (iterations_) return;
    throw sequencer::InvalidMethodParamsException("Iterations is not an integer: " + params_.iterations.value_or(""));
  }
  Task<> CoExecute() override {
    // With an Interval of 500 and 3 iterations, sounds come at 0, 0.5 and 1 s, and `end_` is 1.5 s
    // after the start.
    const double start = runner_.Time(), interval = params_.interval / 1000;
    const int count = iterations_.value_or(0);
    end_ = start + count * interval;
    for (int played = 1; played <= count; ++played) {
      Play();
      // Measured from `start`, not from the last sound, so late frames don't add up; an overdue
      // sound follows at once.
      const double wait = start + played * interval - runner_.Time();
      if (wait > 0) co_await Seconds(wait);
    }
  }

  int GetDurationRemainingMS() const override { return static_cast<int>(std::lrint((end_ - runner_.Time()) * 1000)); }
  Task<> CoInterrupt(TaskHandle) override {
    FastForwardInstant();
    co_return;
  }
  bool CanFastForwardInstant() const override { return true; }
  // Stops by file name, so effects of this clip that others began end too, as does music of that
  // name.
  void FastForwardInstant() override { sounds_.StopSoundEffect(RequireClip(params_.audioClip)); }

 private:
  void Play() {
    sounds_.PlaySoundEffect(
        RequireClip(params_.audioClip),
        {.volume = params_.volume, .loop = params_.loop, .maxPlayingInstances = params_.maxPlayingInstances});
  }

  // Has to be declared before `iterations_`, whose initializer reads it: members are initialized
  // in the order of their declaration.
  const PlaySoundParams params_;
  const std::optional<int> iterations_;  // empty if it isn't a number
  SoundManager& sounds_;
  CoroutineRunner& runner_;
  double end_ = 0;
};

struct ClipsParams {
  std::vector<AssetData> audioClips;
};
void Describe(Fields& f, ClipsParams& p) { f("AudioClips", p.audioClips); }

struct VolumeParams {
  float volume = 1;
};
void Describe(Fields& f, VolumeParams& p) { f("Volume", p.volume); }

struct CacheSoundsParams : ClipsParams {
  bool lockInCache = false;
};
// Without this overload, the one for `ClipsParams` would accept the struct too, and "LockInCache"
// would go unread.
void Describe(Fields& f, CacheSoundsParams& p) { f("AudioClips", p.audioClips)("LockInCache", p.lockInCache); }

struct StopLoopingSoundParams {
  std::string audioClipName;
};
void Describe(Fields& f, StopLoopingSoundParams& p) { f("AudioClipName", p.audioClipName); }

struct StopSoundParams : StopLoopingSoundParams {
  std::vector<std::string> audioClipNames;
};
void Describe(Fields& f, StopSoundParams& p) {
  f("AudioClipName", p.audioClipName)("AudioClipNames", p.audioClipNames);
}

struct PlayMusicParams : VolumeParams {
  AssetData audioClip;
  // Music from a sequence loops only on request, whereas `MusicOptions` loops by default.
  bool loop = false;
};
void Describe(Fields& f, PlayMusicParams& p) { f("AudioClip", p.audioClip)("Volume", p.volume)("Loop", p.loop); }

struct FadeMusicParams : VolumeParams {
  float duration = 0;  // in milliseconds
};
void Describe(Fields& f, FadeMusicParams& p) { f("Volume", p.volume)("Duration", p.duration); }

}  // namespace

void AddSoundActions(sequencer::EventSequencerActionMap& actions) {
  actions.Add<PlaySoundAction>("PlaySound");
  actions.AddInstant("PlayRandomSoundOnce",
                     [](const ClipsParams& p, const VolumeParams& level, SoundManager& sounds, Random& random) {
                       sounds.PlaySoundEffect(random.Pick(p.audioClips), {.volume = level.volume});
                     });
  actions.AddInstant("CacheSounds", [](const CacheSoundsParams& p, SoundManager& sounds) {
    for (const AssetData& clip : p.audioClips) sounds.CacheSoundEffect(clip, p.lockInCache);
  });
  actions.AddInstant("UncacheSounds", [](const ClipsParams& p, SoundManager& sounds) {
    for (const AssetData& clip : p.audioClips) sounds.UncacheSoundEffect(clip);
  });
  actions.AddInstant("StopSound", [](const StopSoundParams& p, SoundManager& sounds) {
    if (!p.audioClipName.empty()) sounds.StopSoundEffect(p.audioClipName);
    for (const std::string& name : p.audioClipNames) sounds.StopSoundEffect(name);
  });
  actions.AddInstant("StopLoopingSound", [](const StopLoopingSoundParams& p, SoundManager& sounds) {
    sounds.StopLoopingSoundEffect(p.audioClipName);
  });
  actions.AddInstant("PlayMusic", [](const PlayMusicParams& p, SoundManager& sounds) {
    sounds.SwitchMusic(RequireClip(p.audioClip), {.volume = p.volume, .loop = p.loop});
  });
  actions.AddInstant("StopMusic", [](SoundManager& sounds) { sounds.StopMusic(); });
  actions.AddInstant("FadeMusic", [](const FadeMusicParams& p, SoundManager& sounds) {
    // Milliseconds become seconds for a whole unit of volume: 2000 makes 2, so going from 1 to 0.5
    // takes 1 s.
    sounds.FadeMusic(p.volume, p.duration / 1000);
  });
}

}  // namespace velkor::ui
