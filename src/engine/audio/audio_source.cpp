/*
 * Starts voices, hands them to the mixer and steers them afterwards through pointers that both
 * share. Because the audio thread works on the same voices, their fields are touched here only
 * with the mixer locked. `voices_` holds what the source still controls, and `main_` is the one
 * among them that plays the clip, so position and looping concern it alone. Stopping merely marks
 * a voice; the mixer fades it out and lets go of it.
 */
#include "engine/audio/audio_source.h"

#include "engine/audio/audio.h"
#include "engine/audio/mixer.h"

namespace velkor {

void AudioSource::SetClip(Shared<AudioClip> clip) {
  Stop();
  clip_ = std::move(clip);
}

void AudioSource::Play() {
  if (!clip_) return;
  // Asked before locking, since `GetState` takes the same lock, which can't be taken twice by one
  // thread.
  const bool isPaused = IsPaused();
  auto lock = audio_.mixer_->Lock();
  for (const Voice& voice : voices_) voice->isPaused = false;
  if (main_ && !main_->isOver) {
    // The clip goes on from where it was. If it was playing instead, the old voice fades out while
    // a new one begins.
    if (isPaused) return;
    main_->isStopping = true;
  }
  // `Start` locks again by itself.
  lock.unlock();
  main_ = Start(*clip_, 1, isLooping_);
}

void AudioSource::PlayOnce(const Shared<AudioClip>& clip, float volume) {
  if (clip) Start(*clip, volume, false);
}

AudioSource::Voice AudioSource::Start(const AudioClip& clip, float volume, bool isLooping) {
  audio_.Prepare(clip);
  auto voice = std::make_shared<detail::Voice>();
  voice->sound = clip.sound_;
  voice->version = clip.sound_->PickVersion();
  voice->ownVolume = volume;
  voice->isLooping = isLooping;
  const auto lock = audio_.mixer_->Lock();
  // Stopping voices are dropped from this list only; the mixer's own pointers keep them alive
  // until they have faded.
  std::erase_if(voices_, [](const Voice& old) { return old->isOver || old->isStopping; });
  voices_.push_back(voice);
  // Before `Add`, which takes the voice's volume as the one it begins with.
  ApplyVolume();
  audio_.mixer_->Add(voice);
  return voice;
}

void AudioSource::Pause() {
  const auto lock = audio_.mixer_->Lock();
  for (const Voice& voice : voices_) voice->isPaused = true;
}

void AudioSource::Stop(double fade) {
  const auto lock = audio_.mixer_->Lock();
  for (const Voice& voice : voices_) {
    voice->isStopping = true;
    // Measured from what is heard now: from 0.5 in 2 s, it falls by 0.5 / 96000 a step. Without a
    // fade, the voice keeps its step and falls silent within milliseconds.
    if (fade > 0) voice->volumeStep = voice->heard / static_cast<float>(fade * detail::kSoundRate);
  }
  voices_.clear();
  main_.reset();
}

AudioSource::State AudioSource::GetState() const {
  const auto lock = audio_.mixer_->Lock();
  State state = State::Stopped;
  for (const Voice& voice : voices_) {
    if (voice->isOver || voice->isStopping) continue;
    // One voice that plays outweighs all paused ones.
    if (!voice->isPaused) return State::Playing;
    state = State::Paused;
  }
  return state;
}

double AudioSource::Position() const {
  const auto lock = audio_.mixer_->Lock();
  return main_ && !main_->isOver ? main_->position / detail::kSoundRate : 0;
}

void AudioSource::SetPosition(double seconds) {
  const auto lock = audio_.mixer_->Lock();
  if (!main_) return;
  const double length = main_->sound->Length(), position = std::max(seconds * detail::kSoundRate, 0.0);
  // In a loop of 10 s, 15 s becomes 5 s. Without looping, the position is held at the end, where
  // the mixer finds the voice over. A length of 0 must not reach `fmod`, which would give NaN.
  main_->position = isLooping_ && length > 0 ? std::fmod(position, length) : std::min(position, length);
  if (seconds > 0) main_->heard = 0;  // or it would begin with a crack
}

void AudioSource::SetVolume(float volume) {
  volume_ = std::clamp(volume, 0.0f, 1.0f);
  const auto lock = audio_.mixer_->Lock();
  ApplyVolume();
}

void AudioSource::SetLooping(bool isLooping) {
  isLooping_ = isLooping;
  const auto lock = audio_.mixer_->Lock();
  if (main_) main_->isLooping = isLooping;
}

void AudioSource::ApplyVolume() {
  for (const Voice& voice : voices_) voice->volume = volume_ * voice->ownVolume;
}

}  // namespace velkor
