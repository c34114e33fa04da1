/*
 * Calls the logger directly, with a clock moved by hand and a recorder that keeps each event as a
 * line of name, space and JSON details, and checks what those details hold.
 */
#include "meta/saga/model/saga_bi_logger.h"

#include "meta/saga/model/saga_state.h"
#include "sequencer/routing/event_action.h"
#include "tests/support/recorded_events.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::meta {
namespace {

using testing::ElementsAre;

struct SagaBILoggerTest : testing::Test {
  // Parses from the first space on; at least one event must have been logged before.
  Json LastDetails() const { return Json::Parse(events.lines.back().substr(events.lines.back().find(' '))); }

  ManualClock clock;
  analytics::RecordedEvents events;
  SagaBILogger logger{events, clock};
};

TEST_F(SagaBILoggerTest, AFinishedChallengeReportsItsAwardOrItsFailure) {
  // Chips are summed through nested items too: 100 + 50 = 150.
  const auto completed = Read<CompletedSagaQuestData>(Json::Parse(R"({"Award": {
      "SpinsLeft": 4, "BetUpBonusCoinAward": 7, "BetUpBonusGemAward": {"Premium": 2}, "AwardEvent": {"Items": [
        {"Subtype": "Chips", "Amount": 100}, {"Items": [{"Subtype": "Chips", "Amount": 50}]}]}}})"));
  logger.LogFinishChallenge({"z", "n"}, "d1", true, completed, {});
  EXPECT_EQ(LastDetails()["c1"].AsDecimal(), 150);
  EXPECT_EQ(LastDetails()["sr"].AsDecimal(), 4);
  EXPECT_EQ(LastDetails()["bb"]["c1"].AsDecimal(), 7);
  EXPECT_EQ(LastDetails()["bb"]["t1"].AsDecimal(), 2);

  // Without an award, sr is 0 and bb is left out altogether.
  logger.LogFinishChallenge({"z", "n"}, "d1", false, {}, FailedSagaQuestData{10, 9000, 2, 900});
  EXPECT_EQ(LastDetails()["sr"].AsDecimal(), 0);
  EXPECT_EQ(LastDetails()["tci"].AsDecimal(), 9000);
  EXPECT_TRUE(LastDetails()["bb"].IsMissing());
}

TEST_F(SagaBILoggerTest, TheLoadTimeCountsFromTheLastStart) {
  logger.LogSagaLoadingStart(sequencer::EventAction().WithStringTriggerOrigin("lobbycard"));
  clock.Advance(std::chrono::milliseconds(1500));
  // The first end uses up the start, so the second has no time to report and its details are
  // empty.
  logger.LogSagaLoadingEnd();
  logger.LogSagaLoadingEnd();
  EXPECT_THAT(events.lines, ElementsAre(R"(j/10-jls {"to":"lobbycard"})", R"(j/20-jlc {"tl":1500})", "j/20-jlc {}"));
}

}  // namespace
}  // namespace velkor::meta
