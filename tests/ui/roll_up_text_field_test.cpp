/*
 * Checks the text counter that rolls towards a target, using a bare scene and frame loop instead
 * of the whole program. Make() builds a counter with a start value, Run() lets time pass, and the
 * tests compare text, value and completions.
 */
#include "ui/widgets/roll_up_text_field.h"

#include "base/log/log_capture.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "tests/support/test_services.h"

#include <gmock/gmock.h>

namespace velkor::ui {
namespace {

using namespace literals;

struct RollUpTest : testing::Test {
  template <class Counter = RollUpTextField>
  Counter& Make(Decimal start) {
    GameObject& object = scene.Create("Counter", nullptr, &services);
    text = &object.AddComponent<Text>();
    Counter& counter = object.AddComponent<Counter>();
    counter.SetRollUpTarget(start, true);
    // Attached after the first fill, so completions counts what follows it.
    listening = counter.OnRollUpTargetComplete().AddListener([this] { ++completions; });
    return counter;
  }
  void Run(int tenths) {
    while (tenths-- > 0) frames.Run(0.1);
  }

  LogCapture log;
  FrameLoop frames;
  TestServices services;
  // Holds on to the frame loop, so it must be declared after it.
  Scene scene{frames};
  Text* text = nullptr;
  int completions = 0;
  Subscription listening;
};

TEST_F(RollUpTest, TheFirstFillAndFallsJumpWithoutCompleting) {
  auto& counter = Make(5'000'000'000);
  EXPECT_EQ(text->GetText(), "5,000,000,000");
  counter.SetRollUpTarget(40, true);
  EXPECT_EQ(text->GetText(), "40");
  Run(20);
  EXPECT_EQ(completions, 0);
}

TEST_F(RollUpTest, AClaimRollsInLinearlyInRealTimeOnceItIsRedeemed) {
  auto& counter = Make(1'000);
  const int first = counter.AddClaim(1'800);
  counter.AddClaim(7);
  Run(20);
  EXPECT_EQ(text->GetText(), "1,000");

  // Stops scaled time; the roll goes on, so it follows real time.
  frames.Clock().SetTimeScale(0);
  counter.RedeemRollup(first);
  Run(9);
  // Halfway after 0.9 seconds: 1,000 + 1,800 / 2 = 1,900, which puts the full roll at 1.8 seconds.
  EXPECT_NEAR(counter.DisplayedValue().ToDouble(), 1'900, 1);
  Run(20);
  EXPECT_EQ(text->GetText(), "2,800");
  EXPECT_EQ(completions, 1);

  counter.AddClaim(3);
  // Id 0 redeems whatever is outstanding: 2,800 + 7 + 3 = 2,810.
  counter.RedeemRollup(0);
  EXPECT_EQ(counter.GetRollupTarget(), 2'810);
}

TEST_F(RollUpTest, ANewTargetDropsTheClaimsAndStartsFromThePreviousTarget) {
  auto& counter = Make(1'000);
  const int claim = counter.AddClaim(500);
  counter.SetRollUpTarget(2'000, true);
  Run(2);
  counter.SetRollUpTarget(3'000, true);
  Run(1);
  // After 0.2 seconds the value was still far below 2,000; exceeding it now shows that the new
  // roll began at the old target.
  EXPECT_GT(counter.DisplayedValue(), 2'000);
  counter.RedeemRollup(claim);
  EXPECT_EQ(counter.GetRollupTarget(), 3'000);
  EXPECT_THAT(log.Take(),
              testing::Contains(testing::Field(&LogCapture::Line::text, testing::HasSubstr("invalid id: 1"))));
}

TEST_F(RollUpTest, AFractionalTargetCompletesOnce) {
  Make(1).SetRollUpTarget(1234.9_dec, true);
  Run(40);
  // The fraction is cut, not rounded.
  EXPECT_EQ(text->GetText(), "1,234");
  EXPECT_EQ(completions, 1);
}

TEST_F(RollUpTest, TheVariantRollsDownToo) {
  auto& counter = Make<RollUpDownTextField>(2'000);
  counter.SetRollUpTarget(200, true);
  Run(9);
  // Halfway down from 2,000 to 200, where the base class would have jumped.
  EXPECT_NEAR(counter.DisplayedValue().ToDouble(), 1'100, 1);
  Run(10);
  EXPECT_EQ(text->GetText(), "200");
}

}  // namespace
}  // namespace velkor::ui
