#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "config/config_keys.h"
#include "framework/i_loadable.h"
#include "player/forward.h"
#include "player/unlock_configs.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::player {

/// What each level unlocks, and whether a game or feature is open. An item "unlocks at" its `LevelMin`. A document that
/// has not loaded counts as empty. Documents are replaced when the server changes them: keep no reference across a
/// wait.
class UnlockablesManager final : public ILoadable {
 public:
  using Items = std::vector<UnlockableItemInfo>;
  /// The unlock level of an unknown key.
  static constexpr int kNeverUnlocked = 99999;

  INJECT(UnlockablesManager(CoroutineRunner& runner, config::ConfigsMap& configs, ConfigManager& config,
                            const PlayerProgressManager& player, Named<Logger, "UNLOCK"> log));

  Task<> CoLoad() override;
  bool AreConfigsReady() const { return unlockables_ && bettingTiers_; }

  const FeaturesUnlockConfig& GetUnlockables() const;
  const std::vector<BettingTierConfig>& GetBettingTiers() const;
  const std::vector<DiceCostTierInfo>& GetDiceCostTiers() const;
  const std::vector<GachaCostTierInfo>& GetGachaCostTiers() const;

  // Without a level, at the player's current one. An unknown key is locked, with a warning.
  bool IsGameOrMetaFeatureUnlock(std::string_view key, std::optional<int> level = {}) const;
  bool IsMetaFeatureUnlock(std::string_view key, std::optional<int> level = {}) const;
  int GetUnlockLevelForGameOrMetaFeature(std::string_view key) const;
  /// For a feature that some editions don't have: no warning then.
  bool IsOptionalFeatureUnlock(std::string_view key) const;

  /// Meta features, games, bet tiers and custom unlocks, in this order.
  Items GetAllUnlockedItems(int level) const;
  /// Games come first.
  std::vector<std::string> GetUnlockingGamesOrMetaFeatures(int level) const;
  std::optional<std::string> GetUnlockingGameOrMetaFeature(int level) const;
  std::vector<std::string> GetUnlockingMetaFeatures(int level) const;
  std::optional<std::string> GetUnlockingMetaFeature(int level) const;

  Items GetUnlockingBetLines(int level) const;
  // These return -1 when there is no such tier.
  int GetUnlockingBetTier(int level) const;
  Decimal GetUnlockingBetLine(int level) const;
  Decimal GetLineBetByTierIndex(int index) const;

 private:
  Task<> CoLoadDocument(config::ConfigKey key);
  const UnlockableItemInfo* FindItem(std::string_view key, bool includeGames, bool isOptional = false) const;
  bool IsUnlocked(const UnlockableItemInfo* item, std::optional<int> level) const;

  config::ConfigsMap& configs_;
  ConfigManager& config_;
  const PlayerProgressManager& player_;
  Logger& log_;
  std::shared_ptr<const FeaturesUnlockConfig> unlockables_;
  std::shared_ptr<const BettingTiersConfig> bettingTiers_;
  std::shared_ptr<const DiceCostTiersConfig> diceCostTiers_;
  std::shared_ptr<const GachaCostTiersConfig> gachaCostTiers_;
  TaskScope tasks_;
  Subscription reloading_;
};

}  // namespace velkor::player
