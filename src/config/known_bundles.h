#pragma once

#include "config/i_asset_bundle_loader.h"

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

namespace velkor::config {

/// For a document's list: without the bundles that there aren't. A misspelt name costs the player what lies in that
/// bundle, not the whole screen. If none is there, the manifest is at fault, and all of them stay.
inline std::vector<std::string> KnownBundles(IAssetBundleLoader& bundles, std::vector<std::string> ids) {
  const auto isKnown = [&](const std::string& id) { return bundles.IsBundleValid(id); };
  if (std::ranges::any_of(ids, isKnown)) std::erase_if(ids, std::not_fn(isKnown));
  return ids;
}

}  // namespace velkor::config
