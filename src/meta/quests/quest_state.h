#pragma once

#include "base/decimal.h"
#include "base/reflect/enum_names.h"
#include "base/time/date_time.h"
#include "meta/forward.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

/// The player's quests as the server reports them. All times are read as UTC.
namespace velkor::meta {

enum class QuestType : uint8_t { Campaign, Saga };

enum class MilestoneAwardType : uint8_t { Chips, Premium };
ENUM_NAMES(MilestoneAwardType, Chips, Premium)

struct QuestTaskCounter {
  std::string questCounterId;
  int total = 0, goal = 0;
};

struct QuestTask {
  std::string taskId;
  bool isCompleted = false;
  std::vector<QuestTaskCounter> counters = {};
};

struct QuestMilestoneProgress {
  DateTime claimedAt;
  bool canClaim = false;
};

struct QuestProgress {
  std::optional<int> numSpinsRemaining;  // empty without a limit
  Decimal points;
  int nextMilestoneIndex = 0;
  std::vector<QuestMilestoneProgress> milestones;
  std::vector<QuestTask> tasks;
};

struct QuestMilestoneAward {
  bool Is(MilestoneAwardType currency) const { return type == EnumName(currency); }
  /// `awardId` names it, and `value` is their number.
  bool IsConsumable() const { return type == "Consumable"; }

  std::string type, awardType, awardId;
  Decimal valueMin, valueMax, value;
};

struct QuestMilestone {
  int index = 0;  // the server's number, not the position in the list
  std::string milestoneId, awardBundleId;
  Decimal totalQuestPoints;
  std::optional<std::vector<QuestMilestoneAward>> awards;
};

/// One round of a campaign quest, or one attempt at a saga challenge.
struct QuestState {
  QuestType Type() const { return sagaZoneId ? QuestType::Saga : QuestType::Campaign; }
  /// Both describe the same round or attempt.
  bool IsSameInstance(const QuestState& other) const;
  /// 0 without progress.
  Decimal Points() const { return progress ? progress->points : Decimal(); }

  std::optional<std::string> sagaZoneId;
  std::string sagaZoneNodeId, sagaZoneNodeDifficultyId;
  std::optional<int> sagaZoneNodeRoundCount;
  std::string questId, questCampaignId, questCampaignItemId;
  int questCampaignItemRoundCount = 0, questCampaignRoundCount = 0;  // from 1
  DateTime completedTime;
  Decimal totalPoints;
  DateTime availableTime, availableEndTime;
  std::optional<DateTime> activeEndTime;  // of the player's participation
  std::vector<QuestMilestone> milestones;
  std::optional<QuestProgress> progress;
};
void Describe(Fields& f, QuestState& s);

/// "QuestsV2" of the replies.
struct QuestStateModel {
  std::vector<QuestState> actives, completed;
};
void Describe(Fields& f, QuestStateModel& m);

struct QuestLeaderboardResponseFriend {
  int64_t externalPlayerId = 0;
  int numberOfRoundsCompleted = 0;
};

struct QuestLeaderboardResponse {
  std::vector<QuestLeaderboardResponseFriend> friends;
};
void Describe(Fields& f, QuestLeaderboardResponse& r);

}  // namespace velkor::meta
