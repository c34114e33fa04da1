#pragma once

#include "base/containers/ordered_map.h"
#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "network/models/award_info.h"

#include <cstdint>
#include <optional>
#include <string>

/// The player's saga progress and challenge results as the server reports them.
namespace velkor::meta {

/// The value is the number of stars.
enum class StarRatingEnum : int32_t { None, OneStar, TwoStars, ThreeStars };
ENUM_NAMES(StarRatingEnum, None, OneStar, TwoStars, ThreeStars)

struct CompleteDifficultyData {
  Decimal totalAward;
  std::string starRating;  // a name of `StarRatingEnum`
};

struct SagaZoneNodeState {
  Decimal highScore;
  OrderedMap<std::string, CompleteDifficultyData> completedDifficulties;
};

struct SagaZoneState {
  std::string sagaZoneId;
  std::string currentSagaZoneNodeId = {};  // empty once the zone is finished
  OrderedMap<std::string, SagaZoneNodeState> completedNodes = {};
};
void Describe(Fields& f, SagaZoneState& s);

struct SagaStats {
  OrderedMap<std::string, int> numCompletedDifficulties;
};

struct SagaState {
  std::optional<SagaZoneState> currentZone;
  SagaStats stats;
};
void Describe(Fields& f, SagaState& s);

struct SagaChallengeCompleteAwardBetUpBonusGemAward {
  Decimal premium, premiumSilver, premiumGold;
};

struct CompletedSagaQuestAwardData {
  Decimal score;
  network::AwardInfo awardEvent;
  Decimal totalSpinsUsed;
  int spinsLeft = 0;
  Decimal averageBetActual;
  Decimal completionAward, speedBonusCoinAward, betUpBonusCoinAward;
  std::optional<SagaChallengeCompleteAwardBetUpBonusGemAward> betUpBonusGemAward;
};

/// "CompletedSagaQuest" of the common block.
struct CompletedSagaQuestData {
  CompletedSagaQuestAwardData award;
};
void Describe(Fields& f, CompletedSagaQuestData& c);

/// "FailedSagaQuest" of the common block.
struct FailedSagaQuestData {
  Decimal totalSpinsUsed, totalCoinsIn, difficultyMultiplier, averageBet;
};
void Describe(Fields& f, FailedSagaQuestData& q);

}  // namespace velkor::meta
