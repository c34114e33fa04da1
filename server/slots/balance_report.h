#pragma once

#include <filesystem>
#include <string>

namespace velkor::server {

/// Measures a machine on all cores for a few seconds and prints each figure beside its target. Answers whether all
/// targets are met.
bool PrintBalance(const std::filesystem::path& content, const std::string& game);

}  // namespace velkor::server
