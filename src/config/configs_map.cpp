/*
 * Translates keys into document ids by means of a map that is itself a document from the loader. A
 * request awaits that map first, then hands the id to the loader. When the loader announces
 * changed ids, they are passed on together with their keys. `map_` holds the last map that loaded,
 * and `GetConfigIdByKey`, which can't wait, looks there.
 */
#include "config/configs_map.h"

#include "base/log/log.h"
#include "config/yendra_settings.h"

namespace velkor::config {

struct ConfigMapInfo {
  std::string configId;
  std::string configKey;
};

void Describe(Fields& f, ConfigMapInfo& i) { f.Required("ConfigId", i.configId).Required("ConfigKey", i.configKey); }

struct ConfigsMapConfig {
  std::vector<ConfigMapInfo> configs;

  const std::string* FindId(std::string_view key) const {
    const auto info = std::ranges::find(configs, key, &ConfigMapInfo::configKey);
    // A key listed with an empty id counts as not listed, so callers fall back to the key.
    return info == configs.end() || info->configId.empty() ? nullptr : &info->configId;
  }
  const std::string* FindKey(std::string_view id) const {
    const auto info = std::ranges::find(configs, id, &ConfigMapInfo::configId);
    return info == configs.end() ? nullptr : &info->configKey;
  }
};

void Describe(Fields& f, ConfigsMapConfig& c) { f.Required("Configs", c.configs); }

// The listener gets a reference, but the task may suspend, so `CoTellUnloaded` takes its ids by
// value.
ConfigsMap::ConfigsMap(IYendraConfigLoader& loader, const YendraSettings& settings, CoroutineRunner& runner,
                       Named<Logger, "YENDRA"> log)
    : loader_(loader),
      settings_(settings),
      log_(log),
      tasks_(runner),
      unloading_(loader.ConfigsUnloadedSignal().AddListener(
          [this](const std::vector<std::string>& configIds) { tasks_.Start(CoTellUnloaded(configIds)); })) {}

/// The loader has the current one, and at once. When that can't be loaded, the previous one stays in use.
Task<std::shared_ptr<const ConfigsMapConfig>> ConfigsMap::CoGetMap() {
  auto map = co_await loader_.GetYendraConfig<ConfigsMapConfig>(settings_.configsMapInAppId);
  if (map) map_ = std::move(map);
  co_return map_;
}

Task<std::shared_ptr<const void>> ConfigsMap::CoGetConfig(ConfigKey key, const ConfigType& type) {
  const auto map = co_await CoGetMap();
  if (!map) co_return nullptr;
  const std::string* id = map->FindId(key.key);
  if (!id) log_.Error("Missing ConfigId for key: {}", key.key);
  // A key without an id serves as the id: with no entry for "HudMeta", the loader is asked for
  // "HudMeta".
  co_return co_await loader_.CoGetConfig(id ? *id : std::string(key.key), type);
}

Task<> ConfigsMap::CoTellUnloaded(std::vector<std::string> configIds) {
  const auto map = co_await CoGetMap();
  std::vector<ConfigKey> keys;
  for (const std::string& id : configIds) {
    const std::string* key = map ? map->FindKey(id) : nullptr;
    // The set keeps one copy of each key, and its elements stay in place as it grows, so keys
    // handed out earlier still refer to their texts.
    if (key) keys.push_back({*unloadedKeys_.insert(*key).first});
  }
  unloaded_.Dispatch(std::move(configIds), std::move(keys));
}

void ConfigsMap::PreloadConfigWithKey(ConfigKey key) { preloadKeys_.emplace_back(key.key); }

std::vector<std::string> ConfigsMap::GetPreloadConfigIds() const {
  std::vector<std::string> ids;
  for (const std::string& key : preloadKeys_) ids.push_back(GetConfigIdByKey(key));
  return ids;
}

std::string ConfigsMap::GetConfigIdByKey(std::string_view configKey) const {
  const std::string* id = map_ ? map_->FindId(configKey) : nullptr;
  return id ? *id : std::string(configKey);
}

}  // namespace velkor::config
