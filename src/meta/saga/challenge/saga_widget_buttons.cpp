/*
 * Wires the buttons of the widget to their actions and keeps the map button in line with the
 * player's progress and the view lock. `Init` has to run before the buttons can do anything, since
 * it resolves them and subscribes to their presses. The quest is read at the moment of a press, so
 * `SetQuest` may be called before or after `Init` and takes effect on the next press.
 */
#include "meta/saga/challenge/saga_widget_buttons.h"

#include "base/containers/collections.h"
#include "engine/scene/game_object.h"
#include "framework/prefs/player_prefs.h"
#include "meta/quests/quest_model.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "meta/saga/model/saga_quest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "ui/view_locker_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

void SagaWidgetButtons::Init(const sequencer::TargetsParams& p) {
  // Drops the subscriptions of an earlier `Init`, so that a press isn't handled twice.
  presses_.Clear();
  tasks_ = p.targets.at(0).Get().GetOrAddComponent<ui::BaseButton>();
  presses_ += tasks_->ButtonPressedEvent().AddListener([this] { OnTasksPressed(); });
  // The first target is required. With no second one there is no map button, and the lock signals
  // needn't be followed.
  if (p.targets.size() < 2) return;
  map_ = p.targets[1].Get().GetOrAddComponent<ui::BaseButton>();
  map_->Object().SetActive(services_.Get<SagaMetaModel>().FurthestFinishedLocation().has_value());
  presses_ += map_->ButtonPressedEvent().AddListener([this] { OnMapPressed(); });
  auto& locker = services_.Get<ui::ViewLockerManager>();
  // Both signals lead to the same handler, which asks the manager for its current state rather
  // than deducing it from the signal.
  presses_ += locker.LockViewSignal().AddListener([this] { FollowViewLock(); });
  presses_ += locker.UnlockViewSignal().AddListener([this] { FollowViewLock(); });
}

void SagaWidgetButtons::FollowViewLock() {
  if (map_) map_->SetButtonEnabled(!services_.Get<ui::ViewLockerManager>().IsLocked());
}

bool SagaWidgetButtons::ShowMapButton() {
  if (!map_ || map_->Object().IsActive()) return false;
  map_->Object().SetActive(true);
  return true;
}

void SagaWidgetButtons::OnMapPressed() {
  services_.Get<SagaBILogger>().LogTapWidget(EnumName(SagaBiEnum::map));
  services_.Get<SagaChallengeStarter>().ShowMap(SagaBiEnum::map);
}

void SagaWidgetButtons::OnTasksPressed() {
  // While the slot tutorial holds the lock, a press has no effect at all and isn't logged.
  if (Contains(services_.Get<ui::ViewLockerManager>().Holders(), ui::LockerResponsible::SlotTutorial)) return;
  auto& prefs = services_.Get<PlayerPrefs>();
  // Repeated on each press until the first challenge has been finished.
  if (prefs.GetInt(PlayerPrefsKey::did_finish_first_saga_challenge) == 0)
    prefs.SetInt(PlayerPrefsKey::saga_challenge_FTUE_Index, 1);
  const bool isPlaying = quest_ && quest_->Mode() == QuestMode::Active;
  const auto& journey = services_.Get<SagaMapMetaModel>();
  // An active quest opens its own node and difficulty. Otherwise the search for an unfinished node
  // starts from the journey's target, and the difficulty stays empty.
  const auto [location, difficultyId] =
      isPlaying ? ChallengeOf(quest_->State())
                : SagaChallenge{journey.FindUnfinishedLocation(journey.TargetLocation()), {}};
  const SagaBiEnum source = isPlaying ? SagaBiEnum::task : SagaBiEnum::ingame;
  services_.Get<sequencer::IActionRouter>().StartAction(
      services_.Get<SagaEventActionFactory>().GetSagaChallengeDialogEventAction(location, EnumName(source),
                                                                                difficultyId));
  services_.Get<SagaBILogger>().LogTapWidget(EnumName(SagaBiEnum::widget));
}

}  // namespace velkor::meta
