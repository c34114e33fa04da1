/*
 * Ties the keys of a purchase decoration in the config to the fields of PurchaseDecorationConfig,
 * which the storefront element reads for each decoration. The five currencies share one macro, so
 * a key added there appears for all of them.
 */
#include "commerce/store/purchase_decoration_config.h"

#include "base/reflect/field_rules.h"

namespace velkor::commerce {

void Describe(Fields& f, PurchaseDecorationConfig& c) {
  f("PurchasePackageId", c.purchasePackageId, Names<"purchase package">);
  f("SmartPackageId", c.smartPackageId, Names<"smart package">)("PackageId", c.packageId);
  f("BuyButtonPath", c.buyButtonPath)("PricePath", c.pricePath)("PriceFormat", c.priceFormat);
  f("BIPosition", c.biPosition)("BIPurpose", c.biPurpose)("BIDetails", c.biDetails);

// Keys are literals. Those of the credits' bonus don't name the currency.
#define CURRENCY(m, name, bonusName)                                                                            \
  f("Total" name "Path", m.total.path)("Total" name "Format", m.total.format);                                  \
  f("Base" name "Path", m.base.path)("Base" name "Format", m.base.format)("Base" name "Active", m.base.active); \
  f(bonusName "Path", m.bonus.path)(bonusName "Format", m.bonus.format)(bonusName "Active", m.bonus.active);    \
  f(bonusName "PercentPath", m.bonusPercent.path)(bonusName "PercentFormat", m.bonusPercent.format);            \
  f(bonusName "PercentActive", m.bonusPercent.active)
  // Adjacent literals are joined, so this yields TotalCreditsPath, BaseCreditsPath, BonusPath and
  // BonusPercentPath, among others. The total has no Active key: it is shown whenever there is an
  // amount.
  CURRENCY(c.credits, "Credits", "Bonus");
  // Here the bonus keys do carry the currency, as in BonusLoyaltyPath.
  CURRENCY(c.loyalty, "Loyalty", "BonusLoyalty");
  CURRENCY(c.premium, "Premium", "BonusPremium");
  CURRENCY(c.premiumSilver, "PremiumSilver", "BonusPremiumSilver");
  CURRENCY(c.premiumGold, "PremiumGold", "BonusPremiumGold");
#undef CURRENCY

  // Without a ConsumableTag the decorator leaves the amount label and the icon untouched.
  f("ConsumableTag", c.consumableTag, Names<"tag">)("ConsumableAmountPath", c.consumableAmountPath);
  f("ConsumableAmountFormat", c.consumableAmountFormat)("ConsumableIconPath", c.consumableIconPath);
  f("RespondsToLock", c.respondsToLock);
}

}  // namespace velkor::commerce
