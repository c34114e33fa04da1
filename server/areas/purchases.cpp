/*
 * Awards the contents of a package for a receipt, once, and collects the credits of purchases
 * towards a bonus. When enough have come together, their average times a random multiplier is paid
 * and the collection starts anew. Validate does both and stores the result, while LoadPurchases
 * brings the collected credits to the present usual bet whenever they are read. The store's rules
 * are read once, when the routes are added, and shared by the handlers. The stamps counter follows
 * the number of collected purchases.
 */
#include "base/containers/collections.h"
#include "base/reflect/field_rules.h"
#include "base/time/device_clock.h"
#include "server/inventory.h"
#include "server/prizes.h"
#include "server/world.h"

#include <map>

namespace velkor::server {

namespace {

constexpr std::string_view kStamps = "Stamps";  // a counter

struct Package {
  std::string pricingPackageId;
  Prize base;
  Decimal bonusPercent;  // on the chips
  OrderedMap<std::string, int> consumables;

  // 200 bets with a bonus of 50 percent make 300. Loyalty points and gems get no such bonus.
  Decimal Bets() const { return base.bets * (100 + bonusPercent) / 100; }
};
void Describe(Fields& f, Package& p) {
  f("PricingPackageId", p.pricingPackageId, Names<"pricing package">)("Base", p.base)("BonusPercent", p.bonusPercent,
                                                                                      NotNegative);
  f("Consumables", p.consumables, Positive & Names<"consumable">);
}

/// rules/Store.json. Each so many purchases earn their average credits times one of the multipliers.
struct StoreRules {
  OrderedMap<std::string, Package> packages;
  OrderedMap<std::string, std::string> smartPackages;
  // With a count of 3, two purchases are collected and the third wins. The bonus is off if there
  // are no multipliers.
  int bonusTargetCount = 0;
  std::vector<Decimal> bonusMultipliers;
};
void Describe(Fields& f, StoreRules& r) {
  f("Packages", r.packages, DefinesForAll<"purchase package">);
  f("SmartPackages", r.smartPackages, DefinesForAll<"smart package"> & Names<"purchase package">);
  f("BonusTargetCount", r.bonusTargetCount, NotNegative)("BonusMultipliers", r.bonusMultipliers, Filled & Positive);
}

// The amounts in towardsBonus are all at the bet stored beside them, so neither may change without
// the other. The receipts stay after a bonus, because they tell which ones have been awarded.
struct Purchases {
  std::vector<std::string> receipts;
  std::vector<Decimal> towardsBonus;  // the credits that each would bring
  Decimal bet;                        // at this usual bet
  OrderedMap<std::string, Json> won;  // the replies' bonus, by the receipt that has won it
};
void Describe(Fields& f, Purchases& p) {
  f("Receipts", p.receipts)("TowardsBonus", p.towardsBonus)("Bet", p.bet)("Won", p.won);
}

Purchases LoadPurchases(const Player& player) {
  auto purchases = player.Load<Purchases>("Purchases");
  // 1000 credits collected at a bet of 100 become 2500 at a bet of 250. A new record has no bet
  // yet and nothing to convert. The change is in memory until Validate stores it, and loading
  // again before that gives the same amounts.
  const Decimal before = std::exchange(purchases.bet, player.UsualBet());
  for (Decimal& credits : purchases.towardsBonus) {
    if (before > 0) credits = credits * purchases.bet / before;
  }
  return purchases;
}

// "Chips" has the bonus percent and "ChipsBase" hasn't. The other pairs are equal, as the
// percentage is for chips alone.
Json ListPackages(const StoreRules& rules, const Decimal& usualBet) {
  Json awards = Json::Object();
  for (const auto& [id, package] : rules.packages) {
    Json consumables = Json::Array();
    for (const auto& [consumable, amount] : package.consumables)
      consumables.Append(Json::Object({{"ConsumableId", consumable}, {"Amount", amount}}));
    awards.Set(id, Json::Object({{"PricingPackageId", package.pricingPackageId},
                                 {"Chips", package.Bets() * usualBet},
                                 {"ChipsBase", package.base.bets * usualBet},
                                 {"Loyalty", package.base.loyalty},
                                 {"LoyaltyBase", package.base.loyalty},
                                 {"Premium", package.base.premium},
                                 {"PremiumBase", package.base.premium},
                                 {"Consumables", consumables}}));
  }
  return Json::Object({{"PackageAwards", std::move(awards)}, {"SmartPackages", Write(rules.smartPackages)}});
}

Decimal Average(const std::vector<Decimal>& amounts) {
  Decimal sum;
  for (const Decimal& amount : amounts) sum += amount;
  // No purchases give the empty sum instead of a division by zero.
  return amounts.empty() ? sum : ToRoundFigure(sum / std::ssize(amounts));
}

Json BonusState(const World& world, const StoreRules& rules, const std::vector<Decimal>& purchases) {
  // Besides turning the bonus off, this keeps an empty list from min and max below, which need at
  // least one element.
  if (rules.bonusMultipliers.empty()) return Json::Object();
  // The estimates are the average at the lowest and at the highest multiplier: an average of 2000
  // with 1.5 and 3 shows 3000 to 6000. The end is a week from the current UTC date, so it moves on
  // day by day.
  return Json::Object({{"CampaignId", "Stamps"},
                       {"PotentialMultipliers", Write(rules.bonusMultipliers)},
                       {"MinEstimatedPrize", Average(purchases) * std::ranges::min(rules.bonusMultipliers)},
                       {"MaxEstimatedPrize", Average(purchases) * std::ranges::max(rules.bonusMultipliers)},
                       {"TargetCount", rules.bonusTargetCount},
                       {"Purchases", Write(purchases)},
                       {"EndDate", (world.clock.UtcNow().Date() + std::chrono::days(7)).ToIso()}});
}

// Has to follow each change of towardsBonus, or the counter would show an old number.
void ShowStamps(Player& player, const Purchases& purchases) {
  SetCounter(player, kStamps, static_cast<int>(purchases.towardsBonus.size()));
}

/// A receipt that has been awarded is confirmed again, also with the bonus that it has won, and gives nothing more.
Json Validate(World& world, const StoreRules& rules, Call& call) {
  Player& player = *call.player;
  // "Data" goes first if the client sends both.
  const std::string receipt(call.body[call.body["Data"] ? "Data" : "PurchaseReceipt"].AsText(""));
  const std::string packageId(call.body["PurchasePackageId"].AsText(""));
  const Package* package = rules.packages.Find(packageId);
  // A refusal names the package, too, or the client would take it for a proxy's.
  Json reply = Json::Object({{"PurchasePackageId", packageId}});
  if (!package || receipt.empty()) throw Refusal(422, "The receipt is for no package.", reply);
  if (call.body["QvaId"].AsText("") != player.Id()) throw Refusal(409, "The receipt is another player's.", reply);
  // The owner may be this very player, who confirms a receipt again. That has to pass, so that the
  // reply below can be repeated.
  if (world.accounts.OwnerOfReceipt(receipt, player.Id()) != player.Id())
    throw Refusal(409, "Another player has used the receipt.", reply);

  reply.Set("PricingPackageId", package->pricingPackageId);
  auto purchases = LoadPurchases(player);
  // A receipt that is already in the list skips all awards and at most gets its old bonus back.
  if (AddDistinct(purchases.receipts, receipt)) {
    // At the bet that LoadPurchases has just put into the record, so the new amount fits those
    // collected before it.
    const Decimal chips = package->Bets() * player.UsualBet();
    GivePrize(world, player, {package->Bets(), package->base.loyalty, package->base.premium}, "Purchase");
    for (const auto& [consumable, amount] : package->consumables) AddConsumable(player, consumable, amount);
    purchases.towardsBonus.push_back(chips);
    // Built before the collection is emptied, so that a winning reply still shows all the
    // purchases that led to it.
    Json bonus = BonusState(world, rules, purchases.towardsBonus);
    // At least, not exactly: a lower count in the rules also pays a collection that is already
    // longer.
    if (!rules.bonusMultipliers.empty() && std::ssize(purchases.towardsBonus) >= rules.bonusTargetCount) {
      const Decimal multiplier = world.random.Pick(rules.bonusMultipliers);
      // Purchases of 1000, 2000 and 3000 credits average 2000, before rounding; times 1.5 that is
      // 3000. The exchange empties the collection in the same step.
      const Decimal prize = (Average(std::exchange(purchases.towardsBonus, {})) * multiplier).Floor();
      player.Add(Currency::Credits, prize, "Purchase");
      // The copy in "won" is what a repeated confirmation returns. It has the award, like the
      // first reply.
      purchases.won[receipt] = bonus.Set("Award", Json::Object({{"Prize", prize}, {"Multiplier", multiplier}}));
    }
    player.Store("Purchases", purchases);
    ShowStamps(player, purchases);
    reply.Set("PurchaseBonus", std::move(bonus));
  } else if (const Json* bonus = purchases.won.Find(receipt)) {
    reply.Set("PurchaseBonus", *bonus);
  }
  // Made last, after the awards above have been given.
  return reply.Set("Common", player.Common());
}

}  // namespace

/// Takes any receipt for proof of a payment: no real store is involved.
void AddPurchases(Routes& routes, World& world) {
  world.rulesTypes.Add<StoreRules>("Store");
  world.rulesTypes.Define("counter", std::string(kStamps));
  // A copy that the handlers own together. It outlives this function and doesn't follow later
  // changes of the world's rules.
  const auto rules = std::make_shared<const StoreRules>(world.Rules<StoreRules>("Store"));
  const auto bonusOf = [&world, rules](Player& player) {
    return BonusState(world, *rules, LoadPurchases(player).towardsBonus);
  };

  // The list depends on the rules and the usual bet alone, and these rules don't change, so one
  // list for each bet serves all players. The lambda is mutable because it fills this cache.
  world.commonParts.push_back([rules, byBet = std::map<Decimal, Json>()](Player& player, Json& common) mutable {
    Json& packages = byBet[player.UsualBet()];
    if (!packages) packages = ListPackages(*rules, player.UsualBet());
    common.Set("PurchasePackages", packages);
  });
  world.startUpParts.push_back([bonusOf](Player& player, Json& reply) {
    const Purchases purchases = LoadPurchases(player);
    ShowStamps(player, purchases);  // older accounts have no such counter
    reply.Set("IsMonetizer", !purchases.receipts.empty()).Set("PurchaseBonusState", bonusOf(player));
  });
  routes.On("GET purchase/v2/bonus/state", [bonusOf](Call& call) { return bonusOf(*call.player); });
  // A retry takes the same way, since Validate recognizes a receipt that it has awarded.
  for (const char* path : {"POST purchase/v2/*", "POST purchase/v2/*/retry"}) {
    routes.On(path, [&world, rules](Call& call) { return Validate(world, *rules, call); });
  }
}

}  // namespace velkor::server
