/*
 * Checks the arithmetic of wheel and reel spins without a scene or a server. For a wheel, a
 * calculator turns a slice index and a kind of stop into a target and a rest angle, and
 * PlanWheelSpin turns these into a motion that can be asked for its distance at a given time. A
 * reel keeps its own state instead: it is advanced frame by frame and comes to its stop after
 * Release. Wheel angles are in degrees with eight slices of 45 each, reel positions in segments on
 * a ring of twelve.
 */
#include "base/random.h"
#include "games/bonus/reel/reel_spin.h"
#include "games/bonus/wheel/wheel_spin.h"

#include <gtest/gtest.h>

#include <cmath>

namespace velkor::bonus {
namespace {

using enum SpinDirection;
using enum StopType;

BasicWheelConfig::LevelConfig Level(SpinDirection direction, int pegs) {
  BasicWheelConfig::LevelConfig level;
  level.wheel.pegs.count = pegs;
  level.spin = {direction, 0.3f, 8, 0.5f, 360, 3, 2, 30, 10, 0.4f, {}};
  return level;
}

// Sixteen pegs stand 22.5 degrees apart, and slice 2 covers 90 to 135. The two directions mirror
// each other about its middle at 112.5, so each clockwise and counter-clockwise pair adds up to
// 225, as 79.75 and 145.25 do.
TEST(WheelSpin, EachKindOfStopAimsBesideAPeg) {
  Random random(1);
  const TargetAngleCalculator clockwise(Level(Clockwise, 16), 8), counter(Level(CounterClockwise, 16), 8);
  EXPECT_FLOAT_EQ(clockwise.GetStartAngle(), 33.75f);
  EXPECT_FLOAT_EQ(clockwise.GetAngleForIndex(2, ReturnFrom, random), 79.75f);
  EXPECT_FLOAT_EQ(counter.GetAngleForIndex(2, ReturnFrom, random), 145.25f);
  EXPECT_FLOAT_EQ(clockwise.GetAngleForIndex(2, JustOver, random), 122.75f);
  EXPECT_FLOAT_EQ(counter.GetAngleForIndex(2, JustOver, random), 102.25f);
  EXPECT_NEAR(clockwise.GetRestAngle(2, 79.75f), 101.25f, 0.02f);
  EXPECT_NEAR(counter.GetRestAngle(2, 145.25f), 123.75f, 0.02f);
}

TEST(WheelSpin, RestsOnTheChosenSliceWhateverThePegsAndPhases) {
  using Spin = BasicWheelConfig::SpinConfig;
  Random random(1);
  // One phase at a time loses its time, speed or distance, so a division by that value would show
  // up here.
  for (const auto zeroed : {&Spin::backDisplacement, &Spin::backTime, &Spin::accelerateTime, &Spin::speed,
                            &Spin::deccelerateTime, &Spin::coastSpeed}) {
    for (const int pegs : {0, 5, 8, 16, 20, 24}) {
      for (const SpinDirection direction : {Clockwise, CounterClockwise}) {
        BasicWheelConfig::LevelConfig level = Level(direction, pegs);
        level.spin.*zeroed = 0;
        const TargetAngleCalculator angles(level, 8);
        float angle = angles.GetStartAngle();
        for (int spin = 0; spin < 24; ++spin) {
          const int index = spin % 8;
          const float target = angles.GetAngleForIndex(index, static_cast<StopType>(spin / 8), random);
          const SpinMotion motion = PlanWheelSpin(level.spin, angle, target, angles.GetRestAngle(index, target));
          ASSERT_LT(motion.Duration(), 20);
          // A moment past the end must still give the final distance. The result is where the next
          // spin starts, so the motion is tried from many angles.
          angle = Modulo(angle + level.spin.Sign() * motion.DistanceAt(motion.Duration() + 0.01f), 360);
          ASSERT_EQ(static_cast<int>(angle / 45), index) << pegs << " pegs, spin " << spin;
        }
      }
    }
  }
}

TEST(WheelSpin, NeverJumps) {
  const SpinMotion motion = PlanWheelSpin(Level(Clockwise, 16).spin, 33.75f, 112, 123.74f);
  EXPECT_GT(motion.Distance(), 3 * 360);
  // The limit of 3.7 degrees in a hundredth of a second allows 370 degrees a second.
  for (float time = 0; time < motion.Duration(); time += 0.01f) {
    ASSERT_LT(std::abs(motion.DistanceAt(time + 0.01f) - motion.DistanceAt(time)), 3.7f) << time;
  }
}

const ReelSpinnerConfig kReel{"Reel", {0, -2400}, 50, 0.4f, 0.5f, 1, 400};

TEST(ReelSpin, GlidesOntoTheTargetAtAnyFrameRateAndReplyDelay) {
  for (int target = 0; target < 12; ++target) {
    for (const float frame : {1 / 120.f, 1 / 30.f, 0.33f}) {
      for (const float delay : {0.f, 1.7f, 9.f}) {
        SCOPED_TRACE(testing::Message() << target << ", " << frame << ", " << delay);
        ReelSpin spin(kReel, 200, 12, target);
        float time = 0;
        for (; !spin.HasStopped(); time += frame) {
          ASSERT_LT(time, delay + 6);
          // Release is called again on each later frame, so repeating it must not restart the
          // stop.
          if (time >= delay) spin.Release();
          const float before = spin.Position();
          spin.Advance(frame);
          // 2400 units a second over segments of 200 make 12 segments a second. The remainder
          // takes the short way round the ring: from 11.5 to 0.3 is 0.8, not -11.2. Even the
          // longest frame covers less than half the ring, so the short way is the real one.
          ASSERT_LE(std::abs(std::remainder(spin.Position() - before, 12)), 12 * frame + 0.01f);
        }
        EXPECT_GE(time, delay + kReel.deccelerateTime);
        EXPECT_EQ(spin.CurrentIndex(), target);
        EXPECT_EQ(GetSegmentOffset(target, spin.Position(), 12), 0);
      }
    }
  }
}

TEST(ReelSpin, APhaseWithoutTimeOrSpeedIsSkipped) {
  for (const ReelSpinnerConfig& config : {ReelSpinnerConfig{"", {0, 2400}, 50, 0, 0, 0, 0}, ReelSpinnerConfig{}}) {
    ReelSpin spin(config, 200, 12, 7);
    for (int frame = 0; frame < 100; ++frame) {
      if (frame == 20) spin.Release();
      spin.Advance(0.05f);
      ASSERT_TRUE(std::isfinite(spin.Position()));
    }
    EXPECT_TRUE(spin.HasStopped());
    EXPECT_EQ(spin.Position(), 7);
  }
}

// An offset is the short way round, from above -6 up to 6: segment 7 is five behind the origin
// rather than seven ahead.
TEST(ReelSpin, SegmentsWrapAroundTheOrigin) {
  EXPECT_EQ(GetSegmentOffset(6, 0, 12), 6);
  EXPECT_EQ(GetSegmentOffset(7, 0, 12), -5);
  EXPECT_EQ(GetSegmentOffset(0, 11.5f, 12), 0.5f);
}

}  // namespace
}  // namespace velkor::bonus
