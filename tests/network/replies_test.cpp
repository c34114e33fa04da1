/*
 * Parses sample replies into the network models and checks the sums and lists derived from them.
 * Balances are added up by currency, reason and milestone; awards are searched through their
 * nested containers. The builder tests go the other way and make an award from balance changes and
 * the consumables in Cupboard, whose entries each stand for one rule. The last test checks how a
 * cheat request is written as JSON.
 */
#include "analytics/events/award_details.h"
#include "analytics/events/bi_event_details.h"
#include "base/log/log_capture.h"
#include "base/reflect/fields.h"
#include "engine/scene/frame_loop.h"
#include "framework/event_manager.h"
#include "network/award_info_utils.h"
#include "network/controllers/common_response_processor.h"
#include "network/i_consumables.h"
#include "network/models/bonuses.h"
#include "network/models/cheats.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace velkor::network {
namespace {

using namespace literals;
using testing::ElementsAre;
using testing::FieldsAre;
using testing::IsEmpty;

template <class T>
T Parse(std::string_view text) {
  return Read<T>(Json::Parse(text));
}

// Currencies are read by name or number and reasons in either spelling, so "DailyBonus" and
// "dailybonus" add up to 100 + 50.5 = 150.5 credits, while the 5 of Loyalty stay apart.
TEST(BalancesTest, ChangesAddUpByCurrencyReasonAndMilestone) {
  const auto balances = Parse<Balances>(R"({"Credits": 1000.50, "Level": 18, "Deltas": [
    {"Amount": 100, "CurrencyType": "Credits", "Reason": "DailyBonus"},
    {"Amount": 50.5, "CurrencyType": 1, "Reason": "dailybonus", "MetaData": null},
    {"Amount": 5, "CurrencyType": "Loyalty", "Reason": "DailyBonus"},
    {"Amount": 7, "CurrencyType": "Credits", "Reason": "Quest", "MetaData": "first"},
    {"Amount": 9, "CurrencyType": "Credits", "Reason": "Quest", "MetaData": "second"},
    {"Amount": 3, "CurrencyType": "Credits", "Reason": "AReasonOfNextYear"},
    {"Amount": 2, "CurrencyType": "Credits", "Reason": null}]})");
  using enum DeltaCurrencyType;
  EXPECT_EQ(balances.GetDeltaTotal(Credits, DeltaReason::DailyBonus), 150.5_dec);
  EXPECT_EQ(balances.GetDeltaTotal(Loyalty, DeltaReason::DailyBonus), 5);
  EXPECT_EQ(balances.GetDeltaTotal(Credits, DeltaReason::Coupon), 0);
  // A milestone narrows the sum to its own entry, 7 and not 7 + 9. Asking with no milestone, as
  // the next line does, finds nothing, because both quest entries have one.
  EXPECT_EQ(balances.GetDeltaTotal(Credits, DeltaReason::Quest, "first"), 7);
  EXPECT_EQ(balances.GetDeltaTotal(Credits, DeltaReason::Quest, std::nullopt), 0);
  // A reason that the game doesn't know and a null one both count as Unknown, 3 + 2, so a new
  // reason from the server doesn't make the reply unreadable.
  EXPECT_EQ(balances.GetDeltaTotal(Credits, DeltaReason::Unknown), 5);
  // Writing uses the names whatever was read: the number 1 becomes "Credits" and "dailybonus" its
  // usual spelling.
  EXPECT_EQ(Write(balances.deltas[1]).ToText(),
            R"({"Amount":50.5,"CurrencyType":"Credits","Reason":"DailyBonus","MetaData":null})");
}

