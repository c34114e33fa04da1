#include "tools/sounds/instruments.h"

#include <fmt/format.h>

#include <cmath>
#include <numbers>
#include <random>
#include <stdexcept>

namespace velkor::sounds {
namespace {

constexpr double kTurn = 2 * std::numbers::pi;

struct Partial {
  double ratio;  // to the note's pitch
  double loudness;
  double seconds;  // until hardly anything is left
};

struct Instrument {
  std::vector<Partial> partials;
  double knock = 0;      // how loud the noise of the stroke is
  double detuning = 0;   // between the two halves of each partial, which makes it shimmer
  bool isMetal = false;  // without a wooden body
};

/// A string plucked at a sixth of its length. It is a little stiff, so high partials are sharp.
Instrument String() {
  Instrument string{.partials = {}, .knock = 0.25, .detuning = 0.0012};
  for (int i = 1; i <= 12; ++i) {
    const double loudness = std::abs(std::sin(kTurn / 2 * i / 6.3)) / (0.5 * i);
    string.partials.push_back({i * std::sqrt(1 + 0.0002 * i * i), loudness, 3 / (1 + 0.35 * (i - 1))});
  }
  return string;
}

Instrument FindInstrument(std::string_view name) {
  if (name == "string") return String();
  if (name == "wood") return {{{1, 1, 0.42}, {3.93, 0.3, 0.15}, {9.2, 0.1, 0.05}}, 0.5};
  if (name == "drum") return {{{1, 1, 0.4}, {1.59, 0.5, 0.26}, {2.14, 0.3, 0.2}, {2.65, 0.2, 0.15}}, 0.6};
  if (name == "bell") {
    return {{{0.5, 0.12, 1.6}, {1, 1, 2}, {2.01, 0.25, 1.2}, {2.76, 0.3, 0.9}, {5.4, 0.12, 0.4}}, 0.12, 0.0016};
  }
  if (name == "tine") return {{{1, 1, 2.2}, {2.01, 0.14, 0.9}, {6.27, 0.16, 0.14}}, 0.2, 0.0008};
  if (name == "coin") {
    return {{{1, 0.7, 0.7}, {1.52, 0.4, 0.4}, {2.44, 0.8, 0.5}, {3.2, 0.5, 0.35}, {4.41, 0.4, 0.2}}, 0.3, 0.003, true};
  }
  throw std::runtime_error(fmt::format("there is no instrument \"{}\"", name));
}

}  // namespace

int KeyOf(std::string_view note) {
  constexpr std::string_view kLetters = "C D EF G A B";
  const size_t letter = note.empty() || note[0] == ' ' ? kLetters.npos : kLetters.find(note[0]);
  const int octave = note.size() < 2 ? -1 : note.back() - '0';
  const std::string_view sign = note.size() == 3 ? note.substr(1, 1) : "";
  if (letter == kLetters.npos || octave < 0 || octave > 9 || note.size() > 3 ||
      (note.size() == 3 && sign != "#" && sign != "b")) {
    throw std::runtime_error(fmt::format("\"{}\" is no note", note));
  }
  return static_cast<int>(letter) + (sign == "#") - (sign == "b") + 12 * octave;
}

namespace {

double PitchOf(std::string_view note) { return 440 * std::exp2((KeyOf(note) - KeyOf("A4")) / 12.0); }

/// How loud a wooden body makes a frequency. It has resonances of its own, and damps what would be shrill.
double Resonance(double frequency) {
  double gain = 0.75;
  for (const double own : {196.0, 415.0, 930.0}) {
    const double distance = 3 * std::log2(frequency / own);
    gain += 0.45 * std::exp(-distance * distance);
  }
  return gain / (1 + std::pow(frequency / 4200, 2));
}

/// Adds a sine that dies away.
void AddPartial(Sound& sound, double frequency, double loudness, double seconds) {
  const size_t length = ToSteps(seconds);
  if (sound.size() < length) sound.resize(length);
  const double damping = std::exp(-6.9 / (seconds * kRate)), turn = kTurn * frequency / kRate;
  const double back = 2 * damping * std::cos(turn), back2 = damping * damping;
  double last = -loudness * std::sin(turn) / damping, now = 0;  // a resonator that has just been struck
  for (size_t i = 0; i < length; ++i) {
    sound[i] += static_cast<float>(now);
    last = std::exchange(now, back * now - back2 * last);
  }
}

/// The short noise of a mallet or a fingernail.
void AddKnock(Sound& sound, double pitch, double loudness) {
  std::mt19937 random(1);  // the same each time
  std::uniform_real_distribution<double> noise(-1, 1);
  const double share = std::min(0.2, 4 * kTurn * pitch / kRate);
  double soft = 0;
  for (size_t i = 0; i < std::min(sound.size(), ToSteps(0.03)); ++i) {
    soft += share * (noise(random) - soft);
    sound[i] += static_cast<float>(loudness * soft * std::exp(-static_cast<double>(i) / (0.005 * kRate)));
  }
}

/// Noise that swells and fades, the brighter the higher its pitch.
Sound Noise(double pitch, double seconds, float attack) {
  std::mt19937 random(static_cast<unsigned>(pitch));
  std::uniform_real_distribution<float> noise(-1, 1);
  Sound sound(ToSteps(seconds));
  const auto share = static_cast<float>(std::min(0.5, kTurn * pitch / kRate));
  float fast = 0, smooth = 0, slow = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const float part = static_cast<float>(i) / static_cast<float>(sound.size());
    fast += share * (noise(random) - fast);
    smooth += share * (fast - smooth);
    slow += share / 4 * (smooth - slow);
    sound[i] = 4 * (smooth - slow) * std::min(1.0f, part / attack) * (1 - part) * (1 - part);
  }
  return sound;
}

/// A pipe that is held: a flute with breath and vibrato, or two softly beating organ pipes.
Sound Pipe(double pitch, double seconds, bool isFlute) {
  const double attack = isFlute ? 0.025 : 0.09, release = isFlute ? 0.12 : 0.5;
  std::mt19937 random(1);
  std::uniform_real_distribution<double> noise(-1, 1);
  Sound sound(ToSteps(seconds + release));
  double phase = 0, breath = 0;
  for (size_t i = 0; i < sound.size(); ++i) {
    const double now = static_cast<double>(i) / kRate;
    const double vibrato = isFlute ? 0.005 * std::min(1.0, now / 0.5) * std::sin(kTurn * 5.1 * now) : 0;
    phase += kTurn * pitch * (1 + vibrato) / kRate;
    breath += 0.12 * (noise(random) - breath);
    const double tone = isFlute ? std::sin(phase) + 0.25 * std::sin(2 * phase) + 0.07 * std::sin(3 * phase) +
                                      breath * (0.05 + 0.4 * std::exp(-now / 0.03))
                                : 0.5 * (std::sin(phase) + std::sin(1.003 * phase)) + 0.16 * std::sin(2.002 * phase) +
                                      0.08 * std::sin(3 * phase);
    const double left = std::min(1.0, (seconds + release - now) / release);
    sound[i] = static_cast<float>(tone * (1 - std::exp(-now / attack)) * left * left);
  }
  return sound;
}

}  // namespace

Sound Play(std::string_view name, std::string_view note, double seconds) {
  const double pitch = PitchOf(note);
  if (name == "rustle") return Noise(pitch, 0.2, 0.08f);  // cloth, paper, a handful of coins
  if (name == "wind") return Noise(pitch, seconds, 0.3f);
  if (name == "flute" || name == "organ") return Pipe(pitch, seconds, name == "flute");
  const Instrument instrument = FindInstrument(name);
  const double lasting = std::min(1.6, std::pow(440 / pitch, 0.4));  // low notes ring longer
  Sound sound;
  for (const Partial& partial : instrument.partials) {
    for (const double side : {-0.5, 0.5}) {
      const double frequency = pitch * partial.ratio * (1 + side * instrument.detuning);
      if (frequency > 12000) continue;
      AddPartial(sound, frequency, 0.5 * partial.loudness * (instrument.isMetal ? 1 : Resonance(frequency)),
                 partial.seconds * lasting);
    }
  }
  AddKnock(sound, pitch, instrument.knock);
  constexpr size_t kAttack = 48;  // or it would begin with a crack
  for (size_t i = 0; i < kAttack; ++i) sound[i] *= static_cast<float>(i) / kAttack;
  return sound;
}

}  // namespace velkor::sounds
