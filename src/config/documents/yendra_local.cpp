/*
 * Finds documents in a folder under "Assets/Config/YendraLocal", and loads them from there without
 * a server. With local mode off the folder's path stays empty, and every search ends without a
 * result. The loader turns a missing or unreadable file into a logged error and a null document,
 * so whoever awaits it has to check for null.
 */
#include "config/documents/yendra_local.h"

#include "base/files.h"
#include "base/log/log.h"
#include "config/documents/config_document.h"
#include "config/yendra_settings.h"

namespace velkor::config {

YendraLocal::YendraLocal(const YendraSettings& settings) {
  if (!settings.yendraLocalModeEnabled) return;
  const std::string& name = settings.yendraLocalDirectory;
  folder_ = std::filesystem::path("Assets/Config/YendraLocal") / (name.empty() ? "default" : name);
}

std::optional<std::filesystem::path> YendraLocal::FindFile(std::string_view configId) const {
  if (folder_.empty() || !IsPlainFileName(configId)) return std::nullopt;
  // The order matters: if both files exist, the ".json" one wins.
  for (std::string_view ending : {".json", ".lua"}) {
    std::filesystem::path file = folder_ / std::string(configId).append(ending);
    if (std::filesystem::exists(file)) return file;
  }
  return std::nullopt;
}

Task<std::shared_ptr<const void>> LocalOnlyYendraConfigLoader::CoGetConfig(std::string configId,
                                                                           const ConfigType& type) {
  try {
    const auto file = local_.FindFile(configId);
    // Caught just below, so that a missing file is logged in the same way as a broken one.
    if (!file) throw ConfigException("There is no such file.");
    co_return ConfigDocument(*file).Read(type);
  } catch (const std::exception& error) {
    log_.Error(error, "Error Loading Local config file: {}", configId);
  }
  co_return nullptr;
}

}  // namespace velkor::config
