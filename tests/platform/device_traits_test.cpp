/*
 * Checks how system versions are parsed and compared, and which devices count as tablets. The
 * device description is built from a platform, a model and a system text, so no real hardware is
 * involved.
 */
#include "platform/device_traits.h"

#include "tests/platform/simulated_phone.h"

namespace velkor::platform {
namespace {

TEST(DeviceTraitsTest, VersionsCompareAsPairsOfIntegers) {
  // The parts compare as integers: 12 is greater than 3, although 10.12 is less than 10.3 as a
  // decimal. Text without numbers parses to the default version.
  EXPECT_GT(OSVersionNumber::Parse("10.12"), OSVersionNumber::Parse("10.3.1"));
  EXPECT_LT(OSVersionNumber::Parse("10.12"), OSVersionNumber::Parse("11"));
  EXPECT_EQ(OSVersionNumber::Parse("beta.x"), OSVersionNumber());
  const std::pair<const char*, bool> systems[] = {{"Android OS 4.1.2 / API-16", true},
                                                  {"Android OS 3.2 / API-13", true},
                                                  {"Android OS 4.2 / API-17", false},
                                                  {"Android OS 5.0 / API-21", false},
                                                  {"Android", false}};
  for (const auto& [system, isOld] : systems) {
    EXPECT_EQ(IsAndroidVersion4_1_orLower(MakeDeviceInfo(Platform::Android, "", system)), isOld) << system;
  }
}

TEST(DeviceTraitsTest, TabletsAreKnownByModelShapeOrWidth) {
  // Model names match by exact case, as the two spellings of asus show. Width is pixels divided by
  // dpi: 690 / 100 = 6.9 inches is a phone, 701 / 100 = 7.01 a tablet. Landscape counts only if
  // the device is not turned, since a phone on its side is landscape too, and only on a mobile
  // platform.
  const std::tuple<Platform, const char*, DisplayMetrics, bool> cases[] = {
      {Platform::Ios, "iPad7,1", {}, true},
      {Platform::Ios, "iPhone9,1", {}, false},
      {Platform::Android, "Amazon KFTT", {}, true},
      {Platform::Android, "asus Nexus 7", {}, true},
      {Platform::Android, "Asus Nexus 7", {}, false},
      {Platform::Android, "narrow", {.widthPixels = 690, .xdpi = 100}, false},
      {Platform::Android, "wide", {.widthPixels = 701, .xdpi = 100}, true},
      {Platform::Android, "landscape", {.isLandscape = true}, true},
      {Platform::Android, "held sideways", {.quarterTurns = 1, .isLandscape = true}, false},
      {Platform::Linux, "computer", {.isLandscape = true}, false}};
  for (const auto& [platform, model, display, isTablet] : cases) {
    EXPECT_EQ(IsRunningOnTablet(MakeDeviceInfo(platform, model), display), isTablet) << model;
  }
}

}  // namespace
}  // namespace velkor::platform
