#pragma once

#include "base/decimal.h"
#include "meta/forward.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::meta {

struct QuestSpinEventDelta {
  Decimal value;
  std::string type, symbol = {};
};

struct QuestSpinEventMilestonesCompleted {
  int milestoneIndex = 0;
  std::string awardBundleId = {};
};

struct QuestUpdatedTaskCounter {
  std::string questCounterId;
  int delta = 0, total = 0, goal = 0;
  int challengeWildDelta = 0;  // the share of `delta` that a challenge wild gave
};

struct QuestSpinUpdatedTask {
  bool isComplete = false;
  std::string taskId;
  std::vector<QuestUpdatedTaskCounter> counters;
};

/// What one spin did for one quest. The slots add where its symbols land: `games::QuestSpinEventData`.
struct QuestSpinEvent {
  Decimal SumOfDeltas() const;

  std::vector<QuestSpinEventDelta> deltas;
  std::vector<QuestSpinEventMilestonesCompleted> milestonesCompleted;
  std::vector<QuestSpinUpdatedTask> updatedTasks;
  bool completed = false, ended = false, cancelled = false;
  Decimal totalPoints;
  std::string questId;
  std::optional<int> numSpinsRemaining;
};
void Describe(Fields& f, QuestSpinEvent& e);

}  // namespace velkor::meta
