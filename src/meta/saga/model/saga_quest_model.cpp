/*
 * Reads the challenge in progress from the active saga quest and keeps the results of replies that
 * ended one. Location, difficulty and counters aren't stored here: each query fetches the active
 * quest again and gives an empty value or 0 without one. A reply that completes or fails a
 * challenge has its result stored first, and then the active quest is ended with an event built
 * here.
 */
#include "meta/saga/model/saga_quest_model.h"

#include "base/containers/collections.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quest_spin_event.h"
#include "meta/saga/model/challenge_progress.h"
#include "network/controllers/common_response_processor.h"
#include "network/models/common_response.h"

namespace velkor::meta {

SagaChallenge ChallengeOf(const QuestState& quest) {
  // A quest without a zone id gives an empty one, which makes the location invalid.
  return {{quest.sagaZoneId.value_or(""), quest.sagaZoneNodeId}, quest.sagaZoneNodeDifficultyId};
}

SagaQuestModel::SagaQuestModel(QuestMetaModel& quests, network::CommonResponseProcessor& common) : quests_(quests) {
  subscriptions_ += common.At(network::CommonStep::SagaQuests)
                        .AddListener([this](const network::CommonResponseBlock& block, DateTime) {
                          // Replies without a result leave the earlier one in place. The
                          // consumables are taken only along with a completion.
                          if (block.completedSagaQuest.IsObject()) {
                            completedSagaQuest = Read<CompletedSagaQuestData>(block.completedSagaQuest);
                            consumableAwards = block.consumables;
                          }
                          if (block.failedSagaQuest.IsObject())
                            failedSagaQuest = Read<FailedSagaQuestData>(block.failedSagaQuest);
                          // Comes after the results are stored, so that whatever reacts to the
                          // quest's end can already read them.
                          if (block.completedSagaQuest.IsObject() || block.failedSagaQuest.IsObject())
                            EndWithoutSlot(block.completedSagaQuest.IsObject());
                        });
}

void SagaQuestModel::EndWithoutSlot(bool isCompleted) {
  const std::shared_ptr<QuestModel> quest = GetActiveSagaQuest();
  // There may be no quest yet, as the result can arrive before the reply that starts the
  // challenge. A pending result means that the end is already known to the quest, and it mustn't
  // be reported twice.
  if (!quest || quest->IsResultPending()) return;
  QuestSpinEvent event;
  event.questId = quest->QuestId();
  event.completed = isCompleted;
  event.ended = true;
  quest->ProcessSpinEvent(std::move(event), network::NewBalances(), false);
}

std::shared_ptr<QuestModel> SagaQuestModel::GetActiveSagaQuest() const {
  return quests_.GetActiveQuest(QuestType::Saga);
}

const QuestState* SagaQuestModel::ActiveState() const {
  const std::shared_ptr<QuestModel> quest = GetActiveSagaQuest();
  // Points into the quest, and the local `shared_ptr` is gone on return. Use it at once and don't
  // store it.
  return quest ? &quest->State() : nullptr;
}

bool SagaQuestModel::HasProgress() const {
  const QuestState* state = ActiveState();
  // Anything above 0 counts, while a quest without progress data has none.
  return state && state->progress && MeanShareDone(*state->progress) > 0;
}

std::optional<SagaNode> SagaQuestModel::CurrentLocation() const {
  const QuestState* state = ActiveState();
  return state ? std::optional(ChallengeOf(*state).location) : std::nullopt;
}

std::string SagaQuestModel::CurrentNodeId() const {
  const QuestState* state = ActiveState();
  return state ? state->sagaZoneNodeId : "";
}

std::string SagaQuestModel::CurrentDifficultyId() const {
  const QuestState* state = ActiveState();
  return state ? state->sagaZoneNodeDifficultyId : "";
}

std::optional<QuestState> SagaQuestModel::CompletedQuestState() const {
  const std::shared_ptr<QuestModel> quest = quests_.GetCompletedQuest(QuestType::Saga);
  // A copy, so the result doesn't depend on how long the quest lives.
  return quest ? std::optional(quest->State()) : std::nullopt;
}

// `member` picks which number to add up. Counters with totals 3 and 4 and goals 5 and 10 give 7
// current points and a goal of 15.
int SagaQuestModel::SumOfCounters(std::string_view taskId, int QuestTaskCounter::* member) const {
  const QuestState* state = ActiveState();
  const QuestTask* task =
      state && state->progress ? FindBy(state->progress->tasks, taskId, &QuestTask::taskId) : nullptr;
  return task ? SumOf(task->counters, member) : 0;
}

int SagaQuestModel::GetSagaTaskCurrentPoint(std::string_view taskId) const {
  return SumOfCounters(taskId, &QuestTaskCounter::total);
}

int SagaQuestModel::GetSagaTaskGoalPoint(std::string_view taskId) const {
  return SumOfCounters(taskId, &QuestTaskCounter::goal);
}

}  // namespace velkor::meta
