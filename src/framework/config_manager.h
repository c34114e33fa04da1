#pragma once

#include "framework/app_config.h"

#include <filesystem>
#include <string>
#include <string_view>

namespace velkor {

class PlayerPrefs;

/// Reads the application configuration: "AppConfig.json" among the build's content, or else the copy inside the
/// program.
class ConfigManager {
 public:
  ConfigManager(std::filesystem::path contentFolder, PlayerPrefs& prefs);

  /// Read on first use; the reference stays good.
  const AppConfig& Config();
  /// Lets the next `Config` read again.
  void Clear() { isLoaded_ = false; }
  /// Takes the place of the configured game server, whatever is read.
  void UseServer(std::string address);

 private:
  std::string ChooseFile();
  bool LoadFromContent(const std::string& configFile);
  void LoadBuiltIn();
  void DeserializeConfig(std::string_view configText);

  std::filesystem::path contentFolder_;
  PlayerPrefs& prefs_;
  AppConfig config_;
  std::string server_;
  bool isLoaded_ = false;
};

}  // namespace velkor
