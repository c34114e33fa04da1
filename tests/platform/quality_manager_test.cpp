/*
 * Checks how a quality level and a frame rate are chosen, applied and logged when the whole client
 * runs on a simulated phone. Much of the evidence is log lines, and each count covers only the
 * lines since the count before it.
 */
#include "platform/quality_manager.h"

#include "tests/platform/simulated_phone.h"

namespace velkor::platform {
namespace {

using QualityTest = PhoneTest;

TEST_F(QualityTest, TheMemoryChoosesTheLevel) {
  // The first two cases sit on either side of the limit, and a reported size of 0 does not count
  // as little memory.
  const std::pair<int, Quality> cases[] = {{1023, Quality::Lowest}, {1024, Quality::Highest}, {0, Quality::Highest}};
  for (const auto& [megabytes, expected] : cases) {
    phone.info.memoryMegabytes = megabytes;
    StartProgram();
    EXPECT_EQ(Get<QualityManager>().CurrentQuality(), expected) << megabytes;
  }
}

TEST_F(QualityTest, AnUnknownValueKeepsTheLevelAndIsReportedOnce) {
  StartProgram();
  auto& quality = Get<QualityManager>();
  quality.SetCurrentQuality(Quality::Medium);
  quality.SetCurrentQuality(Quality{250});
  EXPECT_EQ(CountLogged("Apply Quality: 250, QualityLevel: Medium"), 1);
  quality.SetCurrentQuality(Quality{260});
  quality.SetCurrentQuality(Quality{260});
  EXPECT_EQ(CountLogged("Quality 260 not found!"), 1);
}

TEST_F(QualityTest, ANewFrameRateIsAppliedOnce) {
  StartProgram();
  EXPECT_EQ(CountLogged("Apply FrameRate: 60"), 1);
  auto& quality = Get<QualityManager>();
  for (const int rate : {60, 0, -5}) quality.SetCurrentFrameRate(rate);
  // The count above has used up the first line. 60 is already in force, and 0 and -5 are refused,
  // so no new line appears.
  EXPECT_EQ(CountLogged("Apply FrameRate"), 0);
  quality.TogglePowerSaving();
  EXPECT_EQ(engine->frames.FramesPerSecond(), 30);
  EXPECT_EQ(CountLogged("Apply FrameRate: 30"), 1);
}

}  // namespace
}  // namespace velkor::platform
