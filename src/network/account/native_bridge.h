#pragma once

#include "base/enum_names.h"

#include <string>

namespace velkor::network {

enum class PlatformType { Unknown, Android, Ios, Standalone, WindowsPhone, WebGL };
ENUM_NAMES(PlatformType, Unknown, Android, Ios, Standalone, WindowsPhone, WebGL)

/// What the server and the player's account need of the device.
class INativeBridge {
 public:
  virtual ~INativeBridge() = default;

  virtual PlatformType ClientPlatform() const = 0;
  virtual std::string AppVersion() const = 0;
  virtual int AppBuildNumber() const = 0;
  /// The same for the life of an installation; may be empty.
  virtual std::string UniqueId() const = 0;
  virtual std::string AdvertisingId() const = 0;  // empty where there is none
  virtual bool IsTablet() const = 0;
  /// Whether there is any way out: it doesn't ask the server.
  virtual bool IsInternetReachable() const = 0;

  virtual std::string DeviceName() const = 0;
  virtual std::string ModelName() const = 0;
  virtual std::string OperatingSystem() const = 0;
  virtual std::string ProcessorName() const = 0;
  virtual int MemorySizeMegabytes() const = 0;
};

}  // namespace velkor::network
