#pragma once

#include <cstddef>
#include <string_view>
#include <vector>

namespace velkor::sounds {

inline constexpr int kRate = 48000;  // the mixer's, so that music can be streamed

/// Samples around 0, `kRate` a second.
using Sound = std::vector<float>;

/// Of a note such as "A4", "F#5" or "Bb3": its half tones above C0. Throws for others.
int KeyOf(std::string_view note);

inline size_t ToSteps(double seconds) { return static_cast<size_t>(seconds * kRate); }

/// "wood", "drum", "bell", "tine" (a music box), "coin", "string", "flute", "organ", "wind" or "rustle" plays a note.
/// Flute, organ and wind hold it for `seconds`; the others ring as long as they do. Throws for others.
Sound Play(std::string_view instrument, std::string_view note, double seconds);

}  // namespace velkor::sounds
