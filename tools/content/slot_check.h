#pragma once

#include "devtools/content_check/mistakes.h"

#include <vector>

/// Whether the client's documents show what the server's rules draw: the same reels, symbols and lines. Machines whose
/// rules or document can't be read are left out, since those mistakes are reported elsewhere.
std::vector<velkor::devtools::ContentMistake> CheckSlotsAgainstRules(const velkor::devtools::Content& content);
