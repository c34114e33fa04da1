#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "meta/forward.h"
#include "meta/saga/model/saga_node.h"
#include "meta/saga/model/saga_state.h"
#include "network/models/inventory.h"

#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace velkor::meta {

struct QuestState;
struct QuestTaskCounter;

/// That of a saga quest.
SagaChallenge ChallengeOf(const QuestState& quest);

/// The challenge in progress, which is the active saga quest, and the result of the last one.
class SagaQuestModel {
 public:
  INJECT(SagaQuestModel(QuestMetaModel& quests, network::CommonResponseProcessor& common));

  /// Null when there is none.
  std::shared_ptr<QuestModel> GetActiveSagaQuest() const;
  bool IsPlayingChallenge() const { return !CurrentNodeId().empty(); }
  /// Whether the player would lose anything by starting another one.
  bool HasProgress() const;
  // Empty without a challenge.
  std::optional<SagaNode> CurrentLocation() const;
  std::string CurrentNodeId() const;
  std::string CurrentDifficultyId() const;
  std::optional<QuestState> CompletedQuestState() const;

  // The sums over the task's counters; 0 for a task that the challenge doesn't have.
  int GetSagaTaskCurrentPoint(std::string_view taskId) const;
  int GetSagaTaskGoalPoint(std::string_view taskId) const;

  // From the last reply that ended a challenge. It may come before the late reply that starts the same challenge.
  std::optional<CompletedSagaQuestData> completedSagaQuest;
  std::optional<FailedSagaQuestData> failedSagaQuest;
  /// The consumables of the reply that completed it, until the booster award takes them.
  std::optional<network::ConsumableStates> consumableAwards;

 private:
  const QuestState* ActiveState() const;
  /// The slot shows how its spin ends a challenge, unless the player has left before the reply.
  void EndWithoutSlot(bool isCompleted);
  int SumOfCounters(std::string_view taskId, int QuestTaskCounter::* member) const;

  QuestMetaModel& quests_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::meta
