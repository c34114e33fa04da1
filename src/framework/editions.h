#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

struct AppConfig;

inline constexpr std::string_view kDefaultEdition = "partner";

/// The names of the files in the content's folder editions/, sorted.
std::vector<std::string> ListEditions(const std::filesystem::path& content);

/// Returns what the edition changes in "AppConfig.json". Throws `std::invalid_argument` for an unknown name.
std::function<void(AppConfig&)> LoadEdition(const std::filesystem::path& content, std::string_view name);

}  // namespace velkor
