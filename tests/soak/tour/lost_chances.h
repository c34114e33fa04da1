#pragma once

#include <filesystem>
#include <string>
#include <vector>

namespace velkor::soak {

/// Plays by the server's rules alone, thousands of rounds in a second, at the highest bets. Returns what no player can
/// ever have, each with its place in the rules: a challenge that is hardly ever won, a quest that ends too early, a
/// bonus game or a stage of one that never comes, a letter for a level that nobody reaches.
std::vector<std::string> FindLostChances(const std::filesystem::path& content);

}  // namespace velkor::soak
