// velkor-sounds <score> <wav>
// Writes the sound that a score describes. Each line is a phrase: an instrument, how loud, when it begins, the time
// from note to note, and the notes. "." is a rest, "+" joins what sounds together, times are in seconds:
//
//   bell 0.5  0.0 0.15  D5 . F#5+A5
//
// "loop 4.8" makes a sound without end: what still rings then is heard at its beginning. "#" and a blank begin a
// comment.

#include "base/files.h"
#include "base/text/text.h"
#include "tools/sounds/instruments.h"

#include <fmt/format.h>

using namespace velkor;
using namespace velkor::sounds;

namespace {

struct Score {
  struct Note {
    double begin;
    float loudness;
    Sound sound;
  };
  std::vector<Note> notes;
  double loop = 0;
};

double ToNumber(std::string_view text) {
  double number = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size())
    throw std::runtime_error(fmt::format("\"{}\" is no number", text));
  return number;
}

void ReadPhrase(std::string_view line, Score& score) {
  std::vector<std::string_view> words = Split(line, ' ');
  std::erase(words, "");
  if (words.empty() || words[0] == "#") return;
  if (words[0] == "loop" && words.size() == 2) {
    score.loop = ToNumber(words[1]);
    return;
  }
  if (words.size() < 5) throw std::runtime_error("a phrase needs an instrument, three numbers and notes");
  double begin = ToNumber(words[2]);
  for (size_t i = 4; i < words.size(); ++i, begin += ToNumber(words[3])) {
    for (std::string_view note : Split(words[i], '+')) {
      if (note != ".") score.notes.push_back({begin, static_cast<float>(ToNumber(words[1])), Play(words[0], note)});
    }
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

Sound Mix(const Score& score) {
  constexpr double kEchoEnds = 0.25;
  size_t length = 0;
  for (const Score::Note& note : score.notes)
    length = std::max(length, ToSteps(note.begin + kEchoEnds) + note.sound.size());
  if (score.loop > 0) length = ToSteps(score.loop);
  Sound mixed(length);
  for (const Score::Note& note : score.notes) {
    size_t at = ToSteps(note.begin);
    for (float sample : note.sound) mixed[at++ % length] += note.loudness * sample;
  }
  return mixed;
}

/// Cuts off what nobody hears any more.
void TrimEnd(Sound& left, Sound& right) {
  auto isHeard = [](float sample) { return std::abs(sample) > 0.001f; };
  while (!left.empty() && !isHeard(left.back()) && !isHeard(right.back())) {
    left.pop_back();
    right.pop_back();
  }
}

/// Two channels of 16 bits.
std::string ToWav(const Sound& left, const Sound& right) {
  std::string file;
  auto add = [&file](auto number) { file.append(reinterpret_cast<const char*>(&number), sizeof number); };
  const auto bytes = static_cast<uint32_t>(left.size() * 4);
  file += "RIFF";
  add(bytes + 36);
  file += "WAVEfmt ";
  add(uint32_t{16});
  add(uint16_t{1});
  add(uint16_t{2});
  add(uint32_t{kRate});
  add(uint32_t{kRate * 4});
  add(uint16_t{4});
  add(uint16_t{16});
  file += "data";
  add(bytes);
  float loudest = 0;
  for (const Sound* ear : {&left, &right}) {
    for (float sample : *ear) loudest = std::max(loudest, std::abs(sample));
  }
  const float scale = 32767 * std::min(0.5f, 0.95f / loudest);
  for (size_t i = 0; i < left.size(); ++i) {
    add(static_cast<int16_t>(scale * left[i]));
    add(static_cast<int16_t>(scale * right[i]));
  }
  return file;
}

}  // namespace

int main(int count, char** arguments) {
  if (count != 3) {
    fmt::print(stderr, "velkor-sounds <score> <wav>\n");
    return 2;
  }
  try {
    const Score score = ReadScore(arguments[1]);
    const Sound mixed = Mix(score);
    const bool isLoop = score.loop > 0;
    Sound left = AddEcho(mixed, {1733, 2309, 2917}, isLoop), right = AddEcho(mixed, {1867, 2203, 3079}, isLoop);
    if (!isLoop) TrimEnd(left, right);
    WriteFile(arguments[2], ToWav(left, right));
  } catch (const std::exception& error) {
    fmt::print(stderr, "{}: {}\n", arguments[1], error.what());
    return 1;
  }
}
