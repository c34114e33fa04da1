#pragma once

#include "platform/forward.h"

#include <compare>
#include <cstdint>
#include <string_view>

namespace velkor::platform {

/// An operating system's version. 10.12 is newer than 10.3.
struct OSVersionNumber {
  /// From the first number in the text: "8.1.0", "Android OS 4.1.2 / API-16". A part without digits is 0.
  static OSVersionNumber Parse(std::string_view text);
  auto operator<=>(const OSVersionNumber&) const = default;

  int majorVersion = 0, minorVersion = 0;
};

enum class NaturalOrientation : uint8_t { Portrait, Landscape };

/// The screen as Android reports it; all zero elsewhere.
struct DisplayMetrics {
  float WidthInInches() const { return xdpi > 0 ? static_cast<float>(widthPixels) / xdpi : 0; }
  float HeightInInches() const { return ydpi > 0 ? static_cast<float>(heightPixels) / ydpi : 0; }
  /// The screen's shape when the device isn't rotated.
  NaturalOrientation GetDeviceDefaultOrientation() const;

  int widthPixels = 0, heightPixels = 0;
  float xdpi = 0, ydpi = 0;
  int quarterTurns = 0;      // the current rotation
  bool isLandscape = false;  // at that rotation
};

bool IsRunningOnIPad(const DeviceInfo& device);
bool IsRunningOnKindleFire(const DeviceInfo& device);
bool IsRunningOnTablet(const DeviceInfo& device, const DisplayMetrics& display);
bool IsAndroidVersion4_1_orLower(const DeviceInfo& device);

}  // namespace velkor::platform
