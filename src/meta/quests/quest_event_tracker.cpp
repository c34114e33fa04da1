/*
 * Turns what happens to a quest into analytics events. Each public method starts from the same
 * description of the quest, adds the fields of its own event and hands it to the tracker at once.
 * A spin can give several events or none, since its deltas and completed milestones are logged one
 * by one. Nothing is kept between calls.
 */
#include "meta/quests/quest_event_tracker.h"

#include "analytics/bi_event_facts.h"
#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/containers/collections.h"
#include "meta/quests/quest_model.h"

namespace velkor::meta {

using analytics::AWSBIEventDetails;
namespace BIEventsList = analytics::BIEventsList;

namespace {

AWSBIEventDetails DescribeQuest(const QuestModel& quest) {
  const QuestState& state = quest.State();
  AWSBIEventDetails details;
  details.questInstanceId = state.questId;
  details.questDefinitionId = quest.Definition().questDefinitionId;
  analytics::SetIfKnown(details.questCampaignId, state.questCampaignId);
  analytics::SetIfKnown(details.questCampaignItemId, state.questCampaignItemId);
  details.questCampaignItemRoundCount = state.questCampaignItemRoundCount;
  // The type comes from the state alone: a quest with a saga zone node is a saga quest, whatever
  // its definition says.
  details.questType = state.sagaZoneNodeId.empty() ? "quest" : "saga";
  return details;
}

// A missing milestone and one without awards both give the untouched initial sum, so callers can
// pass a failed lookup straight in.
Decimal SumAwards(const QuestMilestone* milestone, MilestoneAwardType currency) {
  Decimal sum;
  if (!milestone || !milestone->awards) return sum;
  for (const QuestMilestoneAward& award : *milestone->awards) {
    if (award.Is(currency)) sum += award.value;
  }
  return sum;
}

}  // namespace

void QuestEventTracker::LogQuestStarted(const QuestModel& quest) {
  AWSBIEventDetails details = DescribeQuest(quest);
  if (!quest.State().milestones.empty()) details.questMilestoneIndex = quest.State().milestones.front().index;
  tracker_.LogEvent(BIEventsList::QuestStart, details);
}

void QuestEventTracker::TryLogQuestPointsAwarded(const QuestModel& quest, const QuestSpinEvent& event) {
  // Goes back to the balance before the spin, so that each event can show the balance after its
  // own delta. With a total of 120 and deltas of 10 and 20 it starts at 90, and the events report
  // 100 and 120.
  Decimal points = event.totalPoints - event.SumOfDeltas();
  for (const QuestSpinEventDelta& delta : event.deltas) {
    points += delta.value;
    AWSBIEventDetails details = DescribeQuest(quest);
    details.questPointsBalanceAfterIncrement = points;
    details.questPointsIncrementalAmount = delta.value;
    details.questActionsName = delta.type;
    if (const QuestMilestone* milestone = quest.GetCurrentQuestMilestone())
      details.questMilestoneIndex = milestone->index;
    tracker_.LogEvent(BIEventsList::QuestPointsAward, details);
  }
}

void QuestEventTracker::TryLogMileStoneCompleted(const QuestModel& quest, const QuestSpinEvent& event) {
  for (const QuestSpinEventMilestonesCompleted& completed : event.milestonesCompleted) {
    // May be null when the quest's state doesn't have this index. The event is still sent, with
    // the index and the bundle id from the spin event.
    const auto* milestone = FindBy(quest.State().milestones, completed.milestoneIndex, &QuestMilestone::index);
    AWSBIEventDetails details = DescribeQuest(quest);
    details.questPointsBalanceAfterIncrement = event.totalPoints;
    details.questAwardBundleId = completed.awardBundleId;
    details.questMilestoneIndex = completed.milestoneIndex;
    details.chipsUp = SumAwards(milestone, MilestoneAwardType::Chips);
    details.premiumUp = SumAwards(milestone, MilestoneAwardType::Premium);
    details.chipBalanceChangeEvent = "qmc";
    tracker_.LogEvent(BIEventsList::QuestMilestoneComplete, details);
  }
}

}  // namespace velkor::meta
