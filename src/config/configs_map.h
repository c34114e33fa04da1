#pragma once

#include "base/inject.h"
#include "config/config_keys.h"
#include "config/config_loader.h"

#include <memory>
#include <string>
#include <string_view>

namespace velkor {
class Logger;
}

namespace velkor::config {

struct ConfigsMapConfig;
struct YendraSettings;

/// Remote configuration documents by their keys. This is where features get theirs:
///
///   std::shared_ptr<const HudMeta> hud = co_await configs.GetYendraConfig<HudMeta>(ConfigKeys::HudMeta);
///   if (!hud) co_return;
///
/// A document is read once and shared, so ask for it where it is needed instead of handing it around.
class ConfigsMap {
 public:
  INJECT(ConfigsMap(IYendraConfigLoader& loader, const YendraSettings& settings, Named<Logger, "YENDRA"> log));

  template <class T>
  ConfigRequest<T> GetYendraConfig(ConfigKey key) {
    return ConfigRequest<T>(CoGetConfig(key, kConfigType<T>));
  }
  /// Under which id the server publishes a document; the key itself when it doesn't say. Good once any document has
  /// been asked for here.
  std::string GetConfigIdByKey(std::string_view configKey) const;

 private:
  Task<std::shared_ptr<const void>> CoGetConfig(ConfigKey key, const ConfigType& type);

  IYendraConfigLoader& loader_;
  const YendraSettings& settings_;
  Logger& log_;
  std::shared_ptr<const ConfigsMapConfig> map_;
};

}  // namespace velkor::config
