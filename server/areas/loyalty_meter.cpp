/*
 * Counts spins towards a bar of coins and pays loyalty when the bar is full. `FillLoyaltyMeter`
 * advances the stored count, and a part added to the common replies turns it into fill levels. The
 * two share the stored `Meter`, whose flag lets a reply tell fresh progress from an old state.
 */
#include "server/loyalty_meter.h"

#include "base/reflect/field_rules.h"
#include "server/world.h"

namespace velkor::server {

namespace {

constexpr std::string_view kArea = "LoyaltyMeter";

/// Spins fill a coin, and coins fill a bar.
struct MeterRules {
  int SpinsPerBar() const { return spinsPerCoin * coinsPerBar; }
  bool IsOffered() const { return spinsPerCoin > 0 && coinsPerBar > 0; }

  // The zeros mean that no meter is offered. `IsOffered` must be asked first, because the counts
  // are used as divisors.
  int spinsPerCoin = 0, coinsPerBar = 0, loyaltyPerBar = 0;
};
void Describe(Fields& f, MeterRules& r) {
  f("SpinsPerCoin", r.spinsPerCoin, Positive)("CoinsPerBar", r.coinsPerBar, Positive);
  f("LoyaltyPerBar", r.loyaltyPerBar, Positive);
}

struct Meter {
  int spins = 0;           // since the bar was empty
  bool hasGained = false;  // and no reply has reported it yet
};
void Describe(Fields& f, Meter& m) { f("Spins", m.spins)("HasGained", m.hasGained); }

}  // namespace

void FillLoyaltyMeter(const World& world, Player& player) {
  const auto& rules = world.Rules<MeterRules>(std::string(kArea));
  if (!rules.IsOffered()) return;
  // With 10 spins per coin and 5 coins per bar, spin 50 turns 49 into 0, and that 0 is what pays.
  const int spins = (player.Load<Meter>(kArea).spins + 1) % rules.SpinsPerBar();
  if (spins == 0) player.Add(Currency::Loyalty, rules.loyaltyPerBar, "SlotsGamePlay");
  player.Store(kArea, Meter{.spins = spins, .hasGained = true});
}

void AddLoyaltyMeter(Routes&, World& world) {
  world.rulesTypes.Add<MeterRules>(std::string(kArea));
  world.commonParts.push_back([rules = world.Rules<MeterRules>(std::string(kArea))](Player& player, Json& common) {
    if (!rules.IsOffered()) return;
    const auto [spins, hasGained] = player.Load<Meter>(kArea);
    // Clears the flag but keeps the count, so the next reply doesn't announce the same gain again.
    if (hasGained) player.Store(kArea, Meter{.spins = spins});
    // A count of 0 alone could also be a player who has never spun.
    const bool isBarFull = hasGained && spins == 0;
    common.Set("IsLoyaltyAvailable", true);
    // 23 spins at 10 per coin and 5 per bar are 2 coins and 3 spins: the fishbowl is at 0.3 and
    // the bananas at 0.4. The division of whole numbers drops the unfinished coin.
    common.Set("LoyaltyAccumulator",
               Json::Object({{"FishbowlFillPercent", Decimal(spins % rules.spinsPerCoin) / rules.spinsPerCoin},
                             {"FishbowlRolledOver", hasGained && spins % rules.spinsPerCoin == 0},
                             {"BananaFillPercent", Decimal(spins / rules.spinsPerCoin) / rules.coinsPerBar},
                             {"BananaRolledOver", isBarFull},
                             {"BananaLoyaltyFull", rules.loyaltyPerBar},
                             {"LoyaltyAwarded", isBarFull ? rules.loyaltyPerBar : 0}}));
  });
}

}  // namespace velkor::server
