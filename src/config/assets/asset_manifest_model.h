#pragma once

#include "base/reflect/inject.h"
#include "config/assets/asset_manifest.h"
#include "config/forward.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

struct AssetBundleNameInfo {
  std::string bundleId;
  std::string localizedBundleId;  // under which the manifest has it for the player's language
  /// Whether it is the same bundle, by whatever id.
  bool operator==(const AssetBundleNameInfo& other) const { return localizedBundleId == other.localizedBundleId; }
};

/// Which asset bundles there are: those that the program was built with, and what the server has said since.
class AssetManifestModel {
 public:
  INJECT(AssetManifestModel(Resources& resources, const Localizer& texts, Named<Logger, "ASSETBUNDLES"> log));

  /// Of the server's latest manifest; empty before there is one.
  const std::string& ManifestHash() const { return manifest_.meta.hash; }
  const std::string& ManifestDate() const { return manifest_.meta.date; }
  /// Names the content for customer support.
  std::string ContentKey() const {
    if (!ManifestHash().empty()) return ManifestHash();
    return ManifestDate().empty() ? "RuvaZaza" : ManifestDate().substr(0, 13);
  }
  /// Below it the server has bundles and other files.
  const std::string& AssetRootUrl() const { return assetRootUrl_; }

  void UpdateAssetRootUrl(std::string rootUrl) { assetRootUrl_ = std::move(rootUrl); }
  /// The bundles that are downloaded although the program brings them along.
  void UpdateWhiteList(std::vector<std::string> whitelist) { whitelist_ = std::move(whitelist); }
  /// Adds to what is known. Bundles that the program brings along stay, unless the whitelist names them.
  void UpdateAssetManifestFromCdn(AssetManifest manifest);

  AssetBundleNameInfo GetBundleNameInfo(std::string_view bundleId) const;
  /// These and all that they depend on, each once.
  std::vector<AssetBundleNameInfo> GetWithDependencies(const std::vector<std::string>& bundleIds) const;
  /// Null when there is none.
  const AssetManifestBundle* GetBundleFromManifest(std::string_view localizedBundleId) const {
    return manifest_.bundles.Find(localizedBundleId);
  }

 private:
  const Localizer& texts_;
  Logger& log_;
  AssetManifest manifest_;
  std::string assetRootUrl_;
  std::vector<std::string> whitelist_;
};

}  // namespace velkor::config
