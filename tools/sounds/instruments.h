#pragma once

#include <array>
#include <cstddef>
#include <string_view>
#include <vector>

namespace velkor::sounds {

inline constexpr int kRate = 48000;  // the mixer's, so that music can be streamed

/// Samples around 0, `kRate` a second.
using Sound = std::vector<float>;

inline size_t ToSteps(double seconds) { return static_cast<size_t>(seconds * kRate); }

/// "wood", "bell", "string", "flute" or "rustle" plays a note such as "A4" (440 Hz), "F#5" or "Bb3". Throws for others.
Sound Play(std::string_view instrument, std::string_view note);

/// What comes back from the three walls of a small room, softer and darker each time. Delays are in steps.
Sound AddEcho(const Sound& sound, const std::array<int, 3>& delays, bool isLoop);

}  // namespace velkor::sounds
