/*
 * Answers what kind of device the app runs on, from the model and system texts of DeviceInfo and
 * the measurements of the display. The functions keep no state; the tablet test builds on the iPad
 * and Kindle Fire tests and on the display's natural orientation.
 */
#include "platform/device_traits.h"

#include "base/text/letter_case.h"
#include "engine/device/device_info.h"

#include <algorithm>
#include <charconv>

namespace velkor::platform {
namespace {

constexpr float kMaxPhoneWidthInches = 7;
constexpr std::string_view kKindleFireModels[] = {
    "Amazon Kindle Fire", "Amazon KFOT",   "Amazon KFTT",   "Amazon KFJWI",  "Amazon KFJWA",
    "Amazon KFAPWI",      "Amazon KFAPWA", "Amazon KFTHWI", "Amazon KFTHWA", "Amazon KFSOWI"};

}  // namespace

OSVersionNumber OSVersionNumber::Parse(std::string_view text) {
  OSVersionNumber version;
  // Without a digit the position is npos, and the limit makes this remove the whole text. "Android
  // 4.1.2" gives 4 and 1; the rest is ignored.
  text.remove_prefix(std::min(text.find_first_of("0123456789"), text.size()));
  const char* end = text.data() + text.size();
  const char* next = std::from_chars(text.data(), end, version.majorVersion).ptr;
  if (next != end && *next == '.') std::from_chars(next + 1, end, version.minorVersion);
  return version;
}

NaturalOrientation DisplayMetrics::GetDeviceDefaultOrientation() const {
  const bool isSideways = quarterTurns % 2 != 0;
  // A device in landscape after one quarter turn is a portrait one: both flags are true, so they
  // don't differ.
  return isLandscape != isSideways ? NaturalOrientation::Landscape : NaturalOrientation::Portrait;
}

bool IsRunningOnIPad(const DeviceInfo& device) {
  // Only the model's letters are lowered, so the search word has to stay in lower case.
  return device.platform == Platform::Ios &&
         !std::ranges::search(device.model, std::string_view("ipad"), {}, [](char c) { return ToLower(c); }).empty();
}

bool IsRunningOnKindleFire(const DeviceInfo& device) {
  return device.platform == Platform::Android && std::ranges::count(kKindleFireModels, device.model) > 0;
}

bool IsRunningOnTablet(const DeviceInfo& device, const DisplayMetrics& display) {
  if (device.platform != Platform::Android) return IsRunningOnIPad(device);
  return device.model == "asus Nexus 7" || IsRunningOnKindleFire(device) ||
         display.GetDeviceDefaultOrientation() == NaturalOrientation::Landscape ||
         display.WidthInInches() > kMaxPhoneWidthInches;
}

bool IsAndroidVersion4_1_orLower(const DeviceInfo& device) {
  const OSVersionNumber version = OSVersionNumber::Parse(device.operatingSystem);
  // A text without a version number fails the test for a major version above 0 and doesn't count
  // as an old system.
  return device.platform == Platform::Android && version.majorVersion > 0 && version <= OSVersionNumber{4, 1};
}

}  // namespace velkor::platform
