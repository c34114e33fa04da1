#pragma once

#include "base/async/converted_task.h"
#include "base/async/signal.h"
#include "base/ref_counted.h"
#include "base/reflect/type_key.h"
#include "config/asset_data.h"

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

namespace velkor::config {

/// Who gets the network first.
enum class AssetBundleLoadPriority : uint8_t {
  AdHoc = 0,
  ViewLoad = 10,
  GameCardDownload = 20,
  RootElement = 30,
  GameDownload = 40,
  Dialog = 50,
  Startup = 100,
  Transition = 110
};

struct BundleOptions {
  AssetBundleLoadPriority priority = AssetBundleLoadPriority::AdHoc;
  bool loadAfterDownload = true;  // or else it is only brought to the device
  bool persistent = false;        // stays when others go that no screen uses
  bool bypassLoadQueue = false;   // doesn't wait for other downloads
  std::function<void(int percent)> onProgress = {};
};

struct AssetOptions {
  bool persistent = false, bypassLoadQueue = false;  // for its bundle, if that has to be loaded
  bool logMissingAssetError = true;
};

template <class T>
Shared<T> AsAsset(Shared<RefCounted>&& asset) {
  return Shared<T>(static_cast<T*>(asset.Get()));
}

/// An asset that somebody waits for. `co_await` gives a `Shared<T>`, null when the asset can't be loaded; the log says
/// why.
template <class T>
using AssetRequest = ConvertedTask<Shared<T>, Shared<RefCounted>, &AsAsset<T>>;

/// The art, sounds and templates that come in bundles, which are downloaded when they are first needed:
///
///   Shared<Template> gift = co_await bundles.GetAssetFromBundle<Template>(config.giftDialog);
///   if (!gift) co_return;
///
/// Any type that `Resources` load will do. Assets, and what they refer to, are looked for in the bundle, then in those
/// that it depends on, then among the program's resources. They outlive their bundle for as long as somebody holds
/// them.
class IAssetBundleLoader {
 public:
  virtual ~IAssetBundleLoader() = default;

  /// Comes at once, without a frame between, when the device has the bundle.
  template <class T>
  AssetRequest<T> GetAssetFromBundle(AssetData asset, AssetOptions options = {}) {
    return AssetRequest<T>(CoGetAsset(KeyOf<T>(), std::move(asset), options));
  }
  /// One after the other, with null in the place of an asset that can't be loaded.
  template <class T>
  Task<std::vector<Shared<T>>> CoGetAssetsFromBundle(std::string bundleId, std::vector<std::string> paths,
                                                     AssetOptions options = {}) {
    std::vector<Shared<T>> assets;
    for (std::string& path : paths)
      assets.push_back(co_await GetAssetFromBundle<T>({bundleId, std::move(path)}, options));
    co_return assets;
  }

  /// Waits until all of these bundles, and what they depend on, are there. False when one can't be loaded. They come
  /// even if the caller goes.
  virtual Task<bool> CoDownloadBundles(std::vector<std::string> bundleIds, BundleOptions options) = 0;
  /// Only asks for them. False when nothing has to be downloaded.
  virtual bool DownloadBundlesIfRequired(const std::vector<std::string>& bundleIds, const BundleOptions& options) = 0;
  /// Those that haven't begun.
  virtual void CancelBundleDownloads() = 0;

  /// Whether there is such a bundle.
  virtual bool IsBundleValid(const std::string& bundleId) = 0;
  /// Whether it can be loaded without a download.
  virtual bool IsBundleCached(const std::string& bundleId) = 0;
  virtual bool AreBundlesDownloading(const std::vector<std::string>& bundleIds) = 0;
  virtual bool AreBundlesLoaded(const std::vector<std::string>& bundleIds) = 0;

  /// All but these and what they depend on. Persistent ones stay unless they are asked for, too.
  virtual void UnloadUnusedBundles(const std::vector<std::string>& bundleIdsInUse, bool unloadPersistentBundles) = 0;
  virtual void UnloadAllBundles() = 0;

  /// A bundle has reached the device.
  virtual ReadOnlySignal<std::string>& BundleCachedSignal() = 0;
  /// An asset can't be loaded: its bundle, its path, what is wrong, and whether the player should be notified.
  virtual ReadOnlySignal<std::string, std::string, std::string, bool>& AssetBundleErrorSignal() = 0;

 protected:
  virtual Task<Shared<RefCounted>> CoGetAsset(TypeKey type, AssetData asset, AssetOptions options) = 0;
};

}  // namespace velkor::config
