#pragma once

#include "base/containers/ordered_map.h"
#include "config/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

/// Where one asset bundle is, and what it needs. What the manifest doesn't say is empty.
struct AssetManifestBundle {
  std::string type = {};  // one of the constants below
  std::string rootUrl = {}, route = {}, file = {};
  int64_t size = 0;
  std::vector<std::string> files = {};
  std::vector<std::string> dependencies = {};  // ids of other bundles
  std::optional<int64_t> crc = {};             // of the file; 0 when it isn't known
  std::string hash = {};                       // of the content

  static constexpr std::string_view kResource = "resource";      // among the program's own resources
  static constexpr std::string_view kIncluded = "included";      // beside the program
  static constexpr std::string_view kExported = "exported";      // on a server
  static constexpr std::string_view kPersistent = "persistent";  // in the player's folder
};
void Describe(Fields& f, AssetManifestBundle& b);

struct AssetManifestMeta {
  std::string date, hash;
};
void Describe(Fields& f, AssetManifestMeta& m);

/// All asset bundles by their ids.
struct AssetManifest {
  OrderedMap<std::string, AssetManifestBundle> bundles;
  AssetManifestMeta meta;

  /// Whether it lists any bundle, says where each one is, and knows all their dependencies.
  bool IsComplete() const;
};
void Describe(Fields& f, AssetManifest& m);

}  // namespace velkor::config
