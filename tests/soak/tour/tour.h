#pragma once

namespace velkor::soak {

struct SoakOptions;

/// Shows a player with all the luck everything that the content offers: the first start, each game at the level that
/// unlocks it and at the highest, each outcome of its spins, each package and award, and what `FindLostChances` plays.
/// Prints what can never be opened, won or had, and what isn't as promised. Returns how much that is.
int TakeTour(const SoakOptions& options);

}  // namespace velkor::soak
