/*
 * Maps the player's quest state and the quest leaderboard to named fields, and decides whether two
 * states describe the same quest instance. The nested types each have their own mapping, which the
 * mapping of the containing type relies on. Times pass through a shared form that converts them to
 * UTC on reading, so that they can be compared with one another.
 */
#include "meta/quests/quest_state.h"

#include "base/reflect/fields.h"

namespace velkor::meta {

namespace {

/// A time without a zone is the device's local time.
struct UtcForm {
  static void Read(FieldContext& context, const Json& json, DateTime& time) {
    ReadInto(json, time, context);
    // Converts in place after the normal reading. On a device two hours ahead of UTC, 14:00
    // without a zone becomes 12:00 UTC.
    time = time.ToUtc();
  }
  static void Read(FieldContext& context, const Json& json, std::optional<DateTime>& time) {
    ReadInto(json, time, context);
    // A missing time stays empty, which for the end of participation means that there is no such
    // limit.
    if (time) time = time->ToUtc();
  }
  template <class Time>
  static Json Write(FieldContext& context, const Time& time) {
    // The qualified name is needed: a plain Write would find this struct's own function, not the
    // general one.
    return velkor::Write(time, context);
  }
};
constexpr UtcForm kAsUtc;

}  // namespace

void Describe(Fields& f, QuestTaskCounter& c) {
  f("QuestCounterId", c.questCounterId)("Total", c.total)("Goal", c.goal);
}
void Describe(Fields& f, QuestTask& t) { f("TaskId", t.taskId)("IsCompleted", t.isCompleted)("Counters", t.counters); }
// A new time field needs kAsUtc here as well, or it skips the conversion.
void Describe(Fields& f, QuestMilestoneProgress& m) { f("ClaimedAt", m.claimedAt, kAsUtc)("CanClaim", m.canClaim); }

void Describe(Fields& f, QuestProgress& p) {
  f("NumSpinsRemaining", p.numSpinsRemaining)("Points", p.points)("NextMilestoneIndex", p.nextMilestoneIndex);
  f("Milestones", p.milestones)("Tasks", p.tasks);
}

void Describe(Fields& f, QuestMilestoneAward& a) {
  f("Type", a.type)("AwardType", a.awardType)("AwardId", a.awardId);
  f("ValueMin", a.valueMin)("ValueMax", a.valueMax)("Value", a.value);
}

void Describe(Fields& f, QuestMilestone& m) {
  f("Index", m.index)("MilestoneId", m.milestoneId)("AwardBundleId", m.awardBundleId);
  f("TotalQuestPoints", m.totalQuestPoints)("Awards", m.awards);
}

void Describe(Fields& f, QuestState& s) {
  f("SagaZoneId", s.sagaZoneId)("SagaZoneNodeId", s.sagaZoneNodeId);
  f("SagaZoneNodeDifficultyId", s.sagaZoneNodeDifficultyId)("SagaZoneNodeRoundCount", s.sagaZoneNodeRoundCount);
  f("QuestId", s.questId)("QuestCampaignId", s.questCampaignId)("QuestCampaignItemId", s.questCampaignItemId);
  f("QuestCampaignItemRoundCount", s.questCampaignItemRoundCount)("QuestCampaignRoundCount", s.questCampaignRoundCount);
  f("CompletedTime", s.completedTime, kAsUtc)("TotalPoints", s.totalPoints)("AvailableTime", s.availableTime, kAsUtc);
  f("ActiveEndTime", s.activeEndTime, kAsUtc)("AvailableEndTime", s.availableEndTime, kAsUtc);
  f("Milestones", s.milestones)("Progress", s.progress);
}

void Describe(Fields& f, QuestStateModel& m) { f("Actives", m.actives)("Completed", m.completed); }

void Describe(Fields& f, QuestLeaderboardResponseFriend& r) {
  f("ExternalPlayerId", r.externalPlayerId)("NumberOfRoundsCompleted", r.numberOfRoundsCompleted);
}
void Describe(Fields& f, QuestLeaderboardResponse& r) { f("Friends", r.friends); }

// The quest id alone isn't enough, because a quest can come back in another round. The same
// campaign item in round 2 and in round 3 gives two instances.
bool QuestState::IsSameInstance(const QuestState& other) const {
  if (questId != other.questId || sagaZoneId != other.sagaZoneId) return false;
  // The check above has shown that both states have the same zone or both have none, so one test
  // picks the branch for both. Saga attempts are compared by node, difficulty and round, and their
  // campaign fields are ignored.
  if (sagaZoneId) {
    return sagaZoneNodeId == other.sagaZoneNodeId && sagaZoneNodeDifficultyId == other.sagaZoneNodeDifficultyId &&
           sagaZoneNodeRoundCount == other.sagaZoneNodeRoundCount;
  }
  return questCampaignId == other.questCampaignId && questCampaignItemId == other.questCampaignItemId &&
         questCampaignItemRoundCount == other.questCampaignItemRoundCount &&
         questCampaignRoundCount == other.questCampaignRoundCount;
}

}  // namespace velkor::meta
