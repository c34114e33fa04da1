#pragma once

#include "base/async/task_loop.h"
#include "base/containers/priority_queue.h"
#include "base/reflect/inject.h"
#include "config/assets/asset_manifest_model.h"
#include "config/forward.h"
#include "config/i_asset_bundle_loader.h"
#include "engine/resources.h"

#include <functional>
#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

/// Downloads the bundles of the manifest one after another, keeps them on the device, and opens them there.
class AssetBundleLoader final : public IAssetBundleLoader {
 public:
  INJECT(AssetBundleLoader(CoroutineRunner& runner, Workers& workers, Resources& program, AssetManifestModel& manifest,
                           AssetBundleCache& cache, network::Downloader& downloader,
                           Named<Logger, "ASSETBUNDLES"> log));

  Task<bool> CoDownloadBundles(std::vector<std::string> bundleIds, BundleOptions options) override;
  bool DownloadBundlesIfRequired(const std::vector<std::string>& bundleIds, const BundleOptions& options) override;
  void CancelBundleDownloads() override;
  bool IsBundleValid(const std::string& bundleId) override;
  bool IsBundleCached(const std::string& bundleId) override;
  bool AreBundlesDownloading(const std::vector<std::string>& bundleIds) override;
  bool AreBundlesLoaded(const std::vector<std::string>& bundleIds) override;
  void UnloadUnusedBundles(const std::vector<std::string>& bundleIdsInUse, bool unloadPersistentBundles) override;
  void UnloadAllBundles() override;
  ReadOnlySignal<std::string>& BundleCachedSignal() override { return bundleCachedSignal_; }
  ReadOnlySignal<std::string, std::string, std::string, bool>& AssetBundleErrorSignal() override {
    return assetBundleErrorSignal_;
  }

 private:
  using Name = AssetBundleNameInfo;
  struct Loaded {
    Resources resources;
    std::string hash;  // of its content; the manifest may want another by now
    std::vector<Name> dependencies;
    bool isPersistent;
  };
  /// One that is asked for, until it is on the device or has failed.
  struct Download {
    AssetBundleLoadPriority priority = AssetBundleLoadPriority::AdHoc;
    bool loadAfterDownload = false, isPersistent = false, hasBegun = false;
    int percent = 0;
  };

  Task<Shared<RefCounted>> CoGetAsset(TypeKey type, AssetData asset, AssetOptions options) override;
  void Report(const Name& name, const std::string& assetPath, std::string error);

  /// Whether it is loaded with the content that the manifest wants.
  bool IsCurrent(const std::string& localizedBundleId) const;
  bool IsLoaded(const Name& name) const;
  bool IsUsable(const std::string& localizedBundleId) const;
  bool IsCached(const Name& name) const;
  bool IsDownloading(const Name& name) const { return downloads_.contains(name.localizedBundleId); }
  int GetDownloadProgress(const std::vector<Name>& names) const;

  /// False when it is there already, or can't be loaded.
  bool AskFor(const Name& name, const BundleOptions& options);
  bool CanBeDownloaded(const Name& name, const AssetManifestBundle& bundle) const;
  Task<> CoServeQueue();
  Task<> CoDownload(Name name);
  Task<> CoKeep(Name name, AssetManifestBundle bundle, std::string content, Subscription downloading);

  /// Null when the device doesn't have it.
  Loaded* Open(const Name& name, bool isPersistent);
  Loaded* Add(const Name& name, const std::string& hash, bool isPersistent, Resources::ReadBundleFile read);
  template <class Source>
  Resources::ReadBundleFile ReadFrom(const std::string& localizedBundleId, const AssetManifestBundle& bundle,
                                     Source source);

  Workers& workers_;
  Resources& program_;
  AssetManifestModel& manifest_;
  AssetBundleCache& cache_;
  network::Downloader& downloader_;
  Logger& log_;
  // By localised ids:
  std::map<std::string, Loaded, std::less<>> loaded_;
  std::map<std::string, Download, std::less<>> downloads_;
  std::set<std::string, std::less<>> cancelled_;
  PriorityQueue<Name> queue_;
  Signal<std::string> bundleCachedSignal_;
  Signal<std::string, std::string, std::string, bool> assetBundleErrorSignal_;
  TaskHandle serving_;
  TaskScope tasks_;
};

}  // namespace velkor::config
