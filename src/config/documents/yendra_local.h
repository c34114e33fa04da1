#pragma once

#include "base/reflect/inject.h"
#include "config/config_loader.h"
#include "config/forward.h"

#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::config {

/// Documents that developers keep beside the program, in place of the server's: "HudMeta.json", or "Intro.lua" for a
/// script.
class YendraLocal {
 public:
  INJECT(YendraLocal(const YendraSettings& settings));

  /// Empty when there is none, or when this program takes none.
  std::optional<std::filesystem::path> FindFile(std::string_view configId) const;

 private:
  std::filesystem::path folder_;  // empty when turned off
};

/// For tools without a server: all documents are local.
class LocalOnlyYendraConfigLoader final : public IYendraConfigLoader {
 public:
  INJECT(LocalOnlyYendraConfigLoader(const YendraLocal& local, Named<Logger, "YENDRA"> log))
      : local_(local), log_(log) {}

  TaskHandle BatchLoadConfigs(std::vector<std::string>) override { return {}; }
  Task<std::shared_ptr<const void>> CoGetConfig(std::string configId, const ConfigType& type) override;
  ReadOnlySignal<std::vector<std::string>>& ConfigsUnloadedSignal() override { return never_; }

 private:
  const YendraLocal& local_;
  Logger& log_;
  Signal<std::vector<std::string>> never_;
};

}  // namespace velkor::config
