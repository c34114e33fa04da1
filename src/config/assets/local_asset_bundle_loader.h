/*
 * Stands in for bundle loading with fixed answers: a bundle is valid, cached and loaded whatever
 * its id, and none is downloading. Only asset requests do real work, by way of the resources.
 */
#pragma once

#include "base/reflect/inject.h"
#include "config/forward.h"
#include "config/i_asset_bundle_loader.h"

#include <string>
#include <vector>

namespace velkor::config {

/// For developers, when the application configuration switches bundles off: every asset comes from the folders of the
/// program's resources, and all bundles count as loaded.
class LocalAssetBundleLoader : public IAssetBundleLoader {
 public:
  INJECT(LocalAssetBundleLoader(Resources& resources, Named<Logger, "ASSETBUNDLES"> log))
      : resources_(resources), log_(log) {}

  Task<bool> CoDownloadBundles(std::vector<std::string> bundleIds, BundleOptions options) override;
  // False, as no download is begun. The options are ignored, so their progress callback isn't
  // called, unlike in `CoDownloadBundles`.
  bool DownloadBundlesIfRequired(const std::vector<std::string>&, const BundleOptions&) override { return false; }
  void CancelBundleDownloads() override {}
  bool IsBundleValid(const std::string&) override { return true; }
  bool IsBundleCached(const std::string&) override { return true; }
  bool AreBundlesDownloading(const std::vector<std::string>&) override { return false; }
  bool AreBundlesLoaded(const std::vector<std::string>&) override { return true; }
  // There is nothing to release, since this class keeps no bundles and no list of the assets it
  // has handed out.
  void UnloadUnusedBundles(const std::vector<std::string>&, bool) override {}
  void UnloadAllBundles() override {}
  ReadOnlySignal<std::string>& BundleCachedSignal() override { return bundleCachedSignal_; }
  ReadOnlySignal<std::string, std::string, std::string, bool>& AssetBundleErrorSignal() override {
    return assetBundleErrorSignal_;
  }

 protected:
  Task<Shared<RefCounted>> CoGetAsset(TypeKey type, AssetData asset, AssetOptions options) override;

 private:
  Resources& resources_;
  Logger& log_;
  // Both signals exist so that listeners can subscribe as usual; this class doesn't dispatch them.
  Signal<std::string> bundleCachedSignal_;
  Signal<std::string, std::string, std::string, bool> assetBundleErrorSignal_;
};

}  // namespace velkor::config
