#pragma once

#include "devtools/content_check/mistakes.h"

#include <vector>

/// Plays each machine on the server's rules: its forced outcomes, the first spins of a new player, and some that are
/// left to chance. Also finds a win on the reels that a new player sees first.
std::vector<velkor::devtools::ContentMistake> TrySlots(const velkor::devtools::Content& content);
