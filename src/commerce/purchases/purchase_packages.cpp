/*
 * Ties the package models to the field names of the server and of the pricing document, and turns
 * a package's contents into the form that award dialogs take. The quoted names are the contract
 * with those sources, so a member can be renamed freely but its text can't. The award is built
 * from the totals; the base amounts play no part in it.
 */
#include "commerce/purchases/purchase_packages.h"

#include "base/reflect/field_rules.h"

namespace velkor::commerce {

using network::AwardItemInfo;

void Describe(Fields& f, PurchasePackageConsumableAward& c) { f("ConsumableId", c.consumableId)("Amount", c.amount); }

// Each amount is spread over two flat fields: "Chips" 1200 and "ChipsBase" 1000 become one
// PackageAmount with total 1200 and base 1000.
void Describe(Fields& f, PurchasePackageAward& a) {
  f("PricingPackageId", a.pricingPackageId)("Chips", a.chips.total)("ChipsBase", a.chips.base);
  f("Loyalty", a.loyalty.total)("LoyaltyBase", a.loyalty.base)("Premium", a.premium.total)("PremiumBase",
                                                                                           a.premium.base);
  f("PremiumSilver", a.premiumSilver.total)("PremiumSilverBase", a.premiumSilver.base);
  f("PremiumGold", a.premiumGold.total)("PremiumGoldBase", a.premiumGold.base)("Consumables", a.consumables);
}

void Describe(Fields& f, PurchasePackages& p) {
  f("PackageAwards", p.packageAwards)("SmartPackages", p.smartPackages)("LevelsDefinitionVersion",
                                                                        p.levelsDefinitionVersion);
}

void Describe(Fields& f, CurrencyInfo& c) { f("Currency", c.currency)("Value", c.value); }

void Describe(Fields& f, PurchasePricingPackagesConfig::PurchasePackageInfo& p) {
  f("ProductId", p.productId, DefinesForAll<"product">)("NominalValues", p.nominalValues);
}

void Describe(Fields& f, PurchasePricingPackagesConfig& c) {
  f("Packages", c.packages, DefinesForAll<"pricing package">);
}

network::AwardInfo PurchasePackageAward::ToAwardInfo() const {
  AwardItemInfo box{.type = std::string(AwardItemInfo::kGiftbox)};
  // The order here is the order of the items in the box. The pairs refer to the members instead of
  // copying them.
  const std::pair<const char*, const PackageAmount&> currencies[] = {{"Chips", chips},
                                                                     {"Premium", premium},
                                                                     {"PremiumSilver", premiumSilver},
                                                                     {"PremiumGold", premiumGold},
                                                                     {"Loyalty", loyalty}};
  for (const auto& [name, amount] : currencies) {
    // 1000 chips, 5 loyalty and no premium of any kind make two items, not five.
    if (amount.total > 0)
      box.items.push_back({.type = std::string(AwardItemInfo::kCurrency), .subtype = name, .amount = amount.total});
  }
  // Consumables aren't filtered by amount: each entry becomes an item.
  for (const auto& [id, amount] : consumables) {
    box.items.push_back({.id = id, .type = std::string(AwardItemInfo::kConsumable), .amount = amount});
  }
  // There is one gift box even if nothing went into it.
  return {.sourceType = "Purchase", .items = {std::move(box)}};
}

}  // namespace velkor::commerce
