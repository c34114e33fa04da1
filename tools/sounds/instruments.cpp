#include "tools/sounds/instruments.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>
#include <random>
#include <stdexcept>

namespace velkor::sounds {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;

struct Overtone {
  double ratio;  // to the note's pitch
  float loudness;
  double seconds;  // until hardly anything is left
};

std::vector<Overtone> OvertonesOf(std::string_view instrument) {
  if (instrument == "wood") return {{1, 1, 0.45}, {3.93, 0.35f, 0.16}, {9.2, 0.12f, 0.05}};
  if (instrument == "bell") {
    return {{1, 1, 2.2}, {1.003, 0.4f, 2}, {2.76, 0.4f, 1.1}, {5.4, 0.16f, 0.5}, {8.9, 0.06f, 0.2}};
  }
  if (instrument == "string") {
    return {{1, 1, 1.9},      {2, 0.62f, 1.1},  {3, 0.36f, 0.79}, {4, 0.16f, 0.63},
            {5, 0.11f, 0.52}, {6, 0.08f, 0.45}, {7, 0.04f, 0.4},  {8, 0.03f, 0.36}};
  }
  throw std::runtime_error(fmt::format("there is no instrument \"{}\"", instrument));
}

double PitchOf(std::string_view note) {
  constexpr std::string_view kLetters = "C D EF G A B";
  const size_t letter = note.empty() || note[0] == ' ' ? kLetters.npos : kLetters.find(note[0]);
  const int octave = note.size() < 2 ? -1 : note.back() - '0';
  const std::string_view sign = note.size() == 3 ? note.substr(1, 1) : "";
  if (letter == kLetters.npos || octave < 0 || octave > 9 || note.size() > 3 ||
      (note.size() == 3 && sign != "#" && sign != "b")) {
    throw std::runtime_error(fmt::format("\"{}\" is no note", note));
  }
  const int halfTones = static_cast<int>(letter) + (sign == "#") - (sign == "b") + 12 * octave;
  return 440 * std::exp2((halfTones - 57) / 12.0);
}

/// Cloth, paper, a handful of coins: noise that swells and fades, the brighter the higher its pitch.
Sound Rustle(double pitch) {
  std::mt19937 random(1);  // the same each time
  std::uniform_real_distribution<float> noise(-1, 1);
  Sound sound(ToSteps(0.22));
  const auto share = static_cast<float>(std::min(0.9, kTurn * pitch / kRate));
  float fast = 0, slow = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const float white = noise(random), part = static_cast<float>(i) / static_cast<float>(sound.size());
    fast += share * (white - fast);
    slow += share / 4 * (white - slow);
    sound[i] = 2.5f * (fast - slow) * std::sqrt(part) * (1 - part) * (1 - part);
  }
  return sound;
}

/// A breathy note that swells and gains vibrato.
Sound Flute(double pitch) {
  constexpr double kLength = 0.8;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> noise(-1, 1);
  Sound sound(ToSteps(kLength));
  double phase = 0, breath = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double seconds = static_cast<double>(i) / kRate, part = seconds / kLength;
    phase += kTurn * pitch * (1 + 0.008 * part * std::sin(kTurn * 5.2 * seconds)) / kRate;
    breath += 0.15 * (noise(random) - breath);
    const double tone = std::sin(phase) + 0.22 * std::sin(2 * phase) + 0.08 * std::sin(3 * phase) + 0.08 * breath;
    sound[i] = static_cast<float>(tone * (1 - std::exp(-seconds / 0.035)) * (1 + std::cos(kTurn / 2 * part)) / 2);
  }
  return sound;
}

}  // namespace

Sound Play(std::string_view instrument, std::string_view note) {
  const double pitch = PitchOf(note);
  if (instrument == "rustle") return Rustle(pitch);
  if (instrument == "flute") return Flute(pitch);
  const double lasting = std::min(1.6, std::pow(440 / pitch, 0.4));  // low notes ring longer
  Sound sound;
  for (const Overtone& overtone : OvertonesOf(instrument)) {
    const double frequency = pitch * overtone.ratio;
    if (frequency > kRate / 2.5) continue;
    const size_t length = ToSteps(overtone.seconds * lasting);
    if (sound.size() < length) sound.resize(length);
    for (size_t i = 0; i < length; ++i) {
      const double seconds = static_cast<double>(i) / kRate;
      sound[i] += overtone.loudness * static_cast<float>(std::exp(-6.9 * seconds / (overtone.seconds * lasting)) *
                                                         std::sin(kTurn * frequency * seconds));
    }
  }
  constexpr size_t kAttack = 60;  // or it would begin with a crack
  for (size_t i = 0; i < kAttack; ++i) sound[i] *= static_cast<float>(i) / kAttack;
  return sound;
}

Sound AddEcho(const Sound& sound, const std::array<int, 3>& delays, bool isLoop) {
  Sound result = sound;
  for (const int delay : delays) {
    Sound line(delay);
    float dark = 0;
    size_t place = 0;
    for (int pass = isLoop ? 0 : 1; pass < 2; ++pass) {  // a loop is heard with the end of its last pass
      for (size_t i = 0; i < sound.size(); ++i) {
        const float back = line[place];
        dark += 0.35f * (back - dark);
        line[place] = sound[i] + 0.62f * dark;
        place = (place + 1) % line.size();
        if (pass == 1) result[i] += 0.11f * back;
      }
    }
  }
  return result;
}

}  // namespace velkor::sounds
