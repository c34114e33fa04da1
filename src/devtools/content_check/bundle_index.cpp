/*
 * Works out which built files will hold the assets of a content folder, and answers whether a
 * bundle has a given asset, itself or through its dependencies. The constructor fills two tables,
 * one with the patterns and dependencies of the bundles and one from assets to built files; the
 * queries after it only read them. A question about an asset goes from its name to its built
 * files, and from those to the patterns of the bundle. An answer is a message to show, empty when
 * there is nothing to report.
 */
#include "devtools/content_check/bundle_index.h"

#include "base/containers/collections.h"
#include "base/files.h"
#include "base/text/nearest_name.h"
#include "config/assets/asset_manifest.h"

#include <ranges>
#include <tuple>

namespace velkor::devtools {
namespace {

namespace fs = std::filesystem;

/// Relative to the folder, sorted.
std::set<fs::path> FilesBelow(const fs::path& folder) {
  std::set<fs::path> files;
  std::error_code absent;
  // With an error code the iterator of a folder that doesn't exist is at its end, so a content
  // folder without this subfolder gives an empty set instead of an exception.
  for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder, absent)) {
    if (entry.is_regular_file()) files.insert(entry.path().lexically_relative(folder));
  }
  return files;
}

std::string WithoutExtension(fs::path path) { return path.replace_extension().string(); }

}  // namespace

BundleIndex::BundleIndex(const fs::path& folder, MistakeList& mistakes) {
  const auto readAll = [&](const fs::path& subfolder, void (BundleIndex::*read)(const Json&)) {
    for (const fs::path& file : FilesBelow(folder / subfolder)) {
      if (file.extension() != ".json") continue;  // an editor's backup or swap file
      // Caught for each file, so that one that can't be parsed doesn't keep the others out of the
      // tables.
      try {
        (this->*read)(Json::Parse(ReadFile(folder / subfolder / file).value_or("")));
      } catch (const JsonError& error) {
        mistakes.AddUnreadable((subfolder / file).string(), error.what());
      }
    }
  };
  readAll("bundles", &BundleIndex::ReadTable);
  readAll("resources/Bundles", &BundleIndex::ReadBuiltInManifest);
  // This has to wait until both kinds of files are read, since a bundle can depend on one that a
  // later file defines.
  for (const auto& [name, bundle] : bundles_) {
    for (const std::string& dependency : bundle.dependencies) {
      mistakes.AddProblem("bundles", name, FindProblem(dependency));
    }
  }

  // `resources/ui/logo.png` becomes the asset "ui/logo" in "ui/logo.png". Files that differ only
  // in their extension are both kept, as the map allows equal keys.
  for (const fs::path& file : FilesBelow(folder / "resources")) files_.emplace(WithoutExtension(file), file.string());
  // The first folder names the atlas: `art/symbols/low/ten.png` is "symbols/low/ten" in
  // "symbols.atlas".
  for (const fs::path& drawing : FilesBelow(folder / "art")) {
    files_.emplace(WithoutExtension(drawing), drawing.begin()->string() + ".atlas");
  }
  for (const fs::path& score : FilesBelow(folder / "sound")) {
    // Of the folders only the last one counts: `sound/reels/Audio/spin.mid` becomes "Audio/spin",
    // and in a folder of another name "audio/spin".
    const std::string sound = (score.parent_path().filename() == "Audio" ? "Audio/" : "audio/") + score.stem().string();
    files_.emplace(sound, sound + ".wav");
  }
}

/// A bundle of the type "resource" stands for the program's own files.
void BundleIndex::ReadBuiltInManifest(const Json& manifest) {
  for (const auto& [name, row] : manifest["bundles"].Members()) {
    // This replaces patterns that a table gave to the bundle, but keeps its dependencies.
    if (row["type"].AsText("") == config::AssetManifestBundle::kResource) bundles_[name].patterns = {"*"};
  }
}

void BundleIndex::ReadTable(const Json& table) {
  for (const auto& [name, row] : table.Members()) {
    Bundle& bundle = bundles_[name];
    for (const Json& pattern : row["Files"].Items()) bundle.patterns.emplace_back(pattern.AsText());
    for (const Json& dependency : row["Dependencies"].Items()) bundle.dependencies.emplace_back(dependency.AsText());
  }
}

std::string BundleIndex::FindProblem(const std::string& bundle) const {
  if (bundles_.Contains(bundle)) return "";
  return fmt::format("there is no bundle \"{}\"{}", bundle, SuggestKey(bundle, bundles_));
}

std::string BundleIndex::FindProblem(const std::string& bundle, const std::string& asset) const {
  if (std::string problem = FindProblem(bundle); !problem.empty()) return problem;
  const bool isPattern = asset.find('*') != asset.npos;
  // A plain name needs only its own entries. A pattern has to go through the whole map, where
  // `isAsset` picks the matches.
  auto [first, last] = files_.equal_range(asset);
  if (isPattern) std::tie(first, last) = std::pair(files_.begin(), files_.end());
  const auto isAsset = [&](const auto& entry) { return !isPattern || MatchesPattern(asset, entry.first); };
  if (std::none_of(first, last, isAsset))
    return fmt::format("there is no asset \"{}\"{}", asset, SuggestKey(asset, files_));
  const bool isHeld = std::any_of(first, last, [&](const auto& entry) {
    // New for each file, because a bundle that was visited in vain for one file can still hold the
    // next.
    std::set<std::string> visited;
    return isAsset(entry) && Holds(bundle, entry.second, visited);
  });
  return isHeld ? "" : fmt::format("\"{}\" is not in the bundle \"{}\" or its dependencies", asset, bundle);
}

std::string BundleIndex::FindSoundProblem(const std::string& name) const {
  std::vector<std::string_view> sounds;
  for (const std::string_view asset : std::views::keys(files_)) {
    if (asset.starts_with("audio/") || asset.starts_with("Audio/")) sounds.push_back(asset.substr(asset.find('/') + 1));
  }
  if (Contains(sounds, name)) return "";
  return fmt::format("there is no sound \"{}\"{}", name, SuggestName(name, sounds));
}

bool BundleIndex::Holds(const std::string& bundle, const std::string& file, std::set<std::string>& visited) const {
  const Bundle* found = bundles_.Find(bundle);
  // Without the set, bundles that depend on each other would recurse forever. An unknown
  // dependency holds nothing here; the constructor has reported it already.
  if (!found || !visited.insert(bundle).second) return false;
  return std::ranges::any_of(found->patterns, [&](const auto& pattern) { return MatchesPattern(pattern, file); }) ||
         std::ranges::any_of(found->dependencies, [&](const auto& other) { return Holds(other, file, visited); });
}

}  // namespace velkor::devtools
