/*
 * Collects what the server is told about the device and the app, and turns it into the headers
 * that GetHeaders returns. The device and advertising ids pass through Keep, which prefers the
 * value in PlayerPrefs, so they stay the same between runs once they are stored. The other values
 * are read anew each time.
 */
#include "network/account/device_profile.h"

#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/i_native_bridge.h"

#include <stdexcept>

namespace velkor::network {

namespace {

constexpr std::string_view kDeviceIdKey = "user_deviceid";
constexpr std::string_view kAdvertisingIdKey = "user_adid";

std::string_view PlatformName(Platform platform) {
  switch (platform) {
    case Platform::Android:
      return "Android";
    case Platform::Ios:
      return "Ios";
    case Platform::Web:
      return "WebGL";
    default:
      return "Standalone";
  }
}

}  // namespace

DeviceProfile::DeviceProfile(Device& device, INativeBridge& native, ConfigManager& config, PlayerPrefs& prefs)
    : device_(device), native_(native), config_(config), prefs_(prefs) {}

std::string DeviceProfile::DeviceId() const {
  return Keep(kDeviceIdKey, [this] { return device_.Id(); });
}

std::string DeviceProfile::DeviceAdId() const {
  // Other platforms get an empty id before the prefs are read, so a stored one isn't used there
  // either.
  if (device_.Info().platform != Platform::Android) return {};
  return Keep(kAdvertisingIdKey, [this] { return native_.AdvertisingId(); });
}

/// The stored value; without one, the device's, which is stored then.
template <class Ask>
std::string DeviceProfile::Keep(std::string_view key, Ask ask) const {
  std::string value = prefs_.GetString(key);
  if (!value.empty()) return value;
  value = ask();
  // An empty answer isn't stored, so the next call asks the device again.
  if (!value.empty()) {
    prefs_.SetString(key, value);
    prefs_.Save();
  }
  return value;
}

std::string DeviceProfile::ClientVersion() const {
  return fmt::format("{}.{}", native_.AppVersion(), native_.AppBuildNumber());
}

// Leaves out the defaults but keeps the space between the parts: production on Tub0 gives " ", and
// production on a tub with the value 2 gives " 2".
std::string DeviceProfile::ClientEnvironment() const {
  const AppConfig& config = config_.Config();
  const bool isProduction = config.environment == BackendEnvironmentType::PROD;
  const bool isFirstTub = config.yendraTub == YendraTubType::Tub0;
  return fmt::format("{} {}", isProduction ? "" : EnumName(config.environment),
                     isFirstTub ? "" : std::to_string(static_cast<int>(config.yendraTub)));
}

HttpHeaders DeviceProfile::GetHeaders() const {
  const std::string deviceId = DeviceId();
  // The device id is required, while the advertising id and the system's name are left out below
  // when they are empty.
  if (deviceId.empty()) throw std::runtime_error("Failure getting device ID.");
  HttpHeaders headers;
  headers.Set("X-Client-Version", ClientVersion());
  headers.Set("X-Device-ID", deviceId);
  headers.Set("X-Device-Type", native_.IsTablet() ? "Tablet" : "Phone");
  headers.Set("X-Platform-Type", PlatformName(device_.Info().platform));
  headers.Set("X-Store-Type", EnumName(config_.Config().storeType));
  if (const std::string id = DeviceAdId(); !id.empty()) headers.Set("X-Device-Ad-ID", id);
  if (const std::string name = device_.Info().operatingSystem; !name.empty())
    headers.Set("X-Operating-System-Name", name);
  return headers;
}

}  // namespace velkor::network
