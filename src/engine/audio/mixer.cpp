/*
 * Adds up the voices into interleaved 16-bit stereo, one block for each call of the audio device.
 * `Mix` first lets short sounds of a series share their loudness, then adds each voice to `sum_`
 * as floats, and at last brings the sum into range with `Limit`. A voice glides from the volume
 * that was `heard` to the one it should have, and pausing and stopping are glides to 0. Until the
 * first `Mix`, `Advance` moves the voices on; after that, it just removes those that are over.
 */
#include "engine/audio/mixer.h"

#include "base/random.h"

namespace velkor::detail {
namespace {

/// The sum of several loud sounds exceeds the range: the loudest part is compressed, since cutting it off would
/// crackle.
int16_t Limit(float sample) {
  constexpr float kUncompressed = 24000, kRest = 32767 - kUncompressed;
  const float excess = std::abs(sample) - kUncompressed;
  if (excess <= 0) return static_cast<int16_t>(sample);
  // The excess approaches `kRest` without passing it, so the result stays within 32767: a sample
  // of 32767 has an excess of 8767, half of which is left, and becomes 28383.
  return static_cast<int16_t>(std::copysign(kUncompressed + kRest * excess / (kRest + excess), sample));
}

void Move(Voice& voice, double steps, double length) {
  voice.position += steps;
  if (voice.position < length) return;
  // What passes the end is kept: 1030 in a loop of 1000 steps becomes 30. An empty sound is over
  // even if it loops, as `fmod` by 0 would give NaN.
  if (voice.isLooping && length > 0) {
    voice.position = std::fmod(voice.position, length);
  } else {
    voice.isOver = true;
  }
}

/// Whether it is a short sound that has just begun. Longer ones, such as fanfares, are written to be heard together.
bool HasJustBegun(const Voice& voice) {
  constexpr double kLongest = 1.0 * kSoundRate, kMoment = 0.1 * kSoundRate;
  const Sound& sound = *voice.sound;
  return voice.position < kMoment && !voice.isLooping && !voice.isPaused && !voice.isStopping && !sound.isStreamed &&
         sound.isDecoded.load(std::memory_order_acquire) && sound.Length() <= kLongest;
}

float MeasureEnergy(const Voice& voice) {
  const size_t length = 2 * static_cast<size_t>(voice.sound->Length());
  // Only the version that is played: with 1000 steps each, version 2 has the samples from 4000 to
  // 5999.
  const auto samples = std::span(voice.sound->samples).subspan(length * static_cast<size_t>(voice.version), length);
  const float energy = std::transform_reduce(samples.begin(), samples.end(), 0.0f, std::plus(),
                                             [](float sample) { return sample * sample; });
  return energy * voice.volume * voice.volume;
}

}  // namespace

double Sound::Length() const {
  // Until the sound is decoded, the length from the file's head has to do, since `samples` can't
  // be read yet.
  if (!isDecoded.load(std::memory_order_acquire)) return seconds * kSoundRate;
  return static_cast<double>(samples.size() / 2 / static_cast<size_t>(versions));
}

int Sound::PickVersion() {
  // The first pick is random, then they go round: of three versions, 2 is followed by 0 and 1.
  version = version < 0 ? Random().Between(0, versions - 1) : (version + 1) % versions;
  return version;
}

void Mixer::Add(std::shared_ptr<Voice> voice) {
  // The sound begins at its full volume, without a glide that would dull its attack. The caller
  // holds the lock.
  voice->heard = voice->volume;
  voices_.push_back(std::move(voice));
}

void Mixer::Advance(double seconds) {
  const auto lock = Lock();
  if (!isHeard_) {
    for (const auto& voice : voices_) {
      // Nobody hears a fade here, so stopping takes effect at once.
      voice->isOver |= voice->isStopping;
      if (!voice->isPaused && !isPaused_) Move(*voice, seconds * kSoundRate, voice->sound->Length());
    }
  }
  std::erase_if(voices_, [](const auto& voice) { return voice->isOver; });
}

void Mixer::Mix(std::span<int16_t> samples) {
  const auto lock = Lock();
  isHeard_ = true;
  sum_.assign(samples.size(), 0);
  if (!isPaused_) ShareLoudness();
  for (const auto& voice : voices_) MixVoice(*voice);
  std::ranges::transform(sum_, samples.begin(), Limit);
}

void Mixer::ShareLoudness() {
  for (const auto& voice : voices_) {
    // Measured for all voices first, because each share below depends on the energies of the
    // others.
    if (HasJustBegun(*voice) && voice->position == 0) voice->energy = MeasureEnergy(*voice);
  }
  for (const auto& voice : voices_) {
    // Silent sounds are left out, which also keeps the root below from being 0.
    if (!HasJustBegun(*voice) || voice->energy == 0) continue;
    float squares = 0;
    bool begins = false;
    for (const auto& other : voices_) {
      if (!HasJustBegun(*other) || other->sound->series != voice->sound->series) continue;
      squares += other->energy * other->energy;
      begins |= other->position == 0;
    }
    // Shares change only when another sound joins. Otherwise the rest would grow louder as soon as
    // one of them is no longer new.
    if (!begins) continue;
    // Energies of 3 and 4 get shares of 0.6 and 0.8. Energy goes with the square of the volume, so
    // together they have 3 * 0.36 + 4 * 0.64 = 3.64, less than the louder one alone.
    voice->share = voice->energy / std::sqrt(squares);
    // A sound that hasn't been heard yet starts at its share; those already sounding glide to
    // theirs.
    if (voice->position == 0) voice->heard = voice->volume * voice->share;
  }
}

void Mixer::MixVoice(Voice& voice) {
  const Sound& sound = *voice.sound;
  if (sound.isStreamed && !voice.stream) voice.stream = std::make_unique<VorbisStream>(sound.file);
  if (!sound.isStreamed && !sound.isDecoded.load(std::memory_order_acquire)) {
    voice.isOver |= voice.isStopping;
    return;  // it begins as soon as it can
  }
  const size_t length = static_cast<size_t>(std::llround(sound.Length())), wanted = sum_.size() / 2;
  const size_t first = length * static_cast<size_t>(voice.version);
  const bool isHalting = isPaused_ || voice.isPaused || voice.isStopping;
  const float volume = isHalting ? 0 : voice.volume * voice.share;
  for (size_t done = 0; done < wanted && !voice.isOver;) {
    const float missing = volume - voice.heard;
    if (missing == 0 && isHalting) {
      // Now that it is silent, a stopped voice is over, while a paused one keeps its position.
      voice.isOver = voice.isStopping;
      return;
    }
    // Up to the end of the sound, or until the volume is reached.
    const size_t at = std::min(static_cast<size_t>(voice.position), length);
    // At the usual step of 1/240, a change by 0.5 takes about 120 steps. The loop then goes on
    // with the rest of the block at a steady volume.
    const auto changing = static_cast<size_t>(std::ceil(std::abs(missing) / voice.volumeStep));
    const size_t count = std::min({wanted - done, length - at, changing ? changing : wanted});
    const float change = changing ? missing / static_cast<float>(changing) : 0;
    const auto samples =
        sound.isStreamed ? voice.stream->Read(first + at, count) : std::span(sound.samples).subspan(2 * (first + at));
    for (size_t i = 0; i < 2 * count; ++i) {
      sum_[2 * done + i] += (voice.heard + change * static_cast<float>(i / 2)) * samples[i];
    }
    // Set to the exact target, since rounding could leave a tiny rest and the test for 0 above
    // would fail.
    voice.heard = count == changing ? volume : voice.heard + change * static_cast<float>(count);
    done += count;
    // A loop that reaches its end goes on from its start in the next round, within the same block.
    Move(voice, static_cast<double>(count), static_cast<double>(length));
  }
}

}  // namespace velkor::detail
