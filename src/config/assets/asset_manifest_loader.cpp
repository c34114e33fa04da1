/*
 * Picks the manifest hash that the configuration document lists for this platform and program
 * version, and puts that manifest into the model. The path runs from the document through the
 * address templates to a cached or downloaded manifest. The hash is remembered only after a full
 * success, so a later load returns early when nothing has changed and tries again when something
 * was lacking.
 */
#include "config/assets/asset_manifest_loader.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "base/text/format.h"
#include "config/assets/asset_manifest_api_controller.h"
#include "config/assets/asset_manifest_config.h"
#include "config/assets/asset_manifest_model.h"
#include "config/configs_map.h"
#include "config/documents/config_events.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "network/account/i_native_bridge.h"

namespace velkor::config {

namespace {

/// Computers take what Android does.
std::string_view ManifestNameOf(Platform platform) {
  return platform == Platform::Ios ? "Ios" : platform == Platform::Web ? "WebGL" : "Android";
}

template <class T>
T ForPlatform(const OrderedMap<std::string, T>& all, std::string_view platform) {
  // A platform that the map lacks gives an empty list or string, so callers test for emptiness
  // instead of a missing key.
  const T* found = all.Find(platform);
  return found ? *found : T();
}

}  // namespace

AssetManifestLoader::AssetManifestLoader(ConfigManager& config, ConfigsMap& configs, AssetManifestApiController& api,
                                         AssetManifestModel& model, ConfigEvents& reports,
                                         const network::INativeBridge& bridge, const Device& device,
                                         Named<Logger, "ASSETBUNDLES"> log)
    : config_(config),
      configs_(configs),
      api_(api),
      model_(model),
      reports_(reports),
      bridge_(bridge),
      device_(device),
      log_(log) {}

Task<> AssetManifestLoader::CoLoad() {
  if (!config_.Config().assetbundlesEnabled) co_return;
  const auto config = co_await configs_.GetYendraConfig<AssetManifestConfig>(ConfigKeys::AssetManifests);
  if (!config) throw ConfigException("Failed to load Asset Manfest Config");

  const std::string platform(ManifestNameOf(device_.Info().platform)), version = bridge_.AppVersion();
  const auto hashes = ForPlatform(config->assetManifests, platform);
  if (hashes.empty()) {
    log_.Error("No manifest of asset bundles is published for {}.", platform);
    co_return;
  }
  auto chosen = std::ranges::find(hashes, version, &AssetManifestVersionHashPair::version);
  if (chosen == hashes.end()) {
    // The list isn't empty here, so one step back from the end is its last entry. With 1.0 and 1.1
    // listed and a program of 1.2, the hash of 1.1 is taken.
    --chosen;
    log_.Error(
        "Could not find Asset hash for version {} on platform {}. Falling back to hash {} from latest version {}",
        version, EnumName(device_.Info().platform), chosen->hash, chosen->version);
  }
  if (chosen->hash == hash_) co_return;

  // With version 1.2, hash abc and platform Ios, "{0}/{2}/{1}" becomes "1.2/Ios/abc". The version
  // is the program's own, also when the hash came from another entry.
  const auto fill = [&](const auto& templates) {
    return Format(ForPlatform(templates, platform), {version, chosen->hash, platform});
  };
  // The root address and the whitelist must be set before the manifest arrives, since the model
  // uses both while it merges the bundles.
  model_.UpdateAssetRootUrl(fill(config->assetRootUrls));
  const auto whitelists = ForPlatform(config->assetManifestWhiteList, platform);
  const auto whitelist = std::ranges::find(whitelists, version, &AssetManifestVersionBundlesPair::version);
  if (whitelist != whitelists.end()) model_.UpdateWhiteList(whitelist->bundles);
  if (co_await CoLoadAssetManifest(fill(config->assetManifestUrls))) hash_ = chosen->hash;
}

// Clearing the hash gets the next load past its early return, and dropping the cached copy leaves
// it nothing to reuse.
void AssetManifestLoader::Invalidate() {
  hash_.clear();
  api_.InvalidateCachedManifest();
}

/// False when it has to be tried again.
Task<bool> AssetManifestLoader::CoLoadAssetManifest(std::string assetManifestUrl) {
  if (api_.IsTheSameAsPreviousSession(assetManifestUrl)) {
    log_.Info("Fetching cached bundle manifest: {}", assetManifestUrl);
    // Without a cached copy, control falls through to the download.
    if (auto manifest = api_.GetCachedManifest()) {
      model_.UpdateAssetManifestFromCdn(*std::move(manifest));
      co_return true;
    }
  }
  log_.Info("Fetching CDN bundle manifest: {}", assetManifestUrl);
  auto manifest = co_await api_.CoGetManifest(assetManifestUrl);
  reports_.reportSignal.Dispatch(manifest ? ConfigEvent::AssetManifestSuccess : ConfigEvent::AssetManifestFailure, {});
  // Decided before the cached copy can step in and before the manifest is moved away. An
  // incomplete manifest still reaches the model, but the result is false, so the hash isn't
  // remembered.
  const bool isNew = manifest && manifest->IsComplete();
  // An empty hash means that the model has nothing from the server yet. If it has, a failed
  // download leaves that in place.
  if (!manifest && model_.ManifestHash().empty()) manifest = api_.GetCachedManifest();  // better than none
  if (!manifest && model_.ManifestHash().empty()) throw ConfigException("There is no manifest of the asset bundles.");
  if (manifest) model_.UpdateAssetManifestFromCdn(*std::move(manifest));
  co_return isNew;
}

}  // namespace velkor::config
