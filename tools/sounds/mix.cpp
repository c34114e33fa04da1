/*
 * Places notes in a stereo mix, adds the echoes of a room, evens out music and measures loudness.
 * Compress and LimitMoments take their limits from MeasureLoudness, so they follow the mix as it
 * is when they are called. Placing notes and evening out treat the mix as a loop whose end leads
 * back to its beginning. Both channels must be equally long and not empty.
 */
#include "tools/sounds/mix.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <numeric>

namespace velkor::sounds {

void Place(Stereo& mix, const Sound& note, size_t at, float loudness, double side) {
  // From 0 (left) to a quarter turn (right). The squares of cosine and sine add up to 1, so a note
  // keeps its energy wherever it is: in the middle each side gets 0.71.
  const double angle = (side + 1) * std::numbers::pi / 4;
  const auto left = loudness * static_cast<float>(std::cos(angle)),
             right = loudness * static_cast<float>(std::sin(angle));
  const size_t length = mix[0].size();
  // What rings past the end goes on at the beginning, as a loop needs it. Other mixes must be long
  // enough for their last note.
  at %= length;
  for (const float sample : note) {
    mix[0][at] += left * sample;
    mix[1][at] += right * sample;
    if (++at == length) at = 0;
  }
}

void AddRoom(Stereo& mix, bool isLoop) {
  constexpr float kReflected = 0.72f, kDamping = 0.45f, kLoudness = 0.16f;
  constexpr std::array<size_t, 8> kDelays{661, 907, 1151, 1433, 1733, 2053, 2393, 2801};  // between the walls
  std::array<Sound, kDelays.size()> lines;
  for (size_t i = 0; i < lines.size(); ++i) lines[i].resize(kDelays[i]);
  std::array<float, kDelays.size()> soft{};
  // The echoes are added to `mix` while the lines are still being fed, so they need a copy without
  // them.
  const Stereo dry = mix;
  const size_t length = dry[0].size();
  // A loop is played twice: the first time only fills the lines, so that its beginning already has
  // the echoes of its end. Anything else starts in a silent room and is played once.
  for (size_t step = isLoop ? 0 : length; step < 2 * length; ++step) {
    const size_t at = step % length;
    std::array<float, kDelays.size()> back;
    for (size_t i = 0; i < lines.size(); ++i) {
      soft[i] += (1 - kDamping) * (lines[i][step % kDelays[i]] - soft[i]);
      back[i] = soft[i];
    }
    // Sending `all - back[i]` into each line spreads the echoes but keeps their energy: a lone 1
    // gives 0.25 here, so its own line gets -0.75 and the other seven 0.25, whose squares add up
    // to 1. Only `kReflected` and the damping make them die away.
    const float all = std::accumulate(back.begin(), back.end(), 0.0f) * 2 / back.size();
    for (size_t i = 0; i < lines.size(); ++i) {
      lines[i][step % kDelays[i]] = dry[i % 2][at] + kReflected * (all - back[i]);
      if (step >= length) mix[i % 2][at] += kLoudness * back[i];
    }
  }
}

namespace {

/// A second-order filter.
struct Filter {
  std::array<double, 3> in;
  std::array<double, 2> out;
  double in1 = 0, in2 = 0, out1 = 0, out2 = 0;

  double operator()(double sample) {
    const double result = in[0] * sample + in[1] * in1 + in[2] * in2 - out[0] * out1 - out[1] * out2;
    in2 = std::exchange(in1, sample);
    out2 = std::exchange(out1, result);
    return result;
  }
};

/// What ears make of the energy of a channel. ITU-R BS.1770 gives the filters for 48 kHz.
class Ear {
 public:
  // The filters remember earlier samples, so each channel needs its own ear and must be heard in
  // order.
  double operator()(double sample) { return std::pow(low_(head_(sample)), 2); }

