#pragma once

#include "meta/forward.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/views/quest_count_down.h"
#include "sequencer/params/action_params.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/raise_event.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// Builds the path of milestones in the quest dialog and raises the events that style its pieces. Each call is about
/// the campaign quest that is on display at that moment. Paths and targets come in the order of the milestones.
class ElementQuestDialogDecorator {
 public:
  using Dependencies = Uses<sequencer::EventServices, config::IAssetBundleLoader, social::ISocialAuthFlowController,
                            PendingConsumables, sequencer::ViewLookup>;

  INJECT(ElementQuestDialogDecorator(Dependencies element, CoroutineRunner& runner, const QuestMetaModel& quests,
                                     const ServerTime& time, Named<Logger, "QUEST"> log))
      : element_(element), quests_(quests), countDown_(runner, quests, time, log), tasks_(runner) {}

  /// Places the start, "Milestone_0", "Meter_0" and so on below the target, and then sets their status.
  void BuildQuestProgression(const sequencer::TargetsParams& p);
  /// Raises "SetMilestoneStatus" for each.
  void SetupMilestones(const sequencer::ArgsParams& p) const { SetMilestoneStatus(FindViews(p.args)); }
  /// Raises "SetMetersStatus" for each.
  void SetupMeters(const sequencer::ArgsParams& p) const { SetMetersStatus(FindViews(p.args)); }
  /// A tap on a milestone that isn't reached yet raises "OnMilestoneTapped".
  void SetMilestoneButtons(const sequencer::ArgsParams& p);
  /// The timer, then the word.
  void SetupCountdownText(const sequencer::ArgsParams& p);
  /// Shows the one marker that stands for the progress, and raises "BuildAvatar".
  void SetupProgressMarkers(const sequencer::TargetsParams& p) const;

 private:
  using Views = std::vector<Ref<GameObject>>;

  QuestMetaModel::Quest GetQuest() const { return quests_.GetQuestToDisplay(QuestType::Campaign); }
  Views FindViews(const std::vector<std::string>& paths) const;
  Task<> CoBuildProgression(Ref<GameObject> root, QuestMetaModel::Quest quest);
  Task<Ref<GameObject>> CoPlace(std::optional<config::AssetData> asset, Ref<GameObject> root, Vector3 position,
                                Vector3 scale) const;
  void SetMilestoneStatus(const Views& badges) const;
  void SetMetersStatus(const Views& meters) const;
  void OnMilestoneTapped(const GameObject& button, int index) const;
  void Raise(std::string_view event, const GameObject& target, const sequencer::EventParamsOverlay& fill) const;

  Dependencies element_;
  const QuestMetaModel& quests_;
  QuestCountDown countDown_;
  TaskScope tasks_;
  Subscriptions buttons_;
};

}  // namespace velkor::meta
