#pragma once

#include "framework/app_config.h"
#include "framework/forward.h"

#include <filesystem>
#include <functional>
#include <string>
#include <string_view>

namespace velkor {

/// Reads the application configuration: "AppConfig.json" among the build's content, or else the copy inside the
/// program, without cheats.
class ConfigManager {
 public:
  ConfigManager(std::filesystem::path contentFolder, PlayerPrefs& prefs);

  /// Read on first use; the reference stays good.
  const AppConfig& Config();
  /// Lets the next `Config` read again.
  void Clear() { isLoaded_ = false; }
  /// Changes what was read and what will be.
  void SetOverride(std::function<void(AppConfig&)> change);

 private:
  std::string ChooseFile();
  bool IsDeveloperBuild() const;
  bool LoadFromContent(const std::string& configFile);
  void LoadBuiltIn();
  void DeserializeConfig(std::string_view configText);

  std::filesystem::path contentFolder_;
  PlayerPrefs& prefs_;
  AppConfig config_;
  std::function<void(AppConfig&)> override_;
  bool isLoaded_ = false;
};

}  // namespace velkor
