#pragma once

#include "config/assets/asset_manifest.h"
#include "config/forward.h"
#include "network/controllers/api_controller.h"

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::config {

/// Fetches the manifest of the asset bundles and keeps it on the device. Its address has the hash of its content.
class AssetManifestApiController : public network::ApiController {
 public:
  INJECT(AssetManifestApiController(network::ApiDependencies& api, PlayerPrefs& prefs, Device& device,
                                    Named<Logger, "ASSETBUNDLES"> log));

  /// Whether the device has the manifest of that address.
  bool IsTheSameAsPreviousSession(std::string_view currentUrl) const;
  /// Empty when it can't be read; the device then counts as not having it.
  std::optional<AssetManifest> GetCachedManifest();
  /// The cached manifest no longer counts as current; it still serves when no other can be downloaded.
  void InvalidateCachedManifest();
  /// Downloads it. Only a complete manifest is cached.
  Task<std::optional<AssetManifest>> CoGetManifest(std::string assetManifestUrl);

 private:
  PlayerPrefs& prefs_;
  const std::filesystem::path file_;
  Logger& log_;
};

}  // namespace velkor::config
