#pragma once

#include "base/async/task.h"
#include "base/reflect/enum_names.h"
#include "meta/forward.h"

#include <cstdint>
#include <span>
#include <string>
#include <utility>
#include <vector>

/// What the widgets and dialogs of campaign and saga quests share.
namespace velkor::meta {

struct QuestMilestone;
struct QuestWidgetConfig;

/// The events that quest widgets raise.
enum class QuestWidgetSequenceEnum : uint8_t {
  QuestMilestoneComplete,
  QuestResetMilestone,
  QuestNewMilestone,
  QuestComplete,
  QuestNoneAvailable,
  QuestOutro,
  QuestIntro,
  QuestUpcoming,
  QuestSendDoober,
  QuestSpinEventDelta,
  QuestSpinEventTotal,
  QuestStyleChanged,
  QuestInvalidGame,
  QuestShowTasks,
  QuestHideTasks,
  QuestTaskInit,
  QuestTaskDisplay,
  QuestTaskDelta,
  QuestAvailable,
  QuestTotalDisplay,
  QuestFail,
  MapButtonIntro,
  OnBetChanged,
  SagaLobbyCardInit,
};
ENUM_NAMES(QuestWidgetSequenceEnum, QuestMilestoneComplete, QuestResetMilestone, QuestNewMilestone, QuestComplete,
           QuestNoneAvailable, QuestOutro, QuestIntro, QuestUpcoming, QuestSendDoober, QuestSpinEventDelta,
           QuestSpinEventTotal, QuestStyleChanged, QuestInvalidGame, QuestShowTasks, QuestHideTasks, QuestTaskInit,
           QuestTaskDisplay, QuestTaskDelta, QuestAvailable, QuestTotalDisplay, QuestFail, MapButtonIntro, OnBetChanged,
           SagaLobbyCardInit)

/// Sets "QuestId", "QuestMilestoneId", "QuestMode", "QuestStyle" and, with progress, "QuestPointsTotal".
void AddQuestParams(sequencer::EventParams& params, const QuestModel& quest);
/// The same, and the campaign's ids and rounds.
void AddCampaignQuestParams(sequencer::EventParams& params, const QuestModel& quest);

/// The ids and numbers of the consumables that milestones award.
std::vector<std::pair<std::string, int>> GetConsumableAwards(std::span<const QuestMilestone> milestones);
/// Sets "CurrentConsumableAwards" to them.
void AddConsumableAwards(sequencer::EventParams& params, std::span<const QuestMilestone> milestones,
                         const PendingConsumables& consumables);

/// Turns a widget's meter to that share, from 0 to 1, easing in. Ends early when the meter is destroyed.
Task<> CoFillQuestMeter(CoroutineRunner& runner, ui::SpriteWheelWedge& meter, const QuestWidgetConfig& config,
                        float percent, float seconds);

}  // namespace velkor::meta
