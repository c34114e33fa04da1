#pragma once

#include "framework/edition_traits.h"
#include "framework/forward.h"

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor {

inline constexpr std::string_view kDefaultEdition = "partner";

/// The names of the files in the content's folder editions/, sorted.
std::vector<std::string> ListEditions(const std::filesystem::path& content);

/// Returns what the edition changes in "AppConfig.json". Throws `std::invalid_argument` for an unknown name.
std::function<void(AppConfig&)> LoadEdition(const std::filesystem::path& content, std::string_view name);

/// What the edition that is configured like this has. Each sign-in provider has a row here. One without it gets the
/// defaults, but the program refuses to start with it.
EditionTraits DeriveEdition(const AppConfig& config);

using TraitsByEdition = std::map<std::string, EditionTraits, std::less<>>;
/// Of all editions of the content, always with the default one.
TraitsByEdition ReadEditions(const std::filesystem::path& content);

}  // namespace velkor