// The sample leaves some keys out on purpose. Fields without a key, such as startActivationDate
// and levelUpEvent, must stay empty and not fail the parse.
TEST(CommonResponseTest, CarriesTheWholeStateOfThePlayer) {
  const auto common = Parse<CommonResponseBlock>(R"({
    "Balances": {"Credits": 5, "Deltas": []},
    "Counters": {"Inventory": {"spins": {"Count": 12}}, "Updated": [{"CounterId": "spins", "Delta": 1}]},
    "Boosts": {"GlobalBoosts": [{"BoostDefinitionId": "double", "OriginalValue": 10, "BoostedValue": 20,
                                 "CurrencyType": "Chips", "Delta": 10}]},
    "Consumables": {"Inventory": {"clover": {"Count": 2, "Delta": 1, "Items": [{"Id": "c1"}],
      "TriggeredItems": [{"ConsumableItem": {"Id": "c0"}, "EndDate": "2024-03-05T13:00:00Z"}]}}},
    "AwardEvents": [{"SourceType": "Saga", "Items": [{"Type": "Giftbox", "Items": [{"Type": "Collectible",
      "Collection": {"CollectionId": "moths", "NumCompletions": 1, "Collectibles": [{"CollectibleId": "m1"}]}}]}]}],
    "PreviewQuests": [{"Id": "q1"}],
    "LoyaltyAccumulator": {"LoyaltyAwarded": 3}, "IsLoyaltyAvailable": true})");
  EXPECT_EQ(common.counters->inventory.At("spins").count, 12);
  EXPECT_EQ(common.counters->updated[0].counterId, "spins");
  EXPECT_EQ(common.boosts->globalBoosts[0].currencyType, MetaCurrencyTypes::Chips);
  const ConsumableState& clover = common.consumables->inventory.At("clover");
  EXPECT_EQ(clover.items[0].id, "c1");
  EXPECT_EQ(clover.triggeredItems[0].endDate->Hour(), 13);
  EXPECT_FALSE(clover.startActivationDate);
  // Follows the nesting down: the giftbox holds a collectible, and that holds the collection.
  EXPECT_EQ(common.awardEvents[0].items[0].items[0].collection->collectibles[0].collectibleId, "m1");
  // These quests stay plain JSON, so they are read by key and not by field.
  EXPECT_EQ(common.previewQuests[0]["Id"].AsText(), "q1");
  EXPECT_TRUE(common.loyaltyAccumulator->HasBananaRolledOver());
  EXPECT_FALSE(common.levelUpEvent);
}

TEST(AwardTest, CountsWhatContainersHold) {
  // Containers count by their contents at any depth shown here: 25 + 100 chips, without the 1000
  // under NextItems, which aren't held yet. Clover is 1 from the box and 2 from outside, so "3".
  // Star's "2.50" keeps its zero, and the consumable without an id is left out.
  const auto award = Parse<AwardInfo>(R"({"Items": [
    {"Type": "Giftbox", "Items": [
      {"Id": "box", "Items": [{"Id": "clover", "Type": "Consumable", "Amount": 1}, {"Subtype": "Chips", "Amount": 25}]},
      {"Subtype": "Chips", "Amount": 100},
      {"Id": "star", "Type": "Consumable", "Amount": 2.50},
      {"Type": "Consumable", "Amount": 9}],
     "NextItems": [{"Subtype": "Chips", "Amount": 1000}]},
    {"Id": "clover", "Type": "Consumable", "Amount": 2}]})");
  EXPECT_EQ(TotalAmount(award.items, "Chips"), 125);
  EXPECT_EQ(TotalAmount(award.items, "Premium"), 0);
  // The last things of a container come first, and what has no id can't be named.
  EXPECT_THAT(analytics::AllBoosters(award.items), ElementsAre(FieldsAre("star", "2.50"), FieldsAre("clover", "3")));
}

// Clover has both tags and a count, so it can be shown by its initializer. Ticket lacks
// "Widgetable", gift lacks "Purchasable", star has a count of 0, and retired has no initializer.
struct Cupboard final : IConsumables {
  std::vector<Consumable> GetConsumables() const override {
    return {{"ticket", {"Purchasable"}, 1},
            {"clover", {"Widgetable", "Purchasable"}, 2},
            {"gift", {"Widgetable"}, 3},
            {"star", {"Purchasable", "Widgetable"}, 0},
            {"retired", {"Purchasable", "Widgetable"}, 1}};
  }
  std::optional<std::string> GetConsumableInitializerId(std::string_view id) const override {
    if (id == "retired") return std::nullopt;
    return std::string(id) + "-initializer";
  }
  // An empty id means that the short one is unknown.
  std::string GetConsumableIdFromShortId(std::string_view shortId) const override {
    return shortId == "cl" ? "clover" : "";
  }
};

