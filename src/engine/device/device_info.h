#pragma once

#include "base/reflect/enum_names.h"

#include <cstdint>
#include <string>

namespace velkor {

enum class Platform : uint8_t { Other, Linux, Windows, MacOs, Android, Ios, Web };
ENUM_NAMES(Platform, Other, Linux, Windows, MacOs, Android, Ios, Web)

/// What doesn't change while the program runs. Texts are empty where the device doesn't tell.
struct DeviceInfo {
  static DeviceInfo Read();

  bool IsPhoneOrTablet() const { return platform == Platform::Android || platform == Platform::Ios; }

  Platform platform = Platform::Other;
  std::string name;  // the one its owner gave it
  std::string model, operatingSystem, processor;
  int processorCount = 0, memoryMegabytes = 0;
};

/// What the player has set the device to: "zh" and "TW", or nothing.
struct DeviceLanguage {
  static DeviceLanguage Read();
  std::string language, country;
};

}  // namespace velkor
