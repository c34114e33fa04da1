/*
 * Turns quest data into what the quest widgets show. Part of it copies a quest's state, mode,
 * style and milestone into event parameters, with the campaign variant building on the general
 * one. Another part gathers the consumables that milestones award and passes them on as a
 * parameter. The last is a coroutine that moves a meter frame by frame.
 */
#include "meta/quests/quest_views.h"

#include "engine/animation/ease.h"
#include "engine/scene/game_object.h"
#include "meta/consumables/model/pending_consumables.h"
#include "meta/consumables/quessa_params.h"
#include "meta/quests/quest_model.h"
#include "sequencer/params/event_params.h"
#include "ui/effects/line_builders.h"

#include <cmath>

namespace velkor::meta {

void AddQuestParams(sequencer::EventParams& params, const QuestModel& quest) {
  const QuestState& state = quest.State();
  params.questId = state.questId;
  params.questMilestoneId = quest.GetCurrentNextMilestone();
  params.questMode = EnumName(quest.Mode());
  params.questStyle = quest.CurrentStyle();
  // Without progress the total is left unset, even for a replayable quest. A replayable quest
  // shows its full total, not the points in its progress.
  if (state.progress)
    params.questPointsTotal = quest.Mode() == QuestMode::Replayable ? state.totalPoints : state.progress->points;
}

void AddCampaignQuestParams(sequencer::EventParams& params, const QuestModel& quest) {
  AddQuestParams(params, quest);
  const QuestState& state = quest.State();
  params.questCampaignId = state.questCampaignId;
  params.questCampaignItemId = state.questCampaignItemId;
  params.questCampaignItemRoundCount = state.questCampaignItemRoundCount;
  params.questCampaignRoundCount = state.questCampaignRoundCount;
}

std::vector<std::pair<std::string, int>> GetConsumableAwards(std::span<const QuestMilestone> milestones) {
  std::vector<std::pair<std::string, int>> consumables;
  for (const QuestMilestone& milestone : milestones) {
    if (!milestone.awards) continue;
    for (const QuestMilestoneAward& award : *milestone.awards) {
      // Only whole consumables count: a value of 2.9 gives 2. An id that is awarded twice gives
      // two entries, which are not merged.
      if (award.IsConsumable()) consumables.emplace_back(award.awardId, award.value.Truncate().ToInteger<int>());
    }
  }
  return consumables;
}

void AddConsumableAwards(sequencer::EventParams& params, std::span<const QuestMilestone> milestones,
                         const PendingConsumables& consumables) {
  std::vector<Consumable> awarded;
  for (const auto& [id, count] : GetConsumableAwards(milestones))
    awarded.push_back(consumables.GetPendingConsumable(id, count));
  // The function captures its own copy of the list, because it can be called after this local one
  // is gone.
  params.currentConsumableAwards = CreateConsumablesParam([awarded] { return awarded; });
}

// Starts from the meter's present angle and rotation, so a new fill goes on from where the last
// one stopped. The runner is read again after each frame and must outlive the task; the config is
// read only before the first wait.
Task<> CoFillQuestMeter(CoroutineRunner& runner, ui::SpriteWheelWedge& meter, const QuestWidgetConfig& config,
                        float percent, float seconds) {
  const Ref<ui::SpriteWheelWedge> wedge = meter;
  const Vector3 rotation = meter.Object().LocalRotation();
  const float fromAngle = meter.Angle();
  const float toAngle = std::lerp(config.meterAngleStart, config.meterAngleEnd, percent);
  const float toZ = std::lerp(config.meterStartRotation, config.meterEndRotation, percent);
  // An object reports its rotation within one turn; the meter's lies between its two ends.
  const float middle = (config.meterStartRotation + config.meterEndRotation) / 2;
  // Picks the turn that lies within 180 degrees of the middle. With ends at 0 and -270 the middle
  // is -135, and a reported 350 becomes -10, so the meter doesn't spin a full turn on its way.
  const float fromZ = middle + std::remainder(rotation.z - middle, 360.f);
  for (const double start = runner.Time(); wedge;) {
    // A duration of 0 or less counts as finished, so the end position is set at once without
    // waiting for a frame.
    const float time = seconds > 0 ? std::min(static_cast<float>(runner.Time() - start) / seconds, 1.f) : 1;
    const float share = Apply(Ease::QuadIn, time);
    wedge->SetAngle(std::lerp(fromAngle, toAngle, share));
    wedge->Object().SetLocalRotation({rotation.x, rotation.y, std::lerp(fromZ, toZ, share)});
    if (time >= 1) break;
    co_await NextFrame();
  }
}

}  // namespace velkor::meta
