/*
 * Derives the settings once from the app's configuration; the cache name changes with the app's
 * name, environment or yendraTub, which keeps their files apart.
 */
#include "config/yendra_settings.h"

#include "framework/config_manager.h"

namespace velkor::config {

YendraSettings::YendraSettings(ConfigManager& config) {
  const AppConfig& app = config.Config();
  yendraLocalDirectory = app.yendraLocalPath;
  yendraLocalModeEnabled = app.yendraLoadLocal;
  configsMapInAppId = "ConfigsMap" + app.edition.regionSuffix;
  cacheFileEnvironmentName = fmt::format("{}-{}-{}", app.appName, EnumName(app.environment), EnumName(app.yendraTub));
}

}  // namespace velkor::config
