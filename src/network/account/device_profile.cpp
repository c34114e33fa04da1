#include "network/account/device_profile.h"

#include "framework/config_manager.h"
#include "framework/player_prefs.h"
#include "network/account/native_bridge.h"

#include <stdexcept>

namespace velkor::network {

namespace {

constexpr std::string_view kDeviceIdKey = "user_deviceid";
constexpr std::string_view kAdvertisingIdKey = "user_adid";

}  // namespace

DeviceProfile::DeviceProfile(INativeBridge& device, ConfigManager& config, PlayerPrefs& prefs)
    : device_(device), config_(config), prefs_(prefs) {}

std::string DeviceProfile::DeviceId() const { return Keep(kDeviceIdKey, &INativeBridge::UniqueId); }

std::string DeviceProfile::DeviceAdId() const {
  return device_.ClientPlatform() == PlatformType::Android ? Keep(kAdvertisingIdKey, &INativeBridge::AdvertisingId)
                                                           : "";
}

/// What the device says the first time, whatever it says later.
std::string DeviceProfile::Keep(std::string_view key, std::string (INativeBridge::*ask)() const) const {
  std::string value = prefs_.GetString(key);
  if (!value.empty()) return value;
  value = (device_.*ask)();
  if (!value.empty()) {
    prefs_.SetString(key, value);
    prefs_.Save();
  }
  return value;
}

std::string DeviceProfile::ClientVersion() const {
  return fmt::format("{}.{}", device_.AppVersion(), device_.AppBuildNumber());
}

std::string DeviceProfile::ClientEnvironment() const {
  const AppConfig& config = config_.Config();
  const bool isProduction = config.environment == BackendEnvironmentType::PROD;
  const bool isFirstTub = config.yendraTub == YendraTubType::Tub0;
  return fmt::format("{} {}", isProduction ? "" : EnumName(config.environment),
                     isFirstTub ? "" : std::to_string(static_cast<int>(config.yendraTub)));
}

HttpHeaders DeviceProfile::GetHeaders() const {
  const std::string deviceId = DeviceId();
  if (deviceId.empty()) throw std::runtime_error("Failure getting device ID.");
  HttpHeaders headers;
  headers.Set("X-Client-Version", ClientVersion());
  headers.Set("X-Device-ID", deviceId);
  headers.Set("X-Device-Type", device_.IsTablet() ? "Tablet" : "Phone");
  headers.Set("X-Platform-Type", EnumName(device_.ClientPlatform()));
  headers.Set("X-Store-Type", EnumName(config_.Config().storeType));
  if (const std::string id = DeviceAdId(); !id.empty()) headers.Set("X-Device-Ad-ID", id);
  if (const std::string name = device_.OperatingSystem(); !name.empty()) headers.Set("X-Operating-System-Name", name);
  return headers;
}

}  // namespace velkor::network
