#pragma once

#include "base/decimal.h"
#include "network/models/common_response.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

/// The documents that say what each level unlocks and what games cost.
namespace velkor::player {

struct UnlockableItemInfo {
  std::string key;  // a game's id, a meta feature's name, or a bet tier's index
  int levelMin = 0, levelMax = 0;
  bool hideTutorial = false;
  /// Started by the level-up. A list that is present, even an empty one, defers the end of the level-up.
  std::optional<std::vector<sequencer::EventActionConfig>> unlockActions;

  bool IsUnlockedAt(int level) const { return levelMin <= level && level <= levelMax; }
};
void Describe(Fields& f, UnlockableItemInfo& i);

/// The document "FeaturesUnlock".
struct FeaturesUnlockConfig {
  static constexpr std::string_view kSagaLeaderboard = "SagaLeaderboard", kSagaGems = "SagaGems";

  std::vector<UnlockableItemInfo> slotGames, metaFeatures, betTiers, customLevelUnlocks;

  std::vector<UnlockableItemInfo> GamesAndMetaFeatures() const;
};
void Describe(Fields& f, FeaturesUnlockConfig& c);

struct BettingTierConfig {
  int bettingTier = 0;
  Decimal lineBetCredits, waysBetMultiplier, patternBetMultiplier, adjacentBetMultiplier;
};
void Describe(Fields& f, BettingTierConfig& c);

/// The document "BettingTiers".
struct BettingTiersConfig {
  std::vector<BettingTierConfig> bettingTiers;
};
void Describe(Fields& f, BettingTiersConfig& c);

/// The prices of a dice roll in one currency.
struct DiceCostTierInfo {
  struct CostTierInfo {
    int costTier = 0;
    int amount = 0;
  };
  network::DeltaCurrencyType currencyType{};
  std::vector<CostTierInfo> costTiers;
};

/// The document "DiceCostTiers".
struct DiceCostTiersConfig {
  std::vector<DiceCostTierInfo> diceCostTiers;
};
void Describe(Fields& f, DiceCostTiersConfig& c);

/// The prices of one capsule machine.
struct GachaCostTierInfo {
  struct CurrencyInfo {
    network::DeltaCurrencyType currencyType{};
    int amount = 0;
  };
  struct CostTierInfo {
    std::string costTierId, awarderProfile;
    int drawCount = 0;
    std::vector<CurrencyInfo> currencies;  // the first is the price
  };
  std::string gachaId;
  int gameTypeId = 0;
  std::vector<CostTierInfo> costTiers;
};

/// The document "GachaCostTiers".
struct GachaCostTiersConfig {
  std::vector<GachaCostTierInfo> gachaCostTiers;
};
void Describe(Fields& f, GachaCostTiersConfig& c);

}  // namespace velkor::player
