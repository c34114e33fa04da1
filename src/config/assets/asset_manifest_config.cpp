/*
 * Pairs the members of the asset manifest document with the names they have in it. The version
 * pairs get their own overloads because the config's maps hold lists of them.
 */
#include "config/assets/asset_manifest_config.h"

#include "base/reflect/fields.h"

namespace velkor::config {

void Describe(Fields& f, AssetManifestVersionHashPair& p) { f("Version", p.version)("Hash", p.hash); }

void Describe(Fields& f, AssetManifestVersionBundlesPair& p) { f("Version", p.version)("Bundles", p.bundles); }

void Describe(Fields& f, AssetManifestConfig& c) {
  f("AssetManifests", c.assetManifests)("AssetManifestWhiteList", c.assetManifestWhiteList);
  f("AssetRootUrls", c.assetRootUrls)("AssetManifestUrls", c.assetManifestUrls);
}

}  // namespace velkor::config
