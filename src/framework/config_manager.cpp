/*
 * Loads the configuration on first use and keeps it until it is cleared. `Config` picks a file
 * name, tries that file in the content folder and falls back to the copy compiled into the
 * program. Both ways end in `DeserializeConfig`, which checks the schema, fills `config_`, applies
 * the override and derives the edition, in that order.
 */
#include "framework/config_manager.h"

#include "base/files.h"
#include "base/json/json_schema.h"
#include "base/log/static_logger.h"
#include "base/reflect/fields.h"
#include "framework/editions.h"
#include "framework/prefs/player_prefs.h"

namespace velkor {

namespace {

#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Wc23-extensions"
// Bare bytes without a terminating zero, so the length has to come from `sizeof`.
constexpr char kBuiltInConfig[] = {
#embed "../../content/AppConfig.json"
};
constexpr char kSchema[] = {
#embed "../../content/AppConfigSchema.json"
};
#pragma clang diagnostic pop

constexpr std::string_view kOverrideKey = "APP_CONFIG_PATH_OVERRIDE";
constexpr const char* kUsualFile = "AppConfig.json";

}  // namespace

ConfigManager::ConfigManager(std::filesystem::path contentFolder, PlayerPrefs& prefs)
    : contentFolder_(std::move(contentFolder)), prefs_(prefs) {}

const AppConfig& ConfigManager::Config() {
  if (!isLoaded_ && !LoadFromContent(ChooseFile())) LoadBuiltIn();
  return config_;
}

// The override works on freshly read values, so a second one replaces the first instead of adding
// to it.
void ConfigManager::SetOverride(std::function<void(AppConfig&)> change) {
  override_ = std::move(change);
  Clear();
}

/// Developers can choose another environment's file. In players' hands a stored preference must not redirect the
/// client to another server.
std::string ConfigManager::ChooseFile() {
  if (prefs_.HasKey(kOverrideKey)) {
    std::string chosen = prefs_.GetString(kOverrideKey);
    if (IsDeveloperBuild() && IsPlainFileName(chosen)) return chosen;
    // A choice that is refused is also forgotten, so it can't take effect in a later build.
    prefs_.DeleteKey(kOverrideKey);
  }
  return kUsualFile;
}

// Looks at the usual file, not the chosen one, so a chosen file can't declare itself a
// developer's. A missing or unreadable file counts as a player's build.
bool ConfigManager::IsDeveloperBuild() const try {
  return Json::Parse(ReadFile(contentFolder_ / kUsualFile).value_or("{}"))["hasCheats"].AsBool(false);
} catch (const std::exception&) {
  return false;
}

bool ConfigManager::LoadFromContent(const std::string& configFile) {
  try {
    // A missing file and an empty one are treated alike.
    if (std::string text = ReadFile(contentFolder_ / configFile).value_or(""); !text.empty()) {
      DeserializeConfig(text);
      QvLog::Log("[ConfigManager] Loading configuration from StreamingAssets/{}", configFile);
      return true;
    }
    QvLog::LogWarning(
        "<color=red>[ConfigManager] Missing AppConfig.json from StreamingAssets folder. Defaulting to PROD values via "
        "Resources folder. Try resetting your environment if this was unintended.</color>");
  } catch (const std::exception& error) {
    QvLog::LogWarning("[ConfigManager] Exception loading configuation from StreamingAssets: {}", error.what());
  }
  // After a failure the next load starts from the usual file again. This load goes straight to the
  // built-in copy.
  prefs_.DeleteKey(kOverrideKey);
  return false;
}

/// Players' games have this copy, too, and must not get cheats by losing their file.
void ConfigManager::LoadBuiltIn() {
  QvLog::Log("ConfigManager: Loading configuration from Resources/AppConfig.json");
  DeserializeConfig(Json::Parse({kBuiltInConfig, sizeof kBuiltInConfig}).Set("hasCheats", false).ToText());
}

/// A file that breaks the schema is used all the same, as far as it can be read.
void ConfigManager::DeserializeConfig(std::string_view configText) {
  const Json json = Json::Parse(configText);
  for (const std::string& message : CheckSchema(Json::Parse({kSchema, sizeof kSchema}), json)) {
    QvLog::LogError("AppConfig.json: {}", message);
  }
  config_ = Read<AppConfig>(json);
  // Must come before `DeriveEdition`, so that an override of the sign-in provider also changes the
  // edition's traits.
  if (override_) override_(config_);
  config_.edition = DeriveEdition(config_);
  // Set last: if anything above throws, the configuration still counts as not loaded.
  isLoaded_ = true;
}

}  // namespace velkor
