/*
 * Maps the result of a spin to its named JSON fields, with each nested type described before the
 * event that contains it, and adds up the event's points.
 */
#include "meta/quests/quest_spin_event.h"

#include "base/reflect/fields.h"

namespace velkor::meta {

void Describe(Fields& f, QuestSpinEventDelta& d) { f("Value", d.value)("Type", d.type)("Symbol", d.symbol); }

void Describe(Fields& f, QuestSpinEventMilestonesCompleted& m) {
  f("MilestoneIndex", m.milestoneIndex)("AwardBundleId", m.awardBundleId);
}

// Total is the value that the quest model copies into its own counter; it doesn't use Delta or
// Goal.
void Describe(Fields& f, QuestUpdatedTaskCounter& c) {
  f("QuestCounterId", c.questCounterId)("Delta", c.delta)("Total", c.total)("Goal", c.goal);
  f("ChallengeWildDelta", c.challengeWildDelta);
}

void Describe(Fields& f, QuestSpinUpdatedTask& t) {
  f("IsComplete", t.isComplete)("TaskId", t.taskId)("Counters", t.counters);
}

void Describe(Fields& f, QuestSpinEvent& e) {
  f("Deltas", e.deltas)("MilestonesCompleted", e.milestonesCompleted)("UpdatedTasks", e.updatedTasks);
  f("Completed", e.completed)("Ended", e.ended)("TotalPoints", e.totalPoints)("QuestId", e.questId);
  f("NumSpinsRemaining", e.numSpinsRemaining)("Cancelled", e.cancelled);
}

// Adds the deltas of every type and symbol. Without deltas the sum is 0.
Decimal QuestSpinEvent::SumOfDeltas() const {
  Decimal sum;
  for (const QuestSpinEventDelta& delta : deltas) sum += delta.value;
  return sum;
}

}  // namespace velkor::meta