 private:
  Filter head_{{1.53512485958697, -2.69169618940638, 1.19839281085285}, {-1.69065929318241, 0.73248077421585}};
  Filter low_{{1, -2, 1}, {-1.99004745483398, 0.99007225036621}};
};

}  // namespace

void Compress(Stereo& mix) {
  constexpr double kAttack = 1 / (0.01 * kRate), kRelease = 1 / (0.4 * kRate), kPart = 1 / (3.0 * kRate);
  constexpr double kLeft = 0.1, kLoudest = 0.9;  // of a part, compared with all of it
  const size_t length = mix[0].size();
  const double all = std::pow(10, (MeasureLoudness(mix, false) + 0.691) / 10);
  std::array<Ear, 2> ears;
  double energy = 0, part = all;
  // The first pass is for the state in which a loop arrives at its beginning.
  for (size_t step = 0; step < 2 * length; ++step) {
    const size_t at = step % length;
    const double now = ears[0](mix[0][at]) + ears[1](mix[1][at]);
    energy += (now > energy ? kAttack : kRelease) * (now - energy);
    part += kPart * (now - part);
    const double most = std::min(part, kLoudest * all);
    if (step < length || energy <= most) continue;
    // Energy is the square of loudness in samples, hence the half. Of 10 dB above the limit 1 dB
    // is left.
    const auto gain = static_cast<float>(std::pow(energy / most, (kLeft - 1) / 2));
    for (Sound& channel : mix) channel[at] *= gain;
  }
}

namespace {

constexpr size_t kPart = kRate / 10, kMoment = 4;  // 400 ms

/// The energy of each tenth of a second.
std::vector<double> MeasureParts(std::span<const Sound> channels) {
  // At least four parts, so that even a short sound has one whole moment. The rest of it counts as
  // silence: a steady tone of 100 ms measures 6 dB softer than a long one.
  std::vector<double> parts(std::max(kMoment, (channels[0].size() + kPart - 1) / kPart));
  for (const Sound& channel : channels) {
    Ear ear;
    for (size_t i = 0; i < channel.size(); ++i) parts[i / kPart] += ear(channel[i]);
  }
  return parts;
}

/// From the part `at` on.
double MomentAt(const std::vector<double>& parts, size_t at) {
  return std::accumulate(&parts[at], &parts[at] + kMoment, 0.0) / (kMoment * kPart);
}

}  // namespace

void LimitMoments(Stereo& mix, double decibels) {
  for (int pass = 0; pass < 5; ++pass) {  // each makes all of it a little softer
    const std::vector<double> parts = MeasureParts(mix);
    const double most = std::pow(10, (MeasureLoudness(mix, false) + decibels + 0.691) / 10);
    std::vector<double> gains(parts.size(), 1);
    for (size_t i = 0; i + kMoment <= parts.size(); ++i) {
      const double gain = std::sqrt(most / std::max(most, MomentAt(parts, i)));
      // Moments overlap, so a part gets the lowest gain of up to four.
      for (size_t j = i; j < i + kMoment; ++j) gains[j] = std::min(gains[j], gain);
    }
    for (size_t i = 0; i < mix[0].size(); ++i) {  // from the middle of one part to that of the next
      // In the middle of a part `share` is 0 and its own gain applies. Sample 0 lies halfway
      // between the gains of the last part and the first.
      const size_t half = i + kPart / 2, next = half / kPart % gains.size();
      const double share = static_cast<double>(half % kPart) / kPart;
      const double gain = std::lerp(gains[(next + gains.size() - 1) % gains.size()], gains[next], share);
      for (Sound& channel : mix) channel[i] *= static_cast<float>(gain);
    }
  }
}

// The energies of the channels are added, not averaged, so the same sound in two is 3 dB louder
// than in one. Silence gives minus infinity.
double MeasureLoudness(std::span<const Sound> channels, bool isLoudestPart) {
  const std::vector<double> parts = MeasureParts(channels);
  double energy = std::accumulate(parts.begin(), parts.end(), 0.0) / static_cast<double>(channels[0].size());
  if (isLoudestPart) {
    energy = 0;
    for (size_t i = 0; i + kMoment <= parts.size(); ++i) energy = std::max(energy, MomentAt(parts, i));
  }
  return -0.691 + 10 * std::log10(energy);
}

}  // namespace velkor::sounds
