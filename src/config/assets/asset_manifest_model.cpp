/*
 * Keeps one merged manifest, which starts with the built-in one and takes in what the server
 * sends. Lookups turn a bundle's id into the one that fits the player's language, and dependencies
 * are collected through the same lookup. The root address and whitelist have to be current before
 * a merge, because each bundle taken over gets the address of that moment.
 */
#include "config/assets/asset_manifest_model.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "base/text/text.h"
#include "config/localizer.h"
#include "engine/resources.h"

namespace velkor::config {

AssetManifestModel::AssetManifestModel(Resources& resources, const Localizer& texts, Named<Logger, "ASSETBUNDLES"> log)
    : texts_(texts), log_(log) {
  const Shared<TextAsset> builtIn = resources.Load<TextAsset>("Bundles/AssetManifest-Android");
  if (!builtIn) return;
  try {
    manifest_ = Read<AssetManifest>(Json::Parse(builtIn->text));
    // An empty hash tells the loader that no manifest of the server has been merged yet.
    manifest_.meta = {};
  } catch (const std::exception& error) {
    log_.Error(error, "The built-in manifest of the asset bundles can't be read.");
  }
}

void AssetManifestModel::UpdateAssetManifestFromCdn(AssetManifest manifest) {
  log_.Info("CDN Manifest: rootURL[{}]", assetRootUrl_);
  manifest_.meta = std::move(manifest.meta);
  for (auto& [id, bundle] : manifest.bundles) {
    bundle.rootUrl = assetRootUrl_;
    // An unknown id gets a new entry here, which is filled below. Bundles that the server doesn't
    // mention are left as they are.
    AssetManifestBundle& present = manifest_.bundles[id];
    // An included bundle without a file name doesn't count as brought along, so the server's entry
    // replaces it.
    if (present.type == AssetManifestBundle::kIncluded && !present.file.empty()) {
      if (!Contains(whitelist_, id)) continue;
      log_.Info("{} in AssetManfiest Whitelist, use assetbundle from Cdn", id);
    }
    present = std::move(bundle);
  }
}

AssetBundleNameInfo AssetManifestModel::GetBundleNameInfo(std::string_view bundleId) const {
  AssetBundleNameInfo name{InLowerCase(std::string(bundleId)), {}};
  const auto isThere = [&](const Locale& locale) {
    // Each try overwrites the name, so the one that is found stays. "Lobby" for fr and CA gives
    // "lobby/_fr/ca".
    name.localizedBundleId = InLowerCase(fmt::format("{}/_{}/{}", bundleId, locale.languageCode, locale.regionCode));
    return manifest_.bundles.Contains(name.localizedBundleId);
  };
  if (!GetLocaleWithFallback({texts_.CurrentLanguageCode(), texts_.CurrentRegionCode()}, isThere)) {
    // The last failed try is still in the name and has to be replaced. An id that the manifest
    // lacks keeps its original spelling.
    name.localizedBundleId = manifest_.bundles.Contains(name.bundleId) ? name.bundleId : bundleId;
  }
  return name;
}

std::vector<AssetBundleNameInfo> AssetManifestModel::GetWithDependencies(
    const std::vector<std::string>& bundleIds) const {
  std::vector<AssetBundleNameInfo> names;
  for (const std::string& id : bundleIds) AddDistinct(names, GetBundleNameInfo(id));
  // The list grows while it is walked, which also brings in the dependencies of dependencies,
  // hence the index instead of iterators. Bundles that depend on each other don't loop, because a
  // known id isn't added twice.
  for (size_t i = 0; i < names.size(); ++i) {
    const AssetManifestBundle* bundle = GetBundleFromManifest(names[i].localizedBundleId);
    if (!bundle) continue;
    for (const std::string& id : bundle->dependencies) AddDistinct(names, GetBundleNameInfo(id));
  }
  return names;
}

}  // namespace velkor::config
