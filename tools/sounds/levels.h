#pragma once

#include <algorithm>
#include <array>
#include <string_view>

namespace velkor::sounds {

/// How loud a kind of sound is where players hear it, in LUFS: its loudest 400 ms, or all of it for music.
struct Level {
  std::string_view name;
  double loudness;
};

inline constexpr Level kBackground{"background", -29}, kMusic{"music", -26};

/// The order of loudness of everything else. What matters more to the player is louder: each level is at least 2 dB
/// above the one before, also when music is added. During a big win and above, the music is softer.
inline constexpr std::array kLevels{
    Level{"tick", -33},      // the pegs of a wheel, of which several are heard at once
    Level{"touch", -26},     // buttons and reels that stop
    Level{"event", -24},     // what a symbol does, a dialog that opens
    Level{"small", -22},     // a win below four times the bet
    Level{"medium", -19},    // the next, and every other prize
    Level{"big", -16},       // from ten times the bet; free spins, a new level
    Level{"huge", -13.8},    // from 25 times
    Level{"epic", -11.6},    // from 50 times
    Level{"jackpot", -9.4},  // nothing is louder
};
static_assert(std::ranges::adjacent_find(kLevels, [](const Level& softer, const Level& louder) {
                return louder.loudness - softer.loudness < 2;
              }) == kLevels.end());

}  // namespace velkor::sounds
