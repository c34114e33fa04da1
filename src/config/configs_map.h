#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "config/config_keys.h"
#include "config/config_loader.h"
#include "config/forward.h"

#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor::config {

struct ConfigsMapConfig;

/// Remote configuration documents by their keys. This is where features get theirs:
///
///   std::shared_ptr<const HudMeta> hud = co_await configs.GetYendraConfig<HudMeta>(ConfigKeys::HudMeta);
///   if (!hud) co_return;
///
/// A document is read once and shared, so ask for it where it is needed instead of handing it around.
class ConfigsMap {
 public:
  INJECT(ConfigsMap(IYendraConfigLoader& loader, const YendraSettings& settings, CoroutineRunner& runner,
                    Named<Logger, "YENDRA"> log));

  template <class T>
  ConfigRequest<T> GetYendraConfig(ConfigKey key) {
    return ConfigRequest<T>(CoGetConfig(key, kConfigType<T>));
  }
  /// A document that fails to load leaves the old one in use. `document` must live as long as the task.
  template <class T>
  Task<> CoLoadInto(ConfigKey key, std::shared_ptr<const T>& document) {
    if (auto loaded = co_await GetYendraConfig<T>(key)) document = std::move(loaded);
  }
  /// Under which id the server publishes a document; the key itself when it doesn't say. Good once any document has
  /// been asked for here.
  std::string GetConfigIdByKey(std::string_view configKey) const;

  /// Adds a document to the batch that ends every start and restart, so that it is there when it is first needed.
  void PreloadConfigWithKey(ConfigKey key);
  std::vector<std::string> GetPreloadConfigIds() const;
  /// Documents that somebody had asked for have changed: their ids, and the keys of those that have one. Whoever shows
  /// one of them may ask for it again.
  ReadOnlySignal<std::vector<std::string>, std::vector<ConfigKey>>& ConfigsAndConfigKeysUnloadedSignal() {
    return unloaded_;
  }

 private:
  Task<std::shared_ptr<const ConfigsMapConfig>> CoGetMap();
  Task<> CoTellUnloaded(std::vector<std::string> configIds);
  Task<std::shared_ptr<const void>> CoGetConfig(ConfigKey key, const ConfigType& type);

  IYendraConfigLoader& loader_;
  const YendraSettings& settings_;
  Logger& log_;
  std::shared_ptr<const ConfigsMapConfig> map_;
  std::vector<std::string> preloadKeys_;
  std::set<std::string> unloadedKeys_;  // `ConfigKey`s refer to their texts, whatever becomes of the map
  Signal<std::vector<std::string>, std::vector<ConfigKey>> unloaded_;
  TaskScope tasks_;
  Subscription unloading_;
};

}  // namespace velkor::config
