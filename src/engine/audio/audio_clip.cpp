/*
 * Reads just enough from the head and tail of a sound file's bytes to learn its length, its number
 * of versions and whether it can be streamed, without decoding it. The constructor hands the bytes
 * to one reader after another, then keeps them in the shared `Sound`. The order counts: the length
 * is divided by the number of versions, and the choice to stream needs both the length and a file
 * that `ReadLength` has accepted.
 */
#include "engine/audio/audio_clip.h"

#include "engine/audio/mixer.h"

#include <charconv>
#include <cstring>

namespace velkor {
namespace {

constexpr std::string_view kVorbis("\x01vorbis", 7);  // begins the identification header

template <class T>
T ReadNumber(std::string_view file, size_t at) {
  T number;
  if (at + sizeof number > file.size()) throw SoundError("The file ends in its head.");
  std::memcpy(&number, file.data() + at, sizeof number);
  return number;
}

double ReadWavLength(std::string_view file) {
  double bytesPerSecond = 0;
  for (size_t at = 12; at + 8 <= file.size();) {
    auto size = ReadNumber<uint32_t>(file, at + 4);
    if (file.substr(at, 4) == "fmt ") bytesPerSecond = ReadNumber<uint32_t>(file, at + 16);
    if (file.substr(at, 4) == "data") {
      // The chunk may claim more than the file holds, so only bytes that are there count: 96000 of
      // them at 192000 a second make 0.5 s. Without a "fmt " chunk before it, the division by 0
      // gives a value that `ReadLength` refuses.
      return static_cast<double>(std::min<size_t>(size, file.size() - at - 8)) / bytesPerSecond;
    }
    // Chunks are padded to an even size: one of 5 bytes takes 8 + 5 + 1 = 14.
    at += 8 + static_cast<size_t>(size) + size % 2;
  }
  throw SoundError("There is no sound in the file.");
}

/// The last page tells how many steps there are up to its end.
double ReadOggLength(std::string_view file) {
  const size_t head = file.find(kVorbis), lastPage = file.rfind("OggS");
  if (head == file.npos) throw SoundError("The file is Ogg, but not Vorbis.");
  return static_cast<double>(ReadNumber<int64_t>(file, lastPage + 6)) / ReadNumber<uint32_t>(file, head + 12);
}

/// Only Ogg files have comments, in their second page.
int ReadVersions(std::string_view file) {
  constexpr std::string_view kComment = "VERSIONS=";
  constexpr size_t kFirstPages = 1000;
  constexpr int kMost = 100;
  const std::string_view head = file.substr(0, kFirstPages);
  const size_t at = head.find(kComment);
  int versions = 1;
  // Without a readable number, `versions` stays 1. A 0 is raised to 1 below, so that the length
  // can be divided by it.
  if (at != head.npos) std::from_chars(head.data() + at + kComment.size(), head.data() + head.size(), versions);
  return std::clamp(versions, 1, kMost);
}

/// In seconds. Decoded, a second takes 192 kB.
constexpr double kShortestStream = 5;

/// Streams aren't resampled.
bool CanBeStreamed(std::string_view file) {
  if (!file.starts_with("OggS")) return false;
  const size_t head = file.find(kVorbis);
  return ReadNumber<uint8_t>(file, head + 11) <= 2 && ReadNumber<uint32_t>(file, head + 12) == detail::kSoundRate;
}

double ReadLength(std::string_view file) {
  double seconds = 0;
  if (file.starts_with("RIFF") && file.find("WAVE", 8) == 8) {
    seconds = ReadWavLength(file);
  } else if (file.starts_with("OggS")) {
    seconds = ReadOggLength(file);
  } else {
    throw SoundError("The file is neither WAV nor Ogg Vorbis.");
  }
  if (!std::isfinite(seconds) || seconds < 0) throw SoundError("The file's length makes no sense.");
  return seconds;
}

}  // namespace

AudioClip::AudioClip(std::string name, std::string file)
    : name_(std::move(name)), sound_(std::make_shared<detail::Sound>()) {
  // "Landed12" gives "Landed". For a name of digits alone, `npos + 1` wraps to 0 and the series is
  // empty.
  sound_->series = name_.substr(0, name_.find_last_not_of("0123456789") + 1);
  sound_->versions = ReadVersions(file);
  sound_->seconds = ReadLength(file) / sound_->versions;
  sound_->isStreamed = sound_->seconds >= kShortestStream && CanBeStreamed(file);
  // Moved last, since the readers above need the bytes.
  sound_->file = std::move(file);
}

double AudioClip::Length() const { return sound_->seconds; }

}  // namespace velkor
