/*
 * Checks the hourly bonus button from the press to the countdown and back, including a bonus
 * collected elsewhere, a lost network and a session taken over elsewhere. The server's balance
 * tells whether a press has really paid out.
 */
#include "framework/config_manager.h"
#include "meta/hourly_bonus/hourly_bonus_model.h"
#include "tests/support/hud_fixture.h"

#include <gmock/gmock.h>

namespace velkor::meta {

namespace {

using HourlyBonusTest = HudTest;

TEST_F(HourlyBonusTest, ItIsCollectedOnceAnHour) {
  const Decimal before = ServerChips();
  ASSERT_TRUE(Tap("HourlyBonus"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("HourlyBonus/Countdown"); }));
  EXPECT_TRUE(RunUntil([this] { return FindActive("HourlyBonusDoober"); }, 1));
  const Decimal after = ServerChips();
  EXPECT_GT(after, before);
  // A press during the countdown must not pay again; the meters get time to settle before the
  // balance is compared.
  ASSERT_TRUE(Tap("HourlyBonus"));
  EXPECT_TRUE(MetersReachTheServersBalances(8));
  EXPECT_EQ(ServerChips(), after);

  clock.Advance(std::chrono::hours(1));
  EXPECT_TRUE(RunUntil([this] { return FindActive("HourlyBonus/Ready"); }, 3));
}

TEST_F(HourlyBonusTest, ABonusThatWasCollectedElsewhereBecomesACountdown) {
  CollectHourlyBonus();
  ASSERT_TRUE(Tap("HourlyBonus"));
  ASSERT_TRUE(RunUntil([this] { return FindActive("HourlyBonus/Countdown"); }, 3));
  // The client has not collected this bonus itself, so its countdown has to come from the server.
  EXPECT_GT(Get<HourlyBonusModel>().TimeUntilHourlyBonus(), std::chrono::minutes(59));
  EXPECT_THAT(messages, testing::IsEmpty());
}

TEST_F(HourlyBonusTest, WithoutANetworkNothingCoversTheButtonThatTriesAgain) {
  dismissesMessages = false;
  std::chrono::milliseconds slowFrameTime{500};
  auto& config = Get<ConfigManager>();
  config.SetOverride([](AppConfig& changed) { changed.networkEndpoint = "http://example.invalid/"; });
  program->GetDevice().SetOnline(false);
  ASSERT_TRUE(Tap("HourlyBonus"));
  // Swaps in frames of half a second, so the 3 seconds pass in about 6 frames. The variable keeps
  // the usual frame time, and the second swap puts it back.
  std::swap(frameTime, slowFrameTime);
  RunFor(3);
  std::swap(frameTime, slowFrameTime);
  // The connection must work again before "Ok" is pressed, as that press repeats the request.
  config.SetOverride({});
  program->GetDevice().SetOnline(true);
  ASSERT_TRUE(Tap("Ok"));
  EXPECT_TRUE(RunUntil([this] { return FindActive("HourlyBonus/Countdown"); }, 5));
}

TEST_F(HourlyBonusTest, NothingCoversTheQuestionWhetherToPlayHere) {
  dismissesMessages = false;
  server.Misbehave({.path = "hourlybonus/collect",
                    .trouble = server::Trouble::Status,
                    .status = 401,
                    .body = Json::Object({{"SessionAcquiredElsewhere", true}})});
  ASSERT_TRUE(Tap("HourlyBonus"));
  RunFor(3);
  // The tap succeeds only if no other view lies over the question.
  EXPECT_TRUE(Tap("GenericDialog/Ok"));
}

}  // namespace

}  // namespace velkor::meta
