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

inline constexpr Level kBackground{"background", -40}, kMusic{"music", -22};

/// The order of loudness of everything else. What matters more to the player is louder: each level is at least 2 dB
/// above the one before. Wins are also 2 dB apart as players hear them, with the music, which is softer meanwhile: from
/// -18 for a small one to -8 for a jackpot.
inline constexpr std::array kLevels{
    Level{"tick", -31},      // the pegs of a wheel, of which many are heard at once
    Level{"stop", -29},      // reels that start and stop: two or three are heard at once
    Level{"touch", -26.5},   // buttons
    Level{"event", -23.5},   // what a symbol does, a dialog that opens, a win that is less than the bet
    Level{"small", -18.8},   // a win below four times the bet
    Level{"medium", -16.7},  // below ten times; and every other prize
    Level{"big", -14.2},     // below 25 times; free spins, a new level
    Level{"huge", -12.1},    // below 50 times
    Level{"epic", -10},      // all other wins
    Level{"jackpot", -7.9},  // nothing is louder
};
static_assert(std::ranges::adjacent_find(kLevels, [](const Level& softer, const Level& louder) {
                return louder.loudness - softer.loudness < 2;
              }) == kLevels.end());

}  // namespace velkor::sounds
