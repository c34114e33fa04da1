#pragma once

#include "devtools/content_check/mistakes.h"

#include <filesystem>
#include <vector>

namespace velkor::devtools {

/// Finds words for which players know another one, such as "slot" for "stall": `Wording.json` lists both by language.
/// Looks through all texts that have translations beside each other, also those of the server's rules, and through the
/// built-in ones.
std::vector<ContentMistake> CheckWording(const std::filesystem::path& folder);

}  // namespace velkor::devtools
