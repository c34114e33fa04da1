/*
 * Sets up the bindings for documents, asset bundles, recovery and texts, each shared across
 * contexts. Just one choice is made while binding: the application configuration decides which
 * class loads the bundles. `ConfigManager` must therefore be available and hold its configuration
 * before this runs.
 */
#include "config/config_bindings.h"

#include "config/assets/asset_bundle_cache.h"
#include "config/assets/asset_bundle_loader.h"
#include "config/assets/asset_manifest_api_controller.h"
#include "config/assets/asset_manifest_loader.h"
#include "config/assets/asset_manifest_model.h"
#include "config/assets/local_asset_bundle_loader.h"
#include "config/cache_recovery.h"
#include "config/configs_map.h"
#include "config/documents/config_events.h"
#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_config_api_controller.h"
#include "config/documents/yendra_config_loader.h"
#include "config/documents/yendra_device_cache.h"
#include "config/documents/yendra_local.h"
#include "config/documents/yendra_manifest_loader.h"
#include "config/documents/yendra_model.h"
#include "config/localizer.h"
#include "config/texts/language_loader.h"
#include "config/www_image_get.h"
#include "config/yendra_settings.h"
#include "framework/config_manager.h"

namespace velkor::config {

void ConfigBindings::OnBind() {
  Bind<YendraSettings>().ToSelf().CrossContext();
  Bind<YendraLocal>().ToSelf().CrossContext();
  Bind<YendraModel>().ToSelf().CrossContext();
  Bind<YendraActiveCache>().ToSelf().CrossContext();
  Bind<YendraDeviceCache>().ToSelf().CrossContext();
  Bind<YendraConfigApiController>().ToSelf().CrossContext();
  Bind<YendraManifestLoader>().ToSelf().CrossContext();
  Bind<IYendraConfigLoader>().To<YendraConfigLoader>().CrossContext();
  Bind<ConfigsMap>().ToSelf().CrossContext();
  Bind<ConfigEvents>().ToSelf().CrossContext();

  // Bound whether or not bundles are enabled. `CacheRecovery` needs the manifest loader in either
  // case, and that loader's `CoLoad` returns at once when bundles are off.
  Bind<AssetManifestApiController>().ToSelf().CrossContext();
  Bind<AssetManifestModel>().ToSelf().CrossContext();
  Bind<AssetManifestLoader>().ToSelf().CrossContext();
  Bind<AssetBundleCache>().ToSelf().CrossContext();
  // `AssetManifestLoader` tests the same switch, so the manifest and the bundles are either both
  // remote or both left out.
  if (GetInstance<ConfigManager>().Config().assetbundlesEnabled) {
    Bind<IAssetBundleLoader>().To<AssetBundleLoader>().CrossContext();
  } else {
    Bind<IAssetBundleLoader>().To<LocalAssetBundleLoader>().CrossContext();
  }

  Bind<CacheRecovery>().ToSelf().CrossContext();
  Bind<WWWImageGet>().ToSelf().CrossContext();

  // One chain serves both the network's interface and `Localizer` itself. It replaces an earlier
  // binding of the interface, which is why this module comes after `NetworkBindings`.
  Rebind<network::IStartupLocale>().Bind<Localizer>().To<Localizer>().CrossContext();
  Bind<LanguageLoader>().ToSelf().CrossContext();
}

}  // namespace velkor::config
