#pragma once

#include "engine/audio/vorbis_stream.h"

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <span>
#include <string>
#include <vector>

namespace velkor::detail {

/// Steps a second; each has a sample for the left and one for the right.
inline constexpr int kSoundRate = 48000;

struct Sound {
  std::string series;  // its name without the number at the end: that of "Landed0" is "Landed"
  /// Of one version, in steps.
  double Length() const;
  /// They take turns, so that none is heard more often than the others.
  int PickVersion();

  std::string file;         // until it is decoded
  bool isStreamed = false;  // never decoded as a whole: each voice decodes what it plays
  double seconds = 0;       // of one version
  std::vector<int16_t> samples;
  std::atomic<bool> isDecoded = false;
  bool isPrepared = false;  // only the main thread asks
  int versions = 1;         // equally long, one after another
  int version = -1;         // the latest one that was picked
};

/// A sound that is being played.
struct Voice {
  std::shared_ptr<Sound> sound;
  int version = 0;
  std::unique_ptr<VorbisStream> stream;
  float ownVolume = 1, volume = 1;
  float energy = 0, share = 1;  // how loud it is, and what is left of that beside others
  double position = 0;          // in steps
  bool isLooping = false, isPaused = false, isStopping = false;
  bool isOver = false;
  float heard = 0;  // the volume that was reached
  /// How fast it changes: from silent to full in 5 ms, since sudden changes would crack.
  float volumeStep = 1.0f / (0.005f * kSoundRate);
};

/// Adds up what all voices play. Short sounds of one series that begin within a tenth of a second, such as those of
/// several reels, are together no louder than the loudest of them, which stands out: many reels that stop at once don't
/// matter more than one of them, and what their symbols play is heard over them. Voices are changed and read with the
/// mixer locked. Only streams allocate memory on the audio thread.
class Mixer {
 public:
  [[nodiscard]] std::unique_lock<std::mutex> Lock() { return std::unique_lock(mutex_); }

  void Add(std::shared_ptr<Voice> voice);
  /// All voices halt, and go on from there.
  void SetPaused(bool isPaused) { isPaused_ = isPaused; }
  /// Fills a piece of sound. From now on the audio device drives the time.
  void Mix(std::span<int16_t> samples);
  /// Lets time pass when nobody listens, and forgets voices that are over.
  void Advance(double seconds);

 private:
  /// Among the short sounds of each series that have just begun.
  void ShareLoudness();
  void MixVoice(Voice& voice);

  std::mutex mutex_;
  std::vector<std::shared_ptr<Voice>> voices_;
  std::vector<float> sum_;
  bool isHeard_ = false, isPaused_ = false;
};

}  // namespace velkor::detail
