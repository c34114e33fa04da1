/*
 * Checks what boosters, collectibles and mixed awards do to a player's balances, calling the
 * inventory functions directly instead of sending requests. Booster shares, durations and prizes
 * are read from the world's rules rather than written out here. The player starts without credits
 * or gems, and several checks compare whole balances on that ground. Time stands still until a
 * test advances the clock.
 */
#include "server/inventory.h"

#include "base/time/device_clock.h"
#include "server/awards.h"
#include "server/game_server.h"

#include <gtest/gtest.h>

namespace velkor::server {
namespace {

struct InventoryTest : testing::Test {
  void Trigger(std::string_view id) {
    GrantAward(player, {{"Consumable", std::string(id)}}, "Coupon");
    TriggerConsumable(player, id);
  }
  /// What the boosts add to a spin.
  Decimal Gain(Currency currency, int bet, int win) {
    const Decimal before = player.Balance(currency);
    BoostSpin(player, bet, win);
    return player.Balance(currency) - before;
  }

  /// Of what it raises or gives back.
  Decimal ShareOf(std::string_view boost) { return rules[boost]["Share"].AsDecimal(); }

  // The order of declaration matters: the server is built from the clock, and the player from the
  // server's world.
  ManualClock clock;
  GameServer server{{}, clock};
  Player player{server.GetWorld(), server.GetWorld().accounts.Create("device", "password")};
  const Json rules = server.GetWorld().ReadRules("Boosters");
};

TEST_F(InventoryTest, EachBoosterHasItsEffect) {
  EXPECT_EQ(Gain(Currency::Credits, 1000, 400), 0);
  for (const char* id : {"FoxFire", "OwlInk", "MoonDew"}) Trigger(id);
  EXPECT_EQ(Gain(Currency::Credits, 1000, 400), ShareOf("FoxFireWins") * 400);
  // Only a spin that wins nothing gets a share of its bet back; the win of 400 above got none.
  EXPECT_EQ(Gain(Currency::Credits, 1000, 0), ShareOf("MoonDewRefund") * 1000);
  EXPECT_EQ(Gain(Currency::Credits, 0, 0), 0);
  const Decimal points = server.GetWorld().levels.PointsForBet(1000);
  EXPECT_EQ(Gain(Currency::LevelIndexPoint, 1000, 0), (ShareOf("OwlInkExperience") * points).Ceiling());
  // Trigger granted a single FoxFire and used it, so another one without a grant is refused.
  EXPECT_THROW(TriggerConsumable(player, "FoxFire"), Refusal);
}

TEST_F(InventoryTest, APausedBoosterHasNoEffectAndKeepsItsTime) {
  Trigger("FoxFire");
  // Leaves 20 seconds on the booster. The paused hour takes nothing from them, so after 19 more
  // seconds it still works, and one second later it has ended and can no longer be paused.
  clock.Advance(std::chrono::seconds(rules["FoxFireWins"]["Seconds"].AsInt() - 20));
  ASSERT_TRUE(SetConsumablePaused(player, "FoxFire-0", true));
  clock.Advance(std::chrono::hours(1));
  EXPECT_EQ(Gain(Currency::Credits, 1000, 400), 0);
  SetConsumablePaused(player, "FoxFire-0", false);
  clock.Advance(std::chrono::seconds(19));
  EXPECT_GT(Gain(Currency::Credits, 1000, 400), 0);
  clock.Advance(std::chrono::seconds(1));
  EXPECT_EQ(Gain(Currency::Credits, 1000, 400), 0);
  EXPECT_FALSE(SetConsumablePaused(player, "FoxFire-0", true));
}

TEST_F(InventoryTest, RepeatedCollectiblesBringChipsAndCompleteCollectionsTheirPrizes) {
  const Json prizes = server.GetWorld().ReadRules("Collections");
  const auto give = [this](std::string_view id) {
    return GrantAward(player, {{"Collectible", std::string(id)}}, "Coupon")["Items"][0]["Items"];
  };
  EXPECT_EQ(give("Fox").Size(), 1);
  EXPECT_EQ(player.Balance(Currency::Credits), 0);
  const Json again = give("Fox");
  EXPECT_EQ(again[0]["Status"], "Duplicate");
  EXPECT_EQ(again[1]["Status"], "Duplicate") << "the dialog says what the chips are for";
  // The balance was 0 before, so the whole of it must be the chips reported for this duplicate.
  EXPECT_EQ(again[1]["Amount"].AsDecimal(), player.Balance(Currency::Credits));
  EXPECT_EQ(player.Balance(Currency::Credits), player.UsualBet() * prizes["RepeatedAward"][0]["Bets"].AsDecimal());

  const auto gemsIn = [](const Json& award) {
    Decimal gems;
    for (const Json& item : award.Items()) {
      if (item["Id"] == "Premium") gems += item["Amount"].AsDecimal();
    }
    return gems;
  };
  Decimal gems;
  for (const Json& collection : prizes["Collections"].Items()) {
    // Looks before this collection is filled, so it covers the prizes of those before it. The last
    // one is left to the check after the loop, because it also brings the prize for completing
    // them all.
    EXPECT_EQ(player.Balance(Currency::Premium), gems);
    for (const Json& id : collection["Collectibles"].Items()) give(id.AsText());
    gems += gemsIn(collection["Award"]);
  }
  gems += gemsIn(prizes["AllCompleteAward"][0]["Items"]);
  EXPECT_EQ(player.Balance(Currency::Premium), gems);

  EXPECT_EQ(give("Fox")[0]["Status"], "Duplicate") << "complete collections stay complete";
  EXPECT_EQ(player.Balance(Currency::Premium), gems);
}

TEST_F(InventoryTest, AnAwardReachesTheBalancesAndTheCommonBlock) {
  const Json award =
      GrantAward(player, {{"Currency", "Chips", 500}, {"Consumable", "OwlInk", 2}, {"Counter", "Stars", 3}}, "Coupon");
  EXPECT_EQ(award["Items"][0]["Type"].AsText(), "Giftbox");
  EXPECT_EQ(award["Items"][0]["Items"][0]["Subtype"].AsText(), "Chips");
  const Json common = player.Common();
  // Chips in an award arrive in the balance called Credits.
  EXPECT_EQ(common["Balances"]["Credits"].AsInt(), 500);
  EXPECT_EQ(common["Consumables"]["Inventory"]["OwlInk"]["Delta"].AsInt(), 2);
  EXPECT_EQ(common["Counters"]["Inventory"]["Stars"]["Count"].AsInt(), 3);
}

}  // namespace
}  // namespace velkor::server
