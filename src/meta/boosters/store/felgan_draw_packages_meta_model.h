#pragma once

#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "meta/boosters/store/felgan_store_configs.h"
#include "meta/forward.h"
#include "player/unlock_configs.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// What a group of the store shows today.
struct FelganDrawState {
  std::string group, packageId;
  int minimumLevel = 0;
};

/// The packages of the booster store, their prices and their looks. A document that hasn't loaded counts as empty.
/// Restarts replace the documents: keep no pointer across a wait.
class FelganDrawPackagesMetaModel final : public ILoadable {
 public:
  INJECT(FelganDrawPackagesMetaModel(config::ConfigsMap& configs, const player::UnlockablesManager& unlockables,
                                     const commerce::PurchasePackageStore& purchases, ConfigManager& config,
                                     const DeviceClock& clock, Named<Logger, "FELGAN"> log))
      : configs_(configs),
        unlockables_(unlockables),
        purchases_(purchases),
        config_(config),
        clock_(clock),
        log_(log) {}

  /// Null for an unknown one.
  const FelganDrawConfig* GetFelganAwardPackage(std::string_view packageId) const;
  /// Leaves out unknown and empty groups.
  std::vector<FelganDrawState> GetFelganStoreState(const std::vector<std::string>& groups) const;
  /// It has at least one currency.
  std::optional<player::GachaCostTierInfo::CostTierInfo> GetDrawPackageCostTier(std::string_view packageId) const;
  /// Empty unless it can be bought for money.
  std::string GetDrawPackageIAPCost(std::string_view packageId) const;

  // An unknown key is logged, and gives an empty record.
  FelganDrawPackageConfigType GetFelganAwardPackageType(std::string_view packageType) const;
  FelganConsumableTierConfig GetFelganConsumableTierConfig(std::string_view consumableTier) const;

  // Both are empty for a package without coins. Where it is purchased, the server says how many this player gets.
  std::optional<std::string> GetCoinStringFormat(const FelganDrawConfig& package) const;
  std::vector<std::string> GetCoinStringArgs(const FelganDrawConfig& package) const;

  // In builds with cheats the cycle index takes the place of the day, and developers set it.
  int GetMaxCycleIndex(const std::vector<std::string>& groups) const;
  int GetStoreStateCycleIndex() const { return cycleIndex_; }
  void SetStoreStateCycleIndex(int cycleIndex) { cycleIndex_ = std::max(cycleIndex, 0); }
  void ResetStoreStateCycleIndex() { cycleIndex_ = DayIndex(); }

  Task<> CoLoad() override;
  void PostLoad() override { ResetStoreStateCycleIndex(); }

 private:
  std::optional<FelganDrawConfig::CoinRewardContent> GetCoins(const FelganDrawConfig& package) const;
  int DayIndex() const;

  config::ConfigsMap& configs_;
  const player::UnlockablesManager& unlockables_;
  const commerce::PurchasePackageStore& purchases_;
  ConfigManager& config_;
  const DeviceClock& clock_;
  Logger& log_;
  std::shared_ptr<const FelganDrawPackagesConfig> packages_ = std::make_shared<FelganDrawPackagesConfig>();
  std::shared_ptr<const FelganDrawStoreMappingConfig> mapping_ = std::make_shared<FelganDrawStoreMappingConfig>();
  int cycleIndex_ = 0;
};

}  // namespace velkor::meta
