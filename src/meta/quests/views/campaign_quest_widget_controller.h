#pragma once

#include "framework/source.h"
#include "meta/forward.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quest_views.h"
#include "meta/quests/views/quest_count_down.h"
#include "sequencer/params/action_params.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/raise_event.h"

#include <string>
#include <utility>

namespace velkor::meta {

class ConsumablePauser;

struct WheelProgressParams {
  float duration = 0;  // in milliseconds
  Decimal amount;      // the quest's points
};
void Describe(Fields& f, WheelProgressParams& p);

/// Drives the widget of the campaign quest: a badge of the next milestone, a meter, a countdown and a button. It raises
/// the events of `QuestWidgetSequenceEnum`; the element's sequences do the drawing.
class CampaignQuestWidgetController {
 public:
  using Dependencies =
      Uses<ConsumablePauser, ISource<sequencer::EventAction>, sequencer::EventServices, sequencer::IActionRouter,
           config::IAssetBundleLoader, ui::IMainController, PendingConsumables, sequencer::PresetEventActionLoader,
           ui::ViewLockerManager, sequencer::ViewLookup>;

  INJECT(CampaignQuestWidgetController(Dependencies element, CoroutineRunner& runner, QuestMetaModel& quests,
                                       const ServerTime& time, Named<Logger, "QUEST"> log));

  /// The targets are the button, the badge's holder, the word, the timer and the meter.
  void InitQuestMilestone(const sequencer::TargetsParams& p);
  // Both wait for the presentation that is running. The last request wins.
  TaskHandle CheckIntro() { return tasks_.Start(CoShow(true)); }
  TaskHandle CheckOutro() { return tasks_.Start(CoShow(false)); }
  TaskHandle WheelProgress(WheelProgressParams p) { return tasks_.Start(CoWheelProgress(std::move(p))); }

 private:
  /// While one of these exists, the quest on the widget doesn't change.
  Subscription CountTask();
  Task<> CoWaitUntilIdle();
  Task<> CoShow(bool shows);
  Task<> CoChangeQuest();
  Task<> CoTakeUp();
  bool CountsInCurrentGame() const;
  Task<> CoClear();
  Task<> CoBuildBadge(std::string milestoneId);
  Task<> CoResetBadge();
  void RemoveBadge();
  Task<> CoPresentSpin(QuestSpinEvent event, network::Balances balances);
  Task<> CoComplete(const network::Balances& balances);
  Task<> CoPassMilestones(bool isCompleted, const network::Balances& balances);
  Task<> CoPassMilestone(bool isLast, const network::Balances& balances);
  void AddAwardParams(sequencer::EventParams& params, const network::Balances& balances) const;
  Task<> CoShowExpiry();
  Task<> CoWheelProgress(WheelProgressParams p);
  void OnTap() const;
  TaskHandle Raise(QuestWidgetSequenceEnum event, const sequencer::EventParamsOverlay& fill = {}) const;

  Dependencies element_;
  CoroutineRunner& runner_;
  QuestMetaModel& quests_;
  QuestCountDown countDown_;
  Logger& log_;
  bool shows_ = false;
  bool isOffer_ = false;  // the quest wasn't joined yet when it was taken up
  int numTasks_ = 0, numPendingChanges_ = 0;
  QuestMetaModel::Quest quest_;
  std::string milestoneId_;  // of the badge
  Ref<GameObject> badge_, badgeHolder_;
  Ref<ui::SpriteWheelWedge> meter_;
  TaskScope tasks_;
  Subscription questStarted_;
  Subscriptions button_, questSignals_;
};

}  // namespace velkor::meta
