#pragma once

#include "base/containers/ordered_map.h"
#include "base/reflect/enum_names.h"
#include "config/asset_data.h"
#include "meta/forward.h"
#include "network/models/common_response.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

enum class PellaqAwardType : int32_t { None, Chips, Premium, Consumable, PremiumSilver, PremiumGold };
ENUM_NAMES(PellaqAwardType, None, Chips, Premium, Consumable, PremiumSilver, PremiumGold)

struct PellaqAward {
  PellaqAwardType awardType = PellaqAwardType::None;
  Decimal value;
  std::string consumableId = {};
};
Decimal TotalOf(const std::vector<PellaqAward>& awards, PellaqAwardType type);

/// The card of one day.
struct AwardDayInfo {
  DateTime date;
  bool claimed = false;
  std::vector<PellaqAward> awards = {};
  std::string awardBundleId = {};  // its look
};

/// The server's preview. It alone decides which day is today.
struct PellaqStateModel {
  std::vector<AwardDayInfo> claimedAwards;  // the past days, also the missed ones
  AwardDayInfo todayAwards;
  std::vector<AwardDayInfo> futureAwards;
  std::optional<AwardDayInfo> consecutiveDayAwards;
  bool needPrepare = false;
};
void Describe(Fields& f, PellaqStateModel& s);

struct ClaimAwardsInfo {
  std::vector<PellaqAward> todayAwards, consecutiveDayAwards;
  std::string todayAwardsDate;
};

struct PellaqClaimResopnse {
  ClaimAwardsInfo awards;
  std::optional<network::CommonResponseBlock> common;
};
void Describe(Fields& f, PellaqClaimResopnse& r);

/// The row of cards as the dialog shows it.
struct PellaqStateModelClient {
  /// Keeps two days before the last claimed one. A long absence is lengthened with copies of missed days.
  static PellaqStateModelClient FromServerData(PellaqStateModel state, int maxMissedDays, int fakeCardCount,
                                               Random& random);

  const AwardDayInfo& Today() const { return currentCards.at(todayIndex); }
  Decimal GetAward(PellaqAwardType type) const { return TotalOf(Today().awards, type); }

  std::vector<AwardDayInfo> currentCards;
  int lastDayIndex = 2;  // of the last claimed day; always before today, so -1 without a past
  int todayIndex = 3;
  PellaqAward extraAward;  // for consecutive days
};

struct PellaqCardInfo {
  std::string awardId;
  config::AssetData prefab;
  float cardWidth = 0;
};

/// Replaces what the server has said, to try the presentation out.
struct PellaqDebugData {
  std::optional<int> todayIndex, lastDayIndex;
  std::optional<Decimal> chipWin, premiumWin, premiumSilverWin, premiumGoldWin, boosterWin, extraWinAmount;
  PellaqAwardType extraWinType = PellaqAwardType::None;
  std::optional<bool> isReopened;
};

/// The document "PellaqClientMeta".
struct PellaqClientConfig {
  /// Empty, and logged, for a kind that the document lacks.
  config::AssetData GetAwardPrefab(PellaqAwardType type) const;

  int futureAwardsDays = 0;  // accepted only
  int maxMissedDays = 0, fakeCardCount = 0;
  std::vector<PellaqCardInfo> cardsMetaData;
  std::optional<OrderedMap<std::string, config::AssetData>> awardAssets;
  PellaqDebugData debug;
};
void Describe(Fields& f, PellaqClientConfig& c);

}  // namespace velkor::meta
