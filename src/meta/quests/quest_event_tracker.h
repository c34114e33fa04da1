#pragma once

#include "base/reflect/inject.h"
#include "meta/forward.h"

namespace velkor::meta {

/// The analytics events of quests.
class QuestEventTracker {
 public:
  INJECT(QuestEventTracker(analytics::IEventTracker& tracker)) : tracker_(tracker) {}

  void LogQuestStarted(const QuestModel& quest);
  /// One event for each delta.
  void TryLogQuestPointsAwarded(const QuestModel& quest, const QuestSpinEvent& event);
  /// One event for each completed milestone.
  void TryLogMileStoneCompleted(const QuestModel& quest, const QuestSpinEvent& event);

 private:
  analytics::IEventTracker& tracker_;
};

}  // namespace velkor::meta
