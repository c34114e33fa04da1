/*
 * Works out which package each store group shows, what it costs and how it looks, by joining two
 * loaded documents with the gacha cost tiers and the purchase packages. A group's name leads
 * through a day or cycle index to a package id, the id to a record, and the record's fields to a
 * cost tier, a price, a type or coins. The index has to be reset after CoLoad, because the day is
 * counted from the starting date in the loaded document.
 */
#include "meta/boosters/store/felgan_draw_packages_meta_model.h"

#include "base/containers/collections.h"
#include "base/log/log.h"
#include "base/time/device_clock.h"
#include "commerce/purchases/purchase_package_store.h"
#include "config/configs_map.h"
#include "framework/config_manager.h"
#include "player/unlockables_manager.h"

namespace velkor::meta {

using config::ConfigKeys;

const FelganDrawConfig* FelganDrawPackagesMetaModel::GetFelganAwardPackage(std::string_view packageId) const {
  const FelganDrawConfig* package = packages_->packages.Find(packageId);
  if (!package) log_.Debug("Felgan Store configuration doesn't have configuration for this purchaseId:{}", packageId);
  return package;
}

std::vector<FelganDrawState> FelganDrawPackagesMetaModel::GetFelganStoreState(
    const std::vector<std::string>& groups) const {
  // Neither source is below zero, as DayIndex and the setter both clamp, so the cast can't wrap
  // around. Each group turns at its own pace: index 7 picks entry 1 of 3 packages and entry 3 of
  // 4.
  const auto index = static_cast<size_t>(config_.Config().hasCheats ? cycleIndex_ : DayIndex());
  std::vector<FelganDrawState> states;
  for (const std::string& id : groups) {
    const FelganDrawPackageGroup* group = packages_->groups.Find(id);
    if (!group) {
      log_.Error("Felgan Store configuration can't get button group with name:{}", id);
    } else if (const std::vector<std::string>& ids = group->felganDrawPackageIds; ids.empty()) {
      log_.Error("Felgan Store configuration doesn't have groups:{}", id);
    } else {
      // Empty lists were turned away above, so the modulo never divides by zero.
      states.push_back({id, ids[index % ids.size()], group->minimumLevel});
    }
  }
  return states;
}

std::optional<player::GachaCostTierInfo::CostTierInfo> FelganDrawPackagesMetaModel::GetDrawPackageCostTier(
    std::string_view packageId) const {
  const FelganDrawConfig* package = packages_->packages.Find(packageId);
  if (!package) return std::nullopt;
  const auto* gacha = FindBy(unlockables_.GetGachaCostTiers(), package->gachaId, &player::GachaCostTierInfo::gachaId);
  // A tier without currencies counts as no tier, which lets callers read the first currency of a
  // result without a check.
  if (!gacha || gacha->costTiers.empty() || gacha->costTiers[0].currencies.empty()) return std::nullopt;
  return gacha->costTiers[0];
}

std::string FelganDrawPackagesMetaModel::GetDrawPackageIAPCost(std::string_view packageId) const {
  const FelganDrawConfig* package = packages_->packages.Find(packageId);
  // Two steps lead to the price: the package names a purchase package, and the award of that one
  // names the pricing package. If either is missing, the price is empty.
  const auto* award = package ? purchases_.Packages().packageAwards.Find(package->purchasePackageId) : nullptr;
  return award ? purchases_.GetDisplayPrice(award->pricingPackageId, mapping_->priceFormat) : "";
}

FelganDrawPackageConfigType FelganDrawPackagesMetaModel::GetFelganAwardPackageType(std::string_view packageType) const {
  if (const auto* type = mapping_->packageTypes.Find(packageType)) return *type;
  log_.Error("Felgan Store configuration doesn't have configuration for this draw package type:{}", packageType);
  return {};
}

FelganConsumableTierConfig FelganDrawPackagesMetaModel::GetFelganConsumableTierConfig(
    std::string_view consumableTier) const {
  if (const auto* tier = mapping_->consumableTiers.Find(consumableTier)) return *tier;
  log_.Error("Felgan Store configuration doesn't have configuration for this consumableTier:{}", consumableTier);
  return {};
}

std::optional<FelganDrawConfig::CoinRewardContent> FelganDrawPackagesMetaModel::GetCoins(
    const FelganDrawConfig& package) const {
  const auto* award = purchases_.Packages().packageAwards.Find(package.purchasePackageId);
  // The configured reward decides whether there are coins at all, and a nonzero total of the award
  // then replaces its amounts. With 100 to 500 configured and a total of 300, both ends become
  // 300, which the two methods below treat as a single number.
  if (!package.coinReward || !award || award->chips.total == 0) return package.coinReward;
  return FelganDrawConfig::CoinRewardContent{award->chips.total, award->chips.total};
}

std::optional<std::string> FelganDrawPackagesMetaModel::GetCoinStringFormat(const FelganDrawConfig& package) const {
  const auto coins = GetCoins(package);
  if (!coins) return std::nullopt;
  return coins->minAmount != coins->maxAmount ? mapping_->coinRangeStringFormat : mapping_->coinSpecificStringFormat;
}

std::vector<std::string> FelganDrawPackagesMetaModel::GetCoinStringArgs(const FelganDrawConfig& package) const {
  const auto coins = GetCoins(package);
  if (!coins) return {};
  const auto& [min, max] = *coins;
  // Has to make the same comparison as GetCoinStringFormat, so that the number of arguments fits
  // the format: one for equal ends, two for a range.
  if (min == max) return {min.ToText()};
  return {min.ToText(), max.ToText()};
}

int FelganDrawPackagesMetaModel::GetMaxCycleIndex(const std::vector<std::string>& groups) const {
  // The length of the longest list, so groups of 3 and 5 packages give 5. Unknown groups add
  // nothing.
  size_t largest = 0;
  for (const std::string& id : groups) {
    if (const auto* group = packages_->groups.Find(id)) largest = std::max(largest, group->felganDrawPackageIds.size());
  }
  return static_cast<int>(largest);
}

int FelganDrawPackagesMetaModel::DayIndex() const {
  const TimeSpan passed = clock_.UtcNow().ToLocal() - packages_->startingDateTime;
  // Counts full days since the starting moment, so the day changes at that time of day and not at
  // midnight: 47 hours give 1. Before the start the floor is negative, and the clamp keeps the
  // first package.
  return std::max(0, static_cast<int>(std::chrono::floor<std::chrono::days>(passed).count()));
}

// A document that fails to load leaves the former one in place. Neither pointer is ever null, as
// both start with an empty document, and the lookups above rely on that.
Task<> FelganDrawPackagesMetaModel::CoLoad() {
  if (auto loaded = co_await configs_.GetYendraConfig<FelganDrawPackagesConfig>(ConfigKeys::FelganDrawPackages))
    packages_ = loaded;
  if (auto loaded = co_await configs_.GetYendraConfig<FelganDrawStoreMappingConfig>(ConfigKeys::FelganDrawStoreMapping))
    mapping_ = loaded;
}

}  // namespace velkor::meta
