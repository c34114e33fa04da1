/*
 * Uses a stored preference as a mark that a load is under way. It is set when a load begins and
 * deleted by `MarkTrusted`, so finding it at the next beginning means that the load before didn't
 * finish well.
 */
#include "config/cache_recovery.h"

#include "base/log/log.h"
#include "config/assets/asset_manifest_loader.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_device_cache.h"
#include "config/i_asset_bundle_loader.h"
#include "framework/prefs/player_prefs.h"

namespace velkor::config {
namespace {

constexpr std::string_view kCachesAreSuspect = "CACHES_ARE_SUSPECT";  // a preference

}  // namespace

void CacheRecovery::BeginLoad() {
  // A mark that is found stays set, so it covers the new load too.
  if (!prefs_.HasKey(kCachesAreSuspect)) return MarkSuspect();
  log_.Info("The last load failed: dropping the cached documents and the asset manifest.");
  active_.ClearAll();
  device_.ClearSavedCache();
  assetManifest_.Invalidate();
  bundles_.UnloadAllBundles();
}

void CacheRecovery::MarkSuspect() {
  prefs_.SetInt(kCachesAreSuspect, 1);
  // Saved at once, so that the mark is there even if the program crashes during the load.
  prefs_.Save();
}

void CacheRecovery::MarkTrusted() {
  prefs_.DeleteKey(kCachesAreSuspect);
  prefs_.Save();
}

}  // namespace velkor::config
