#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "engine/scene/ref.h"
#include "meta/forward.h"
#include "sequencer/params/action_params.h"

#include <memory>
#include <utility>

namespace velkor::meta {

/// The buttons of the widget beside the reels: one opens the dialog of a challenge, the other the map.
class SagaWidgetButtons {
 public:
  using Dependencies = Uses<sequencer::IActionRouter, PlayerPrefs, SagaBILogger, SagaChallengeStarter,
                            SagaEventActionFactory, SagaMapMetaModel, SagaMetaModel, ui::ViewLockerManager>;

  INJECT(SagaWidgetButtons(Dependencies services)) : services_(services) {}

  /// The targets are the tasks button and, perhaps, the map button, which is hidden until a challenge is completed.
  void Init(const sequencer::TargetsParams& p);
  /// The tasks button leads to its challenge while it is active, or else to the next one.
  void SetQuest(std::shared_ptr<const QuestModel> quest) { quest_ = std::move(quest); }
  /// Null before `Init`.
  ui::BaseButton* TasksButton() const { return tasks_.Get(); }
  /// False when there is none or it was shown already.
  bool ShowMapButton();

 private:
  void OnTasksPressed();
  void OnMapPressed();
  void FollowViewLock();

  Dependencies services_;
  std::shared_ptr<const QuestModel> quest_;
  Ref<ui::BaseButton> tasks_, map_;
  Subscriptions presses_;
};

}  // namespace velkor::meta
