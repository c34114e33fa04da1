/*
 * Plays effects and music as tasks of one scope. An effect goes from `PlaySoundEffect` through
 * `Start`, which lists it in `effects_`, to `CoPlay`, which loads, waits, plays and finally takes
 * it off the list; to stop an effect is to stop its task. Music has one source: `SwitchMusic` sets
 * `track_` and `musicGoal_`, `CoSwitchMusic` loads the track and swaps it in, and `CoFade` moves
 * the volume to the goal. Both share `Stop` and `positions_`, by which loops go on where they fell
 * silent.
 */
#include "ui/sound/sound_manager.h"

#include "config/i_asset_bundle_loader.h"
#include "engine/audio/audio_clip.h"
#include "framework/prefs/player_prefs.h"

#include <algorithm>
#include <utility>

namespace velkor::ui {
namespace {

/// Both are on until the player turns them off.
bool LoadSetting(PlayerPrefs& prefs, PlayerPrefsKey key) {
  if (!prefs.HasKey(key)) prefs.SetInt(key, 1);
  return prefs.GetInt(key) != 0;
}

/// In seconds: how long what is stopped is still heard.
constexpr double kEffectFade = 0.08, kLoopFade = 0.4;

const char* ToText(bool isOn) { return isOn ? "True" : "False"; }

}  // namespace

SoundManager::SoundManager(CoroutineRunner& runner, Audio& audio, config::IAssetBundleLoader& bundles,
                           PlayerPrefs& prefs, Named<Logger, "SOUND"> log)
    : runner_(runner),
      audio_(audio),
      bundles_(bundles),
      prefs_(prefs),
      log_(log),
      cache_(bundles, log),
      isSoundEnabled_(LoadSetting(prefs, PlayerPrefsKey::PlayerPrefs_SoundEffectsOn)),
      isMusicEnabled_(LoadSetting(prefs, PlayerPrefsKey::PlayerPrefs_MusicOn)),
      music_(audio),
      tasks_(runner) {
  log_.Info("Initial music enabled setting: {}", ToText(isMusicEnabled_));
  log_.Info("Initial sound enabled setting: {}", ToText(isSoundEnabled_));
}

void SoundManager::ToggleSound() {
  isSoundEnabled_ = !isSoundEnabled_;
  // Other effects that sound already are heard to their end. Those still loading see the flag in
  // `CoPlay` and give up.
  if (!isSoundEnabled_) StopAllLoopingSoundEffects();
  prefs_.SetInt(PlayerPrefsKey::PlayerPrefs_SoundEffectsOn, isSoundEnabled_);
  log_.Info("SoundManger sound toggle: {}", ToText(isSoundEnabled_));
}

void SoundManager::ToggleMusic() {
  // Pausing and resuming both do nothing while music is off, so just one of them acts: the pause
  // before the flag turns false, or the resume after it turns true.
  PauseMusic();
  isMusicEnabled_ = !isMusicEnabled_;
  ResumeMusic();
  prefs_.SetInt(PlayerPrefsKey::PlayerPrefs_MusicOn, isMusicEnabled_);
  log_.Info("SoundManger music toggle: {}", ToText(isMusicEnabled_));
}

// Effects.

TaskHandle SoundManager::PlaySoundEffect(SoundAsset sound, SoundOptions options) {
  if (!isSoundEnabled_) return {};
  if (options.loop && IsLoopingSoundEffectAlreadyPlaying(sound)) {
    if (!options.replace) return {};
    StopLoopingSoundEffect(sound);
  }
  // Effects that still load or wait count too. With a limit of 2 and two listed, the third gets an
  // empty handle; a limit of 0 lets none play.
  const auto playing =
      std::ranges::count_if(effects_, [&](const auto& effect) { return effect->name == SoundName(sound).text; });
  if (options.maxPlayingInstances >= 0 && playing >= options.maxPlayingInstances) return {};
  return Start(options, {}, std::move(sound));
}

TaskHandle SoundManager::PlaySoundEffect(Shared<AudioClip> clip, SoundOptions options) {
  if (!isSoundEnabled_ || !clip) return {};
  return Start(options, clip, {{}, clip->Name()});
}

TaskHandle SoundManager::Start(const SoundOptions& options, Shared<AudioClip> clip, config::AssetData sound) {
  constexpr double kSameMoment = 0.03;
  const double begin = runner_.Loop().Clock().RealTime() + options.delay;
  for (const Shared<Effect>& other : effects_) {
    const bool isSame = other->name == SoundName(sound).text && other->options.loop == options.loop;
    // Asked for at 10.00 and 10.02 s, a sound plays once, with the options of the first request,
    // and both callers get the same task; at 10.04 it would start anew.
    if (isSame && std::abs(other->begin - begin) < kSameMoment) return other->task;
  }
  Shared effect(new Effect(audio_, SoundName(sound).text, options, begin));
  // Listed before its task starts: a task that ended at once would otherwise leave the list before
  // the effect was on it.
  effects_.push_back(effect);
  return effect->task = tasks_.Start(CoPlay(effect, std::move(clip), std::move(sound)));
}

Task<> SoundManager::CoPlay(Shared<Effect> effect, Shared<AudioClip> clip, config::AssetData sound) {
  // Runs however the task ends, be it finished, stopped or left early, so that no effect stays
  // listed after its task.
  const Subscription listed([this, effect] {
    Stop(effect->source, kEffectFade);
    std::erase(effects_, effect);
  });
  if (!clip) clip = co_await cache_.CoLoad(std::move(sound), false);
  if (!clip || !isSoundEnabled_) co_return;
  if (effect->options.delay > 0) co_await RealSeconds(effect->options.delay);
  AudioSource& source = effect->source;
  source.SetClip(clip);
  source.SetVolume(effect->options.volume);
  source.SetLooping(effect->options.loop);
  source.Play();
  // A loop not heard before gets 0, from the map's new entry. The name must equal the clip's own,
  // under which `Stop` stores the position.
  if (effect->options.loop) source.SetPosition(positions_[effect->name]);
  // A paused source isn't a stopped one, so the task outlasts a pause.
  co_await Until([&source] { return source.GetState() == AudioSource::State::Stopped; });
}

void SoundManager::Stop(AudioSource& source, double fade) {
  // Loops ignore the given fade. One stopped at 12 s goes on from 12.4, as the 0.4 s of fading are
  // still heard.
  if (source.Clip() && source.IsLooping()) {
    fade = kLoopFade;
    positions_[source.Clip()->Name()] = source.Position() + fade;
  }
  source.Stop(fade);
}

template <class Condition>
void SoundManager::StopEffects(Condition condition, size_t most) {
  // Collected first, because a task that ends erases its effect from `effects_`. If `most` limits
  // them, the oldest are stopped.
  std::vector<Shared<Effect>> stopped;
  std::ranges::copy_if(effects_, std::back_inserter(stopped), condition);
  if (stopped.size() > most) stopped.resize(most);
  for (const Shared<Effect>& effect : stopped) effect->task.Stop();
}

void SoundManager::StopSoundEffect(SoundName sound) {
  StopEffects([&](const Shared<Effect>& effect) { return effect->name == sound.text; });
  if (music_.Clip() && music_.Clip()->Name() == sound.text) StopMusic();
}

void SoundManager::StopLoopingSoundEffect(SoundName sound) {
  StopEffects([&](const Shared<Effect>& effect) { return effect->options.loop && effect->name == sound.text; }, 1);
}

void SoundManager::StopAllLoopingSoundEffects() {
  StopEffects([](const Shared<Effect>& effect) { return effect->options.loop; });
}

bool SoundManager::IsLoopingSoundEffectAlreadyPlaying(SoundName sound) const {
  return std::ranges::any_of(
      effects_, [&](const Shared<Effect>& effect) { return effect->options.loop && effect->name == sound.text; });
}

void SoundManager::PauseAllSoundEffects() {
  log_.Info("Pausing All SFX");
  for (const Shared<Effect>& effect : effects_) effect->source.Pause();
}

void SoundManager::ResumeAllSoundEffects() {
  if (!isSoundEnabled_) {  // the player has turned them off meanwhile
    // Turning sound off stopped only the loops; other effects, if left paused, would never come to
    // their end.
    return StopEffects([](const Shared<Effect>& effect) { return effect->source.IsPaused(); });
  }
  log_.Info("Resuming All SFX");
  for (const Shared<Effect>& effect : effects_) {
    if (effect->source.IsPaused()) effect->source.Play();
  }
}

TaskHandle SoundManager::CacheSoundEffect(SoundAsset sound, bool lockInCache) {
  return tasks_.Start(CoCache(std::move(sound), lockInCache));
}

Task<> SoundManager::CoCache(config::AssetData sound, bool isLocked) {
  co_await cache_.CoLoad(std::move(sound), isLocked);
}

// Music.

void SoundManager::SwitchMusic(SoundAsset music, MusicOptions options) {
  if (options.loop && IsLoopingAlready(music)) {
    // The 0.5 s are for a whole unit of volume: from 0 back to 0.8 takes 0.4 s.
    if (musicGoal_ == 0) FadeTo(options.volume, 0.5);
    return;
  }
  // The old switch reads `track_` as well, so it has to end before that changes.
  fading_.Stop();
  switching_.Stop();
  track_ = std::move(music);
  musicGoal_ = options.volume;
  switching_ = tasks_.Start(CoSwitchMusic(options));
}

Task<> SoundManager::CoSwitchMusic(MusicOptions options) {
  if (options.delay > 0) co_await RealSeconds(options.delay);
  const Shared<AudioClip> clip = co_await bundles_.GetAssetFromBundle<AudioClip>(track_);
  if (!clip) {
    log_.Error("Unable to load missing music: bundle[{}] name[{}]", track_.bundle, track_.asset);
    track_ = {};  // it may be asked for again
    co_return;
  }
  // Needs the old clip and its looping flag to store the position, so it comes before both are
  // replaced.
  Stop(music_, kLoopFade);
  music_.SetClip(clip);
  music_.SetLooping(options.loop);
  const double position = options.loop ? positions_[clip->Name()] : 0;
  // A track that goes on midway gets at least 0.4 s of fade-in, even if 0 was asked for.
  const double fade = position > 0 ? std::max<double>(options.fadeInDuration, kLoopFade) : options.fadeInDuration;
  // It may have been faded since it was asked for.
  music_.SetVolume(fade > 0 ? 0 : musicGoal_);
  // With music off, the track is set up but stays silent until `ToggleMusic` resumes it.
  ResumeMusic();
  music_.SetPosition(position);
  FadeTo(musicGoal_, fade);
}

bool SoundManager::IsLoopingAlready(const SoundAsset& music) const {
  return music == track_ && (switching_.IsRunning() || music_.IsLooping());
}

void SoundManager::QueueMusic(SoundAsset music) {
  double delay = 0;
  // A track that has been faded out isn't worth waiting for.
  if (!IsLoopingAlready(music) && music_.IsPlaying() && musicGoal_ > 0) {
    // At 45 s of a 60 s track, the new one is due in 15 s. As the old one no longer loops, `Stop`
    // won't store its position.
    music_.SetLooping(false);
    delay = music_.Clip()->Length() - music_.Position();
  }
  SwitchMusic(std::move(music), {.delay = delay});
}

void SoundManager::StopMusic() {
  switching_.Stop();
  fading_.Stop();
  Stop(music_, kLoopFade);
  music_.SetClip({});
  track_ = {};
}

void SoundManager::PauseMusic() {
  if (isMusicEnabled_) music_.Pause();
}

void SoundManager::ResumeMusic() {
  if (isMusicEnabled_ && !music_.IsPlaying()) music_.Play();
}

void SoundManager::FadeMusic(float volume, double duration) {
  // Music that is turned on later should have the volume of the last fade, not the one before.
  FadeTo(volume, isMusicEnabled_ ? duration : 0);
}

void SoundManager::FadeTo(float volume, double duration) {
  fading_.Stop();
  // Kept apart from the source's volume, which lags behind during a fade. A volume of 1.5 becomes
  // 1.
  musicGoal_ = std::clamp(volume, 0.0f, 1.0f);
  fading_ = tasks_.Start(CoFade(musicGoal_, duration));
}

Task<> SoundManager::CoFade(float volume, double duration) {
  const FrameClock& clock = runner_.Loop().Clock();
  while (duration > 0 && music_.Volume() != volume) {
    co_await NextFrame();
    // With a duration of 2 and a frame of 0.02 s the step is 0.01, so 1 to 0.5 takes 1 s. The
    // limits below keep the last step from passing the goal, so the loop can end.
    const float now = music_.Volume(), step = clock.UnscaledDeltaTime() / static_cast<float>(duration);
    music_.SetVolume(now < volume ? std::min(now + step, volume) : std::max(now - step, volume));
  }
  music_.SetVolume(volume);
}

}  // namespace velkor::ui
