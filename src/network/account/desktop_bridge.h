/*
 * Answers the native questions for a desktop: the app's version and the device's traits are
 * constants, while the hardware and system names are looked up.
 */
#pragma once

#include "network/account/native_bridge.h"

#include <string>

namespace velkor::network {

/// A computer with a desktop.
class DesktopBridge : public INativeBridge {
 public:
  PlatformType ClientPlatform() const override { return PlatformType::Standalone; }
  std::string AppVersion() const override { return "1.0.0"; }
  int AppBuildNumber() const override { return 1; }
  std::string UniqueId() const override;
  // DeviceProfile neither stores an empty id nor sends a header for it.
  std::string AdvertisingId() const override { return {}; }
  bool IsTablet() const override { return false; }
  bool IsInternetReachable() const override { return true; }

  std::string DeviceName() const override;
  std::string ModelName() const override;
  std::string OperatingSystem() const override;
  std::string ProcessorName() const override;
  int MemorySizeMegabytes() const override;
};

}  // namespace velkor::network
