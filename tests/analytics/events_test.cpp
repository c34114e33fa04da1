/*
 * Checks the exact JSON that event details turn into, along with the helpers that fill them for
 * purchases, packages, collectibles and boosters. Tests set a few fields or call a helper, then
 * compare the whole text, so a changed key, order or number format shows up at once. Two smaller
 * parts cover the recording tracker that other tests can use and the timer for steps measured by
 * name.
 */
#include "analytics/events/award_details.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/events/multi_step_timer.h"
#include "analytics/events/purchase_details.h"
#include "base/log/log_capture.h"
#include "tests/support/recorded_events.h"

#include <gmock/gmock.h>

namespace velkor::analytics {
namespace {

using namespace literals;

// Being set decides, not the value: 0, false and the empty name are all written. The order is
// fixed by the type, as "c0" precedes "c1" though it was assigned later. Number forms differ too:
// chips become 1500.0, the decimal keeps its 1.50, and the two flags come out as 1 and false.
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

// A change is written as "num" and a stock as "inv". The booster with neither still gets "inv":0,
// so an entry never consists of its id alone.
TEST(EventDetailsTest, LeaveOutWhatIsUnknownOfABooster) {
  AWSBIEventDetails details;
  details.boosters = {
      {.boosterId = "Won", .delta = 2}, {.boosterId = "Owned", .totalCount = 3}, {.boosterId = "Header"}};
  EXPECT_EQ(details.ToJsonText(),
            R"({"bst":[{"bid":"Won","num":2},{"bid":"Owned","inv":3},{"bid":"Header","inv":0}]})");
}

// The argument wins where both have a value, so "Moon" replaces "Lanterns", while the chips it
// lacks survive. Its 0 stars count as a value.
TEST(EventDetailsTest, MergingKeepsWhatTheOtherLacks) {
  AWSBIEventDetails details, other;
  details.chipsUp = 100;
  details.gameName = "Lanterns";
  other.gameName = "Moon";
  other.stars = 0;
  EXPECT_EQ(details.Merge(other).ToJsonText(), R"({"c1":100.0,"g":"Moon","st":0})");
}

TEST(EventDetailsTest, TellWhatAPurchaseCostsAndBrings) {
  const StoreProduct product{"EUR", 5};
  const PackageAward chipsOnly{.chips = 1000};
  const PackageAward withBoosters{.chips = 1000, .boosters = {{"Luck", "3"}}};
  AWSBIEventDetails details;
  AddPurchaseInfo(details, &product, &chipsOnly, {"USD", "4.99"}, StoreType::Apple);
  EXPECT_EQ(details.ToJsonText(), R"({"sInfo":{"c":"EUR","v":5.0},"cInfo":{"c":"USD","v":"4.99",)"
                                  R"("lp":0.0,"cp":1000.0,"tp":0.0,"tsp":0.0,"tgp":0.0,"bst1":null}})");
  // For this store the provided data repeats the configured price, USD 4.99, where the first call
  // took EUR 5 from the product. The call also overwrites what the first one left in the same
  // details.
  AddPurchaseInfo(details, &product, &withBoosters, {"USD", "4.99"}, StoreType::BraskApple);
  EXPECT_EQ(details.inAppPurchaseServiceProvidedData.ToText(), R"({"c":"USD","v":"4.99"})");
  EXPECT_EQ(details.inAppPurchaseConfigProvidedData["bst1"].ToText(), R"([{"bid":"Luck","num":"3"}])");
}

TEST(EventDetailsTest, ListPackagesWhosePriceMayBeUnknown) {
  AWSBIEventDetails details;
  AddSmartPurchasePackage(details, "smart", "package", 500, 4.99_dec);
  AddSmartPurchasePackage(details, "smart", "other", 500, std::nullopt);
  // A price that isn't known becomes "?", and the package is still listed.
  EXPECT_EQ(details.ToJsonText(), R"({"spkgs":[{"sp":"smart","pp":"package","cInfo":{"c":"USD","v":4.99,"cp":500.0}},)"
                                  R"({"sp":"smart","pp":"other","cInfo":{"c":"USD","v":"?","cp":500.0}}]})");
}

// Collectibles are found inside gift boxes as well as at the top. The pearl is followed by a box
// with two awards of 500 chips, hence 1000; the 500 loose chips beside it belong to no collectible
// and are left out.
TEST(EventDetailsTest, ListCollectiblesWithWhatComesAfterThem) {
  const network::AwardItemInfo chips{.subtype = "Chips", .amount = 500};
  const network::AwardItemInfo shell{.id = "Shell", .type = "Collectible", .rarity = "Rare", .status = "New"};
  network::AwardItemInfo pearl = shell;
  pearl.id = "Pearl";
  pearl.nextItems = {{.type = "Giftbox", .items = {chips, chips}}};
  AWSBIEventDetails details;
  AddCollectibleAwardInfo(details, {chips, {.type = "Giftbox", .items = {pearl}}, shell});
  EXPECT_EQ(details.ToJsonText(),
            R"({"cll":[{"clInfo":{"clid":"Pearl","rr":"Rare","cls":"New","c1":1000.0,"t1":0.0,"ts1":0.0,"tg1":0.0}},)"
            R"({"clInfo":{"clid":"Shell","rr":"Rare","cls":"New","c1":0.0,"t1":0.0,"ts1":0.0,"tg1":0.0}}]})");
}

TEST(RecordedEventsTest, TakeDownEventsAndTheirDetails) {
  RecordedEvents events;
  AWSBIEventDetails details;
  details.dialogName = "Gift";
  events.LogEvent(BIEventsList::ViewDialog, details);
  events.LogEvent(BIEventsList::AppInitialized);
  events.TrackingFirstTimeMaxBet();
  // Details follow the event's key only when there are some; a first-time call is noted by its
  // name.
  EXPECT_THAT(events.lines, testing::ElementsAre(R"(m/vd {"dn":"Gift"})", "m/05-ali", "FirstTimeMaxBet"));
}

TEST(MultiStepTimerTest, MeasuresFromTheFirstStartUnlessForced) {
  LogCapture log;
  ManualClock clock;
  MultiStepTimer timer(clock);
  timer.Start("LoadGame");
  // 1900 microseconds come out as 1 because the rest is cut off, not rounded. The unforced second
  // start must not reset the time, or the result would be 0.
  clock.Advance(std::chrono::microseconds(1900));
  timer.Start("LoadGame");
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame"), 1);
  timer.Start("LoadGame", true);
  // The extra argument removes the timer after reading it, so a second later the name is unknown
  // and yields 0 instead of 1000.
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame", true), 0);
  clock.Advance(std::chrono::seconds(1));
  EXPECT_EQ(timer.GetTimeMiliseconds("LoadGame"), 0) << "it was removed";
  EXPECT_THAT(log.Take(), testing::SizeIs(1));
}

TEST(PurchaseDetailsTest, RewardsAndBoostersAreSentUnderTheirKeys) {
  AWSBIEventDetails details;
  RewardsViewAWSBIEventDetails reward;
  reward.lobbyCardPosition = 2;
  reward.cost = 500;
  reward.offerId = 77;
  AddRewardInfo(details, reward);
  AddBoosterPair(details, "Luck", "3");
  AddBoosterPair(details, "Haste", "1");
  // Each call appends to the one "bst1" list, in the order of the calls.
  EXPECT_EQ(details.ToJsonText(),
            R"({"lbps":2,"lp":500.0,"oi":77,"bst1":[{"bid":"Luck","num":"3"},{"bid":"Haste","num":"1"}]})");
}

}  // namespace
}  // namespace velkor::analytics
