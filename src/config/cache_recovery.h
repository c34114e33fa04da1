#pragma once

#include "base/reflect/inject.h"
#include "config/forward.h"

namespace velkor::config {

class AssetManifestLoader;

/// Recovers from a cached document or manifest that is well-formed but wrong, which no validation can rule out: after a
/// load that failed, the next one drops the caches and fetches everything again. Downloaded bundles stay,
/// since their checksums are verified.
class CacheRecovery {
 public:
  INJECT(CacheRecovery(PlayerPrefs& prefs, YendraActiveCache& active, YendraDeviceCache& device,
                       AssetManifestLoader& assetManifest, IAssetBundleLoader& bundles, Named<Logger, "YENDRA"> log))
      : prefs_(prefs), active_(active), device_(device), assetManifest_(assetManifest), bundles_(bundles), log_(log) {}

  /// Call once the server has answered, so that an offline start keeps what it has. Drops the caches if they are
  /// suspect. The load that begins counts as failed, also after a crash, until `MarkTrusted` is called.
  void BeginLoad();
  void MarkSuspect();
  void MarkTrusted();

 private:
  PlayerPrefs& prefs_;
  YendraActiveCache& active_;
  YendraDeviceCache& device_;
  AssetManifestLoader& assetManifest_;
  IAssetBundleLoader& bundles_;
  Logger& log_;
};

}  // namespace velkor::config
