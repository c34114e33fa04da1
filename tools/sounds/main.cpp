// velkor-sounds <score> <wav>
// velkor-sounds measure
// velkor-sounds compare <folder>
//
// The first writes the sound that a score describes, and prints how many versions of it the file has.
// docs/sounds.md describes scores.
//
// "measure" prints how loud the loudest part of a recording is; tools/measure-sound records the running game.
//
// "compare" prints which scores in different folders share a tune: players would take one place for another.

#include "base/files.h"
#include "tools/sounds/levels.h"
#include "tools/sounds/mix.h"
#include "tools/sounds/score.h"

#include <fmt/format.h>

#include <filesystem>
#include <map>
#include <random>
#include <set>

using namespace velkor;
using namespace velkor::sounds;

namespace {

constexpr double kNoteLoudness = -20;    // of a note as an instrument plays it, in LUFS
constexpr double kShortestStereo = 2.5;  // in seconds
constexpr double kMomentsAbove = 2;      // of music, in dB: they stay below a small win

/// Where a note comes from, between the left (-1) and the right (1): low ones from the middle, as in a band.
double SideOf(std::string_view instrument, std::string_view note) {
  const double width = note.back() < '4' ? 0 : note.back() == '4' ? 0.5 : 1;
  if (instrument == "string" || instrument == "drum") return -0.4 * width;
  if (instrument == "bell" || instrument == "tine") return 0.35 * width;
  return instrument == "wood" ? 0.15 * width : 0;
}

double GainOf(double decibels) { return std::pow(10, decibels / 20); }

/// Synthesises each note once, however often it returns.
class NoteCache {
 public:
  /// As loud as any other.
  const Sound& Find(const Note& note) {
    Sound& sound = sounds_[{note.instrument, note.pitch, std::lround(1000 * note.length)}];
    if (!sound.empty()) return sound;
    sound = Play(note.instrument, note.pitch, note.length);
    const auto gain = static_cast<float>(GainOf(kNoteLoudness - MeasureLoudness({&sound, 1}, true)));
    for (float& sample : sound) sample *= gain;
    return sound;
  }

