#include "analytics/bi_event_details.h"
#include "analytics/bi_events_list.h"
#include "analytics/multi_step_timer.h"
#include "tests/recorded_events.h"

#include <gmock/gmock.h>

namespace velkor::analytics {
namespace {

using namespace literals;

TEST(EventDetailsTest, WriteOnlyWhatIsThere) {
  AWSBIEventDetails details;
  EXPECT_EQ(details.ToJsonText(), "{}");

  details.chipsUp = 1500;
  details.chipsDown = 0;
  details.premiumUp = 1.50_dec;
  details.gameName = "";
  details.loyaltyLocked = true;
  details.retryFlag = false;
  details.remainingTime = std::chrono::minutes(5);
  details.speedBonus = CurrencyAwardInfo{.chipsUp = 20};
  details.purchasesForPurchaseBonus = {3, 4.5_dec};
  EXPECT_EQ(details.ToJsonText(), R"({"c0":0.0,"c1":1500.0,"t1":1.50,"g":"","ll":1,"r":false,"rt":"00:05:00",)"
                                  R"("sb":{"c1":20.0,"t1":0.0,"ts1":0.0,"tg1":0.0},"iapl":[3.0,4.5]})");
}

TEST(EventDetailsTest, MergingKeepsWhatTheOtherLacks) {
  AWSBIEventDetails details, other;
  details.chipsUp = 100;
  details.gameName = "Lanterns";
  other.gameName = "Moon";
  other.stars = 0;
  EXPECT_EQ(details.Merge(other).ToJsonText(), R"({"c1":100.0,"g":"Moon","st":0})");
}

TEST(RecordedEventsTest, TakeDownEventsAndTheirDetails) {
  RecordedEvents events;
  AWSBIEventDetails details;
  details.dialogName = "Gift";
  events.LogEvent(BIEventsList::ViewDialog, details);
  events.LogEvent(BIEventsList::AppInitialized);
  events.TrackingFirstTimeMaxBet();
  EXPECT_THAT(events.lines, testing::ElementsAre(R"(m/vd {"dn":"Gift"})", "m/05-ali", "FirstTimeMaxBet"));
}

TEST(MultiStepTimerTest, MeasuresFromTheFirstStartUnlessForced) {
  ManualClock clock;
  MultiStepTimer timer(clock);
  timer.Start("LoadGame");
  clock.Advance(std::chrono::microseconds(1900));
  timer.Start("LoadGame");
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame"), 1);
  timer.Start("LoadGame", true);
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame", true), 0);
  clock.Advance(std::chrono::seconds(1));
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame"), 0) << "it was removed";
}

}  // namespace
}  // namespace velkor::analytics
