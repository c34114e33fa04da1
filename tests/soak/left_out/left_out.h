#pragma once

#include "tests/soak/options.h"

namespace velkor::soak {

/// Opens the lobby and plays a slot again and again, each time with one member less in one of their documents, or with
/// the name of an asset or a bundle misspelt. Prints what can't be played without it, and returns how many there are.
int PlayWithoutEachMember(const SoakOptions& options);

}  // namespace velkor::soak
