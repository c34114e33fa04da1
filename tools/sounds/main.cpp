// velkor-sounds <score> <wav>
// velkor-sounds measure
//
// The first writes the sound that a score describes. Each line is a phrase: an instrument, how loud (1 is equally loud
// for all), when it begins, the time from note to note, and the notes. "." is a rest, through which flute and organ
// hold their note; "+" joins what sounds together; times are in seconds:
//
//   bell 0.5  0.0 0.15  D5 . F#5+A5
//
// "loop 4.8" makes a sound without end: what still rings then is heard at its beginning. "from 48" begins another part:
// the times after it count from there.
// "mono" leaves out the second channel of a long sound, which makes its file a fifth smaller.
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

#include "base/files.h"
#include "base/text/text.h"
#include "tools/sounds/levels.h"
#include "tools/sounds/mix.h"

#include <fmt/format.h>

#include <random>

using namespace velkor;
using namespace velkor::sounds;

namespace {

constexpr double kNoteLoudness = -20;    // of a note as an instrument plays it, in LUFS
constexpr double kShortestStereo = 2.5;  // in seconds

struct Score {
  struct Note {
    double begin;
    float loudness;
    double side;
    Sound sound;
  };
  std::vector<Note> notes;
  double loop = 0, from = 0;
  std::string level = "event";
  double volume = 1;
  bool isMono = false;

  bool IsMusic() const { return loop >= 5 || level == kMusic.name; }
};

double ToNumber(std::string_view text) {
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error(fmt::format("\"{}\" is no number", text));
  return number;
}

/// Where a note comes from, between the left (-1) and the right (1): low ones from the middle, as in a band.
double SideOf(std::string_view instrument, std::string_view note) {
  const double width = note.back() < '4' ? 0 : note.back() == '4' ? 0.5 : 1;
  if (instrument == "string" || instrument == "drum") return -0.4 * width;
  if (instrument == "bell" || instrument == "tine") return 0.35 * width;
  return instrument == "wood" ? 0.15 * width : 0;
}

/// What brings it to a level in LUFS.
double GainTo(double level, std::span<const Sound> channels, bool isLoudestPart) {
  return std::pow(10, (level - MeasureLoudness(channels, isLoudestPart)) / 20);
}

void ReadPhrase(std::string_view line, Score& score) {
  std::vector<std::string_view> words = Split(line, ' ');
  std::erase(words, "");
  if (words.empty() || words[0] == "#") return;
  if (words == std::vector<std::string_view>{"mono"}) {
    score.isMono = true;
    return;
  }
  if (words.size() == 2) {
    if (words[0] == "level") {
      score.level = words[1];
    } else if (double* number = words[0] == "loop"     ? &score.loop
                                : words[0] == "from"   ? &score.from
                                : words[0] == "volume" ? &score.volume
                                                       : nullptr) {
      *number = ToNumber(words[1]);
    } else {
      throw std::runtime_error(fmt::format("there is no setting \"{}\"", words[0]));
    }
    return;
  }
  if (words.size() < 5) throw std::runtime_error("a phrase needs an instrument, three numbers and notes");
  const double step = ToNumber(words[3]);
  double begin = score.from + ToNumber(words[2]);
  for (size_t i = 4, next = 4; i < words.size(); i = next) {
    do ++next;
    while (next < words.size() && words[next] == ".");
    const double seconds = step * static_cast<double>(next - i);
    for (std::string_view note : Split(words[i], '+')) {
      if (note == ".") continue;
      Sound sound = Play(words[0], note, seconds);
      const double loudness = ToNumber(words[1]) * GainTo(kNoteLoudness, {&sound, 1}, true);
      score.notes.push_back({begin, static_cast<float>(loudness), SideOf(words[0], note), std::move(sound)});
    }
    begin += seconds;
  }
}

Score ReadScore(const char* file) {
  std::optional<std::string> text = ReadFile(file);
  if (!text) throw std::runtime_error("there is no such file");
  Score score;
  int number = 0;
  for (std::string_view line : Split(*text, '\n')) {
    ++number;
    try {
      ReadPhrase(line, score);
    } catch (const std::exception& error) {
      throw std::runtime_error(fmt::format("line {}: {}", number, error.what()));
    }
  }
  if (score.notes.empty()) throw std::runtime_error("there are no notes");
  return score;
}

Stereo Mix(const Score& score) {
  constexpr double kRoomEnds = 0.5;
  size_t length = 0;
  for (const Score::Note& note : score.notes)
    length = std::max(length, ToSteps(note.begin + kRoomEnds) + note.sound.size());
  if (score.loop > 0) length = ToSteps(score.loop);
  Stereo mix{Sound(length), Sound(length)};
  std::mt19937 random(1);                                                     // the same each time
  std::uniform_real_distribution<double> varied(0, score.IsMusic() ? 1 : 0);  // nobody plays exactly
  for (const Score::Note& note : score.notes) {
    const size_t at = ToSteps(note.begin + 0.008 * varied(random));
    Place(mix, note.sound, at, note.loudness * static_cast<float>(1 - 0.25 * varied(random)), note.side);
  }
  AddRoom(mix, score.loop > 0);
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
  if (score.level == kBackground.name) return kBackground.loudness;
  const auto* level = std::ranges::find(kLevels, score.level, &Level::name);
  if (level == kLevels.end()) throw std::runtime_error(fmt::format("there is no level \"{}\"", score.level));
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

/// Brings it to its place in the order of loudness.
void SetLevel(Stereo& mix, const Score& score) {
  const double wanted = LoudnessOf(score) - 20 * std::log10(score.volume);
  for (int pass = 0; pass < 5; ++pass) {  // limited peaks make it softer again
    const auto gain = static_cast<float>(GainTo(wanted, mix, !score.IsMusic()));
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
  const float silent = 0.008f * FindPeak(mix);
  size_t length = mix[0].size();
  while (length > 0 && std::abs(mix[0][length - 1]) < silent && std::abs(mix[1][length - 1]) < silent) --length;
  const size_t fade = std::min(length, ToSteps(0.05));
  for (Sound& channel : mix) {
    channel.resize(length);
    for (size_t i = 0; i < fade; ++i) channel[length - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
  }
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

}  // namespace

int main(int count, char** arguments) {
  if (count == 2 && arguments[1] == std::string_view("measure")) {
    MeasureInput();
    return 0;
  }
  if (count != 3) {
    fmt::print(stderr, "velkor-sounds <score> <wav>\nvelkor-sounds measure\n");
    return 2;
  }
  try {
    const Score score = ReadScore(arguments[1]);
    Stereo mix = Mix(score);
    if (score.loop == 0) TrimEnd(mix);
    if (score.isMono || mix[0].size() < ToSteps(kShortestStereo)) ToMono(mix);
    if (score.IsMusic()) Compress(mix);
    SetLevel(mix, score);
    WriteFile(arguments[2], ToWav(mix));
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", arguments[1], error.what());
    return 1;
  }
}
