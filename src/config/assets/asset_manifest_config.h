#pragma once

#include "base/containers/ordered_map.h"
#include "config/forward.h"

#include <string>
#include <vector>

namespace velkor::config {

struct AssetManifestVersionHashPair {
  std::string version;  // of the program
  std::string hash;     // of the manifest for it
};

struct AssetManifestVersionBundlesPair {
  std::string version;
  std::vector<std::string> bundles;
};

/// Which manifest of asset bundles belongs to which version of the program, and where the server has it. The maps' keys
/// are platforms: "Android", "Ios", "WebGL".
struct AssetManifestConfig {
  OrderedMap<std::string, std::vector<AssetManifestVersionHashPair>> assetManifests;
  /// Bundles that are downloaded although the program brings them along.
  OrderedMap<std::string, std::vector<AssetManifestVersionBundlesPair>> assetManifestWhiteList;
  // In both, {0} stands for the program's version, {1} for the manifest's hash and {2} for the platform.
  OrderedMap<std::string, std::string> assetRootUrls, assetManifestUrls;
};
void Describe(Fields& f, AssetManifestConfig& c);

}  // namespace velkor::config
