/*
 * Fills event params for saga challenges from a quest's state, the map, and a task with its icon.
 * AddTaskParams passes its text values through AsTextArguments, which brings them to a fixed
 * minimum length.
 */
#include "meta/saga/challenge/challenge_params.h"

#include "meta/quests/quest_model.h"
#include "meta/quests/quest_views.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/params/event_params.h"

#include <algorithm>

namespace velkor::meta {

void AddSagaQuestParams(sequencer::EventParams& params, const QuestModel& quest, const SagaMap& map) {
  const auto [location, difficultyId] = ChallengeOf(quest.State());
  AddQuestParams(params, quest);
  params.zoneId = location.zoneId;
  params.nodeId = location.nodeId;
  params.difficultyId = difficultyId;
  params.stringValue = map.GetNodeDisplayString(location);
}

void AddTaskParams(sequencer::EventParams& params, const SagaChallengeDiffcultyTaskConfig& task,
                   const config::AssetData& icon, int progress) {
  params.type = task.type;
  params.key = task.key;
  params.bundle = icon.bundle;
  params.asset = icon.asset;
  std::vector<std::string> values = task.values;
  // Progress takes the first place and moves the task's own values back by one: progress 3 with
  // the value "10" gives "3", "10" and six empty strings.
  values.insert(values.begin(), std::to_string(progress));
  params.points = AsTextArguments(std::move(values));
}

std::shared_ptr<const sequencer::ListParam> AsTextArguments(std::vector<std::string> values) {
  // This only ever pads, so a longer list keeps all its values.
  values.resize(std::max<size_t>(values.size(), 8));
  return std::make_shared<sequencer::ListParam>(std::move(values));
}

}  // namespace velkor::meta
