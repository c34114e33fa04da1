/*
 * Makes OK pass the restart a task that empties the bundle cache.
 */
#include "meta/settings/clear_cache_dialog.h"

#include "config/assets/asset_bundle_cache.h"
#include "config/i_asset_bundle_loader.h"
#include "framework/event_manager.h"

namespace velkor::meta {

void ClearCacheDialog::OnCreated() {
  Dialog::OnCreated();
  SetOkCallback([services = services_](Dialog&) {
    services.Get<EventManager>().restartAppWithLoadAndStartup.Dispatch([services] {
      // Loaded bundles go first, then the cache behind them, if this setup has one.
      services.Get<config::IAssetBundleLoader>().UnloadAllBundles();
      if (const auto* cache = services.TryGet<config::AssetBundleCache>()) cache->Clear();
      return TaskHandle();
    });
  });
}

}  // namespace velkor::meta
