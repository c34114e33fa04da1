// velkor-sounds <score> <wav>
// velkor-sounds measure
// velkor-sounds compare <folder>
//
// The first writes the sound that a score describes, and prints how many versions of it the file has. Each line is a
// phrase: an instrument, how loud (1 is equally loud for all), when it begins, the time from note to note, and the
// notes. "." is a rest, through which what is held goes on; "-" ends it; "+" joins what sounds together. Times are in
// seconds:
//
//   bell 0.5  0.0 0.15  D5 . F#5+A5
//
// "|" separates versions, which take turns. The phrases change together: with two of one and three of another there are
// six. What is heard more than sixty times an hour should have several.
//
//   bell 0.5  0.0 0.15  D5 F#5 A5 | A5 . D6 | F#5 A5 . D6
//
// "loop 4.8" makes a sound without end: what still rings then is heard at its beginning. "mono" leaves out the second
// channel of a long sound, which makes its file a fifth smaller.
//
// Music consists of parts: "part tune 12" begins one that lasts 12 seconds, and its times count from there. "play" says
// in which order they are heard, and which of them together. Without it, each is heard once:
//
//   play harp harp+tune harp+tune bridge harp+tune
//
// Phrases of 0.45 and more lead, and are what players know a place by; bass and chords are softer.
//
// "swell 0.4" lets a sound begin at 0.4 of its loudness and grow until its last note.
//
// "level small" gives the sound its place in the order of loudness, which levels.h describes. Without it, a loop of
// five seconds or more is music, and anything else an "event". "volume 0.5" tells that the program plays the sound at
// half volume, so that it's equally loud in the end. A sound whose peaks don't allow its level is an error. "#" and a
// blank begin a comment.
//
// Sounds fit over any music: music keeps to the notes of D or G major, and other sounds to D, E, F#, G, A and B, which
// both have. Only the fanfares of big wins don't, and the music is softer meanwhile.
//
// "measure" prints how loud the loudest part of a recording is; tools/measure-sound records the running game.
//
// "compare" fails when scores in different folders share six notes of a tune, in whichever octave and rhythm: players
// would take one place for another. A folder may use its own tune everywhere, and another's in another key.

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

constexpr size_t kPhrase = 6;
using TunePhrase = std::array<int, kPhrase>;

/// Six notes of a tune, moved by octaves so that the first is in the lowest one.
TunePhrase PhraseAt(const std::vector<int>& tune, size_t at) {
  TunePhrase phrase;
  for (size_t i = 0; i < kPhrase; ++i) phrase[i] = tune[at + i] - tune[at] / 12 * 12;
  return phrase;
}

std::string ToText(const TunePhrase& phrase) {
  constexpr std::array kNames{"C", "C#", "D", "D#", "E", "F", "F#", "G", "G#", "A", "A#", "B"};
  std::string text;
  for (int key : phrase) text += fmt::format(" {}", kNames[static_cast<size_t>(key + 120) % kNames.size()]);
  return text;
}

/// Prints which scores share a phrase without sharing the folder, and answers whether there are any.
bool CompareTunes(const std::filesystem::path& folder) {
  struct Place {
    std::filesystem::path folder, score;
  };
  std::map<TunePhrase, Place> places;
  std::map<std::string, TunePhrase> faults;
  std::set<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
    if (entry.is_regular_file()) files.insert(entry.path());
  }
  for (const std::filesystem::path& file : files) {
    const std::filesystem::path path = file.lexically_relative(folder);
    const Place here{path.has_parent_path() ? *path.begin() : "", path};
    for (const std::vector<int>& tune : Score(*ReadFile(file)).Tunes()) {
      for (size_t at = 0; at + kPhrase <= tune.size(); ++at) {
        const auto& [phrase, first] = *places.try_emplace(PhraseAt(tune, at), here).first;
        if (first.folder == here.folder) continue;
        faults.try_emplace(fmt::format("{} has a phrase of {}", here.score.string(), first.score.string()), phrase);
      }
    }
  }
  for (const auto& [fault, phrase] : faults) fmt::print("{}:{}\n", fault, ToText(phrase));
  return !faults.empty();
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
    if (arguments[1] == std::string_view("compare")) return CompareTunes(arguments[2]);
    std::optional<std::string> text = ReadFile(arguments[1]);
    if (!text) throw std::runtime_error("there is no such file");
    const Score score(std::move(*text));
    WriteFile(arguments[2], ToWav(RenderVersions(score)));
    fmt::print("{}\n", score.Versions());
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", arguments[1], error.what());
    return 1;
  }
}
