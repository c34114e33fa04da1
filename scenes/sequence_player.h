#pragma once

#include <filesystem>

namespace velkor::scenes {

/// Plays the event sequences of a document one after another without a window, and prints when each item begins and
/// ends, and what is logged. A sequence that goes on for a minute is brought to its end. False when something is wrong.
bool PlaySequences(const std::filesystem::path& document);

}  // namespace velkor::scenes