 private:
  std::map<std::tuple<std::string_view, std::string_view, long>, Sound> sounds_;
};

Stereo Mix(const Score& score, size_t version, NoteCache& cache) {
  constexpr double kRoomEnds = 0.5;
  const std::vector<Note> notes = score.Notes(version);
  size_t length = 0;
  for (const Note& note : notes) length = std::max(length, ToSteps(note.begin + kRoomEnds) + cache.Find(note).size());
  if (length == 0) throw std::runtime_error("there are no notes");
  if (score.Loop() > 0) length = ToSteps(score.Loop());
  Stereo mix{Sound(length), Sound(length)};
  std::mt19937 random(1);                                                     // the same each time
  std::uniform_real_distribution<double> varied(0, score.IsMusic() ? 1 : 0);  // nobody plays exactly
  for (const Note& note : notes) {
    const size_t at = ToSteps(note.begin + 0.008 * varied(random));
    const auto loudness = static_cast<float>(note.loudness * (1 - 0.25 * varied(random)));
    Place(mix, cache.Find(note), at, loudness, SideOf(note.instrument, note.pitch));
  }
  AddRoom(mix, score.Loop() > 0);
  return mix;
}

float FindPeak(const Stereo& mix) {
  float peak = 0;
  for (const Sound& channel : mix) {
    for (float sample : channel) peak = std::max(peak, std::abs(sample));
  }
  return peak;
}

/// Makes both channels the same.
void ToMono(Stereo& mix) {
  std::ranges::transform(mix[0], mix[1], mix[0].begin(), [](float left, float right) { return (left + right) / 2; });
  mix[1] = mix[0];
}

double LoudnessOf(const Score& score) {
  if (score.IsMusic()) return kMusic.loudness;
  if (score.Level() == kBackground.name) return kBackground.loudness;
  const auto* level = std::ranges::find(kLevels, score.Level(), &Level::name);
  if (level == kLevels.end()) throw std::runtime_error(fmt::format("there is no level \"{}\"", score.Level()));
  return level->loudness;
}

/// Turns peaks down for a few milliseconds, as a limiter does.
void LimitPeaks(Stereo& mix) {
  constexpr float kHighest = 0.8f;
  constexpr size_t kAhead = kRate / 200;
  std::vector<float> gains(mix[0].size() + 2 * kAhead, 1);
  for (size_t i = 0; i < mix[0].size(); ++i) {
    const float peak = std::max(std::abs(mix[0][i]), std::abs(mix[1][i]));
    if (peak <= kHighest) continue;
    for (size_t j = i; j <= i + 2 * kAhead; ++j) gains[j] = std::min(gains[j], kHighest / peak);
  }
  // The mean over the time around a peak still contains its own gain only.
  double sum = std::accumulate(gains.begin(), gains.begin() + kAhead, 0.0);
  for (size_t i = 0; i < mix[0].size(); ++i) {
    sum += gains[i + kAhead];
    for (Sound& channel : mix) channel[i] *= static_cast<float>(sum / (kAhead + 1));
    sum -= gains[i];
  }
}

/// Brings it to its place in the order of loudness. Of music all of it counts, of anything else the loudest part.
void SetLevel(Stereo& mix, const Score& score) {
  const double wanted = LoudnessOf(score) - 20 * std::log10(score.Volume());
  for (int pass = 0; pass < 5; ++pass) {  // limited peaks make it softer again
    const auto gain = static_cast<float>(GainOf(wanted - MeasureLoudness(mix, !score.IsMusic())));
    for (Sound& channel : mix) {
      for (float& sample : channel) sample *= gain;
    }
    LimitPeaks(mix);
  }
  const double missing = wanted - MeasureLoudness(mix, !score.IsMusic());
  if (missing > 0.3) throw std::runtime_error(fmt::format("its peaks keep it {:.1f} dB below its level", missing));
}

/// Cuts off what nobody hears any more, and fades what is left.
void TrimEnd(Stereo& mix) {
  const float silent = 0.015f * FindPeak(mix);
  size_t length = mix[0].size();
  while (length > 0 && std::abs(mix[0][length - 1]) < silent && std::abs(mix[1][length - 1]) < silent) --length;
  const size_t fade = std::min(length, ToSteps(0.05));
  for (Sound& channel : mix) {
    channel.resize(length);
    for (size_t i = 0; i < fade; ++i) channel[length - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
  }
}

Stereo Render(const Score& score, size_t version, NoteCache& cache) {
  Stereo mix = Mix(score, version, cache);
  if (score.Loop() == 0) TrimEnd(mix);
  if (score.IsMono() || mix[0].size() < ToSteps(kShortestStereo)) ToMono(mix);
  if (score.IsMusic()) {
    for (int pass = 0; pass < 3; ++pass) Compress(mix);  // later ones find what still stands out
    LimitMoments(mix, kMomentsAbove);
  }
  SetLevel(mix, score);
  return mix;
}

/// All versions, one after another and equally long.
Stereo RenderVersions(const Score& score) {
  constexpr double kPause = 0.03;  // the codec smears sounds a little
  NoteCache cache;
  if (score.Versions() == 1) return Render(score, 0, cache);
  std::vector<Stereo> versions;
  size_t length = 0;
  for (size_t i = 0; i < score.Versions(); ++i) {
    versions.push_back(Render(score, i, cache));
    length = std::max(length, versions.back()[0].size() + ToSteps(kPause));
  }
  Stereo all;
  for (Stereo& version : versions) {
    for (size_t i = 0; i < all.size(); ++i) {
      version[i].resize(length);
      all[i].insert(all[i].end(), version[i].begin(), version[i].end());
    }
  }
  return all;
}

/// 16 bits a channel. Short sounds have only one, which makes their files a quarter smaller.
std::string ToWav(const Stereo& mix) {
  const bool isMono = mix[0] == mix[1];
  const std::span<const Sound> channels(mix.data(), isMono ? 1 : 2);
  std::string file;
  auto add = [&file](auto number) { file.append(reinterpret_cast<const char*>(&number), sizeof number); };
  const auto bytes = static_cast<uint32_t>(mix[0].size() * 2 * channels.size());
  file += "RIFF";
  add(bytes + 36);
  file += "WAVEfmt ";
  add(uint32_t{16});
  add(uint16_t{1});
  add(static_cast<uint16_t>(channels.size()));
  add(uint32_t{kRate});
  add(static_cast<uint32_t>(kRate * 2 * channels.size()));
  add(static_cast<uint16_t>(2 * channels.size()));
  add(uint16_t{16});
  file += "data";
  add(bytes);
  for (size_t i = 0; i < mix[0].size(); ++i) {
    for (const Sound& channel : channels) add(static_cast<int16_t>(std::lround(32767 * channel[i])));
  }
  return file;
}

/// Prints how loud the loudest part of a recording is: stereo with 16 bits and `kRate`, from the standard input.
void MeasureInput() {
  Stereo recording;
  for (std::array<int16_t, 2> step; std::fread(step.data(), sizeof step, 1, stdin) == 1;) {
    for (size_t i = 0; i < step.size(); ++i) recording[i].push_back(static_cast<float>(step[i]) / 32768);
  }
  if (!recording[0].empty()) fmt::print("{:.1f}\n", MeasureLoudness(recording, true));
}

/// As many notes of a tune as it takes to recognise it, in any key and tempo.
struct TunePhrase {
  static constexpr size_t kNotes = 8;

  TunePhrase(const std::vector<TuneNote>& tune, size_t at) {
    size_t unit = 0;
    for (size_t i = 0; i < kNotes; ++i) {
      keys[i] = tune[at + i].key;
      if (i > 0) unit = std::gcd(unit, rhythm[i - 1] = tune[at + i].step - tune[at + i - 1].step);
    }
    for (size_t& length : rhythm) length /= unit;
  }

  /// Notes of equal length are a scale, a broken chord or the like, which are everybody's.
  bool IsRun() const {
    return std::ranges::all_of(rhythm, [](size_t length) { return length == 1; });
  }
  /// Of a phrase in the same rhythm. A tune in minor differs from the same in major by half tones.
  bool SoundsLike(const TunePhrase& other) const {
    std::array<int, kNotes> distances;
    std::ranges::transform(keys, other.keys, distances.begin(), std::minus());
    const auto [least, most] = std::ranges::minmax(distances);
    return most - least <= 2;
  }
  std::string ToText() const {
    constexpr std::array kNames{"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
    std::string text;
    for (int key : keys) text += fmt::format(" {}", kNames[static_cast<size_t>(key) % kNames.size()]);
    return text;
  }

  std::array<int, kNotes> keys;
  std::array<size_t, kNotes - 1> rhythm;  // from note to note
};

std::vector<std::vector<TuneNote>> ReadTunes(const std::filesystem::path& folder, const std::filesystem::path& score) {
  try {
    return Score(*ReadFile(folder / score)).Tunes();
  } catch (const std::exception& error) {
    throw std::runtime_error(fmt::format("{}: {}", score.string(), error.what()));
  }
}

/// Prints which scores share a phrase without sharing the folder.
void CompareTunes(const std::filesystem::path& folder) {
  struct Place {
    TunePhrase phrase;
    std::filesystem::path score;
  };
  std::map<decltype(TunePhrase::rhythm), std::vector<Place>> places;
  std::map<std::string, std::string> alike;  // the first phrase of each two scores
  std::set<std::filesystem::path> scores;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    const bool isScore = entry.path().extension() == ".score" && entry.is_regular_file();
    if (isScore) scores.insert(entry.path().lexically_relative(folder));
  }
  for (const std::filesystem::path& score : scores) {
    for (const std::vector<TuneNote>& tune : ReadTunes(folder, score)) {
      for (size_t at = 0; at + TunePhrase::kNotes <= tune.size(); ++at) {
        const TunePhrase phrase(tune, at);
        if (phrase.IsRun()) continue;
        std::vector<Place>& others = places[phrase.rhythm];
        for (const Place& other : others) {
          if (*other.score.begin() == *score.begin() || !phrase.SoundsLike(other.phrase)) continue;
          alike.try_emplace(fmt::format("{} sounds like {}", score.string(), other.score.string()),
                            fmt::format("{} and{}", phrase.ToText(), other.phrase.ToText()));
        }
        others.push_back({phrase, score});
      }
    }
  }
  for (const auto& [both, phrases] : alike) fmt::print("{}:{}\n", both, phrases);
}

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && arguments[1] == std::string_view("measure")) {
    MeasureInput();
    return 0;
  }
  if (count != 3) {
    fmt::print(stderr, "velkor-sounds <score> <wav>\nvelkor-sounds measure\nvelkor-sounds compare <folder>\n");
    return 2;
  }
  try {
    if (arguments[1] == std::string_view("compare")) {
      CompareTunes(arguments[2]);
      return 0;
    }
    std::optional<std::string> text = ReadFile(arguments[1]);
    if (!text) throw std::runtime_error("there is no such file");
    const Score score(*text);
    WriteFile(arguments[2], ToWav(RenderVersions(score)));
    fmt::print("{}\n", score.Versions());
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", arguments[1], error.what());
    return 1;
  }
}
