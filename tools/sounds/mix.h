#pragma once

#include "tools/sounds/instruments.h"

#include <array>
#include <cstddef>
#include <span>

namespace velkor::sounds {

/// The left and the right channel, equally long.
using Stereo = std::array<Sound, 2>;

/// Adds a note, placed between the left (-1) and the right (1). What exceeds the end goes to the beginning.
void Place(Stereo& mix, const Sound& note, size_t at, float loudness, double side);

/// Adds the reverberation of a small wooden room. A loop is heard with the end of its last pass.
void AddRoom(Stereo& mix, bool isLoop);

/// Turns the louder moments of music down, so that effects are heard over all of it. Soft and loud parts stay.
void Compress(Stereo& mix);

/// Keeps the loudest 400 ms of music at most so far above its loudness.
void LimitMoments(Stereo& mix, double decibels);

/// In LUFS, as broadcasters measure it: of the loudest 400 ms, or of everything.
double MeasureLoudness(std::span<const Sound> channels, bool isLoudestPart);

}  // namespace velkor::sounds
