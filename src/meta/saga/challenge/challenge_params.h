#pragma once

#include "meta/forward.h"

#include <memory>
#include <string>
#include <vector>

/// The event parameters that the widgets, dialogs and cards of challenges have in common.
namespace velkor::meta {

struct SagaChallengeDiffcultyTaskConfig;

/// Adds to `AddQuestParams` the ids of the quest's challenge, and the node's display text as "StringValue".
void AddSagaQuestParams(sequencer::EventParams& params, const QuestModel& quest, const SagaMap& map);

/// A task's type, icon and text. The text's first argument is the progress.
void AddTaskParams(sequencer::EventParams& params, const SagaChallengeDiffcultyTaskConfig& task,
                   const config::AssetData& icon, int progress);

/// Texts may use any of eight arguments.
std::shared_ptr<const sequencer::ListParam> AsTextArguments(std::vector<std::string> values);

}  // namespace velkor::meta