struct AwardBuilderTest : testing::Test {
  LogCapture log;
  // Must come before awards, which is built from it; members are initialised in the order of their
  // declaration.
  Cupboard consumables;
  AwardInfoUtils awards{consumables, Logger::Get("DEFAULT")};
};

TEST_F(AwardBuilderTest, APurchaseIsShownAsOneAward) {
  const auto balances = Parse<Balances>(R"({"Deltas": [
    {"Amount": 3, "CurrencyType": "PremiumGold", "Reason": "Purchase"},
    {"Amount": 500, "CurrencyType": "Credits", "Reason": "Purchase"},
    {"Amount": -20, "CurrencyType": "Premium", "Reason": "Purchase"},
    {"Amount": 70, "CurrencyType": "Premium", "Reason": "LevelUp"}]})");
  // Takes the gains of this reason: 500 and 3 are shown, the price of -20 and the 70 for the
  // level-up aren't. Credits appear as "Chips" and come first, although they are second in the
  // reply.
  const AwardInfo award = awards.CreateAwardItemFromBalances(balances, DeltaReason::Purchase);
  EXPECT_EQ(award.sourceType, "Gacha");
  ASSERT_EQ(award.items.size(), 1);
  EXPECT_EQ(award.items[0].type, "Giftbox");
  std::vector<std::string> shown;
  for (const AwardItemInfo& item : award.items[0].items) {
    // A currency has no id, which leaves two spaces in the expected text.
    shown.push_back(fmt::format("{} {} {} {}", item.type, item.subtype, item.id, item.amount));
  }
  // Clover goes under its initializer's id, while ticket keeps its own id and becomes a
  // ConsumableQuest. Gift, star and retired are left out.
  EXPECT_THAT(shown, ElementsAre("Currency Chips  500", "Currency PremiumGold  3", "Consumable  clover-initializer 2",
                                 "ConsumableQuest ConsumableQuest ticket 1"));
  // Ticket isn't reported, as a ConsumableQuest doesn't count as a booster.
  EXPECT_THAT(analytics::GetBoosterBIData(award), ElementsAre(FieldsAre("clover-initializer", "2")));
}

TEST_F(AwardBuilderTest, WhatCantBeNamedIsNoAward) {
  EXPECT_EQ(awards.CreateAwardItemInfoConsumableFromConsumableShortId("cl", 1)->id, "clover-initializer");
  EXPECT_FALSE(awards.CreateAwardItemInfoConsumableFromConsumableShortId("", 1));
  EXPECT_FALSE(awards.CreateAwardItemInfoConsumableFromConsumableShortId("unknown", 1));
  // One line for each of the two ids that couldn't be resolved; the call that worked has logged
  // nothing.
  EXPECT_EQ(log.Take().size(), 2);
  const AwardInfo nothing = AwardInfoUtils::CreateAwardInfo({});
  // Even an empty award has one item, so code that takes the first one finds a "None", which isn't
  // a booster.
  EXPECT_EQ(nothing.items[0].type, "None");
  EXPECT_THAT(analytics::GetBoosterBIData(nothing), IsEmpty());
  EXPECT_THAT(analytics::GetBoosterBIData({}), IsEmpty());
}

TEST(CounterCheatTest, TheKeySaysWhetherTheNumberIsAddedOrSet) {
  // The extra parentheses are needed because the macro would take the comma between the braces for
  // the end of its argument.
  EXPECT_EQ((VelkorCounterCheatRequest{VelkorCounterCheatType::Value, 12.5_dec}.ToJson().ToText()),
            R"({"Value":12.5})");
  EXPECT_EQ((VelkorCounterCheatRequest{VelkorCounterCheatType::Delta, -3}.ToJson().ToText()), R"({"Delta":-3})");
}

}  // namespace
}  // namespace velkor::network
