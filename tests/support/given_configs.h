#pragma once

#include "config/config_loader.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

/// Documents that a test gives, in place of those that a server publishes:
///
///   GivenConfigs configs;
///   configs.documents["HudMeta"] = Json::Parse(R"({"Title": "Fair"})");
class GivenConfigs final : public IYendraConfigLoader {
 public:
  std::map<std::string, Json, std::less<>> documents;
  bool isSlow = false;  // each document takes a frame
  Signal<std::vector<std::string>> configsUnloadedSignal;

  TaskHandle BatchLoadConfigs(std::vector<std::string>) override { return {}; }
  Task<std::shared_ptr<const void>> CoGetConfig(std::string configId, const ConfigType& type) override {
    if (isSlow) co_await NextFrame();
    const auto document = documents.find(configId);
    co_return document == documents.end() ? nullptr : ReadConfig(document->second, type);
  }
  ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() override { return configsUnloadedSignal; }
};

}  // namespace velkor::config
