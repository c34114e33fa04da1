/*
 * Joins what the server offers with what configuration says it costs, and turns a pricing package
 * id into a product id, a price or a text for the screen. Packages, pricing and partner prices
 * arrive separately and in no fixed order. Each new set replaces the old one whole and then
 * dispatches the update signal, so a listener may be called while another set is still empty.
 */
#include "commerce/purchases/purchase_package_store.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "commerce/i_store_currency_resolver.h"
#include "config/configs_map.h"
#include "config/localizer.h"
#include "network/controllers/common_response_processor.h"
#include "network/models/common_response.h"
#include "player/player_progress_manager.h"

namespace velkor::commerce {

/// As the language writes prices in this currency: "$1.99", "1,99 $".
static std::string WritePrice(const CurrencyInfo& price, const config::Localizer& texts) {
  // Each currency may have its own text, "PRICE/EUR" for instance. Without one, the code goes
  // before the amount with two decimals.
  const std::string key = "PRICE/" + price.currency;
  if (!texts.HasTranslation(key)) return texts.ReplaceTokens("{0} {1:N2}", {price.currency, price.value});
  // The cents are also passed on their own, padded to two digits: 2.05 gives 205, then 5, then
  // "05". Without the padding a text that joins units and cents would show 2.5.
  const auto cents = (price.value * 100).ToInteger<int64_t>() % 100;
  return texts.GetTranslation(key, {price.value, fmt::format("{:02}", cents)});
}

PurchasePackageStore::PurchasePackageStore(config::ConfigsMap& configs, network::CommonResponseProcessor& replies,
                                           const player::PlayerProgressManager& player,
                                           const IStoreCurrencyResolver& currency, const config::Localizer& texts)
    : configs_(configs), currency_(currency), texts_(texts) {
  replies_ = replies.At(network::CommonStep::PurchasePackages)
                 .AddListener([this, &player](const network::CommonResponseBlock& common, DateTime) {
                   // What a package holds depends on the level. Levels only rise: a reply with a lower one is stale.
                   const bool isStale =
                       common.nextLevelInfo && common.nextLevelInfo->level <= player.GetLevelInfo().level;
                   // At level 10, a reply that names 10 as the next level is from before the
                   // level-up and is dropped, while one that names 11 passes, as does one without
                   // level info. A block equal to the last one is dropped too, so listeners aren't
                   // told of a change that didn't happen.
                   if (isStale || !common.purchasePackages || common.purchasePackages == received_) return;
                   received_ = common.purchasePackages;
                   SetPurchasePackages(Read<PurchasePackages>(received_));
                 });
}

Task<> PurchasePackageStore::CoLoad() {
  const auto pricing =
      co_await configs_.GetYendraConfig<PurchasePricingPackagesConfig>(config::ConfigKeys::PricingPackages);
  // A missing document leaves no prices at all, rather than the earlier ones, and listeners are
  // still told.
  pricing_ = pricing ? *pricing : PurchasePricingPackagesConfig();
  updated_.Dispatch();
}

void PurchasePackageStore::SetPurchasePackages(PurchasePackages packages) {
  packages_ = std::move(packages);
  updated_.Dispatch();
}

void PurchasePackageStore::SetPartnerPrices(OrderedMap<std::string, std::string> displayPrices) {
  partnerPrices_ = std::move(displayPrices);
  updated_.Dispatch();
}

std::optional<std::string> PurchasePackageStore::FindPurchasePackageId(const std::string& smartPackageId) const {
  const std::string* id = packages_.smartPackages.Find(smartPackageId);
  return id ? std::optional(*id) : std::nullopt;
}

std::optional<std::string> PurchasePackageStore::FindProductId(std::string_view pricingPackageId) const {
  const auto* package = pricing_.packages.Find(pricingPackageId);
  return package ? std::optional(package->productId) : std::nullopt;
}

std::optional<CurrencyInfo> PurchasePackageStore::GetPrice(std::string_view pricingPackageId) const {
  const auto* package = pricing_.packages.Find(pricingPackageId);
  if (!package) return {};
  // The currency is asked for on every call, so a price follows a currency that is resolved later.
  // Until then, or when the package has no price in that currency, the "USD" one is used. With
  // neither, the result is empty.
  const CurrencyInfo* price = FindBy(package->nominalValues, currency_.CurrencyISO(), &CurrencyInfo::currency);
  if (!price) price = FindBy(package->nominalValues, "USD", &CurrencyInfo::currency);
  return price ? std::optional(*price) : std::nullopt;
}

std::string PurchasePackageStore::GetDisplayPrice(std::string_view pricingPackageId,
                                                  std::string_view priceFormat) const {
  // The partner's wording comes first: it overrides a given format, and is used even if the
  // package has no price in configuration.
  if (const std::string* text = partnerPrices_.Find(FindProductId(pricingPackageId).value_or(""))) return *text;
  const std::optional<CurrencyInfo> price = GetPrice(pricingPackageId);
  if (!price) return "ERROR";
  if (priceFormat.empty()) return WritePrice(*price, texts_);
  return texts_.ReplaceTokens(priceFormat, {price->currency, price->value});
}

}  // namespace velkor::commerce
