/*
 * Ties the settings of an edition to the keys they have in its configuration, and works out the
 * regional ending from two of them.
 */
#include "framework/app_config.h"

#include "base/reflect/fields.h"

namespace velkor {

// The keys must match the file letter for letter, "hasCheats" included. `edition` has no key
// because it is derived from the other settings.
void Describe(Fields& f, AppConfig& c) {
  f("PROJECT_NAME", c.projectName)("APP_NAME", c.appName)("PRODUCT_NAME", c.productName)("BUNDLE_ID", c.bundleId);
  f("RESOURCES_EDITOR_PATH", c.resourcesEditorPath)("BUNDLES_EDITOR_PATH", c.bundlesEditorPath);
  f("BUNDLE_ROOT_PATH", c.bundleRootPath);

  f("DIALOG_SCALE_INTERVAL", c.dialogScaleInterval)("DIALOG_TITLE_MAX_WIDTH", c.dialogTitleMaxWidth);
  // While the factor is at its default of 0, `MasterAnimationTuner` turns every finite duration
  // into 0.
  f("ALERT_DEFAULT_WIDTH", c.alertDefaultWidth)("MASTER_ANIMATION_TUNING_FACTOR", c.masterAnimationTuningFactor);
  f("MAINVIEW_HUD_ITEMS_CASCADE_INTERVAL", c.mainviewHudItemsCascadeInterval);
  f("SUBVIEW_HUD_ITEMS_CASCADE_INTERVAL", c.subviewHudItemsCascadeInterval);
  f("MAIN_MENU_POP_INTERVAL", c.mainMenuPopInterval)("POPSICLE_POP_INTERVAL", c.popsiclePopInterval);
  f("POPSICLE_SYMBOL_ROTATE_INTERVAL", c.popsicleSymbolRotateInterval);

  f("PROPERTIES_FILE_PATH", c.propertiesFilePath)("STORE_TYPE", c.storeType)("STORE_EDITOR_URL", c.storeEditorUrl);
  f("STORE_DEVICE_URL", c.storeDeviceUrl)("LANGUAGES_EMBED", c.languagesEmbed);

  f("IAP_ENABLED", c.iapEnabled)("OTHERLEVELS_ENABLED", c.otherlevelsEnabled)("ADJUST_ENABLED", c.adjustEnabled);
  f("HELPSHIFT_ENABLED", c.helpshiftEnabled)("ASSETBUNDLES_ENABLED", c.assetbundlesEnabled);
  f("YENDRA_LOAD_LOCAL", c.yendraLoadLocal)("YENDRA_LOCAL_PATH", c.yendraLocalPath);
  f("EVENT_EXECUTOR_TYPE", c.eventExecutorType)("LUA_DEBUGGER_ENABLED", c.luaDebuggerEnabled);
  f("REMOTE_NOTIF_ENABLED", c.remoteNotifEnabled)("AWS_ENABLED", c.awsEnabled);

  f("NETWORK_ENDPOINT", c.networkEndpoint)("NETWORK_HEADERS", c.networkHeaders)("ENVIRONMENT", c.environment);
  f("YENDRA_TUB", c.yendraTub)("CRASH_REPORTS_URL", c.crashReportsUrl)("hasCheats", c.hasCheats);

  f("SOCIAL_AUTH_PROVIDER", c.socialAuthProvider)("SOCIAL_AUTH_STRATEGY", c.socialAuthStrategy);
  f("OFFLINE_ENABLED", c.offlineEnabled)("SAGA_ENABLED", c.sagaEnabled)("GACHA_ENABLED", c.gachaEnabled);
  f("ORVANE_DEBUG_ENDPOINT", c.orvaneDebugEndpoint);
}

// Cuts each occurrence of the project's name out of the edition's: "DunmarrowKO" without
// "Dunmarrow" leaves "KO". Equal names give an empty region; an edition that doesn't contain the
// project's name comes back whole.
std::string AppConfig::AppRegion() const {
  std::string region = appName;
  // An empty name would be found at 0 again and again, and erasing nothing would never end the
  // loop.
  if (projectName.empty()) return region;
  // The search goes on where the erased part began, since the rest has moved up to there.
  for (size_t at = 0; (at = region.find(projectName, at)) != std::string::npos;) region.erase(at, projectName.size());
  return region;
}

}  // namespace velkor
