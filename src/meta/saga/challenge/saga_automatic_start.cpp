/*
 * Joins a saga challenge without the player's request, in one of three ways that `Consider` picks:
 * at a level-up that unlocks the saga, at level one, or once a session. Each way ends in
 * `CoStart`, which joins the first difficulty of the furthest playable node. After the join is
 * answered, it may go on to the tutorial and show the widget.
 */
#include "meta/saga/challenge/saga_automatic_start.h"

#include "base/log/log.h"
#include "framework/event_manager.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/challenge/saga_challenge_starter.h"
#include "meta/saga/challenge/saga_widget_buttons.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "player/unlockables_manager.h"
#include "ui/i_slots_tutorial_manager.h"
#include "ui/widgets/buttons/base_button.h"

namespace velkor::meta {

void SagaAutomaticStart::Consider() {
  const SagaClientOptionsConfig& options = journey_.Map().Options();
  if (!services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("Saga")) {
    if (!options.autoStartAfterUnlock) return;
    // The subscription is kept in a member, since the listening has to go on after this method
    // returns.
    levelUp_ = services_.Get<EventManager>().levelUpSignal.AddListener(
        [this](int level, const network::Balances&) { OnLevelUp(level); });
    log_.Info("Hiding saga widget because saga is not unlocked");
    Raise("Disable");
  } else if (options.autoStartIfLevelOneUnlock && services_.Get<ui::ISlotsTutorialManager>().PlayerIsLevelOne()) {
    // Tested before the session's start, so this way leaves the shared flag as it was.
    tasks_.Start(CoStart(false, SagaBiEnum::levelzero));
  } else if (options.autoStartOnSession && !std::exchange(services_.Get<SagaWidgetSession>().hasAutoStarted, true)) {
    // `std::exchange` sets the shared flag while reading it, so the widget of a second slot finds
    // true and starts nothing. With the option off, the flag isn't touched.
    tasks_.Start(CoStart(true, SagaBiEnum::session));
  }
}

void SagaAutomaticStart::OnLevelUp(int level) {
  log_.Info("Checking saga unlock after level up");
  if (!services_.Get<player::UnlockablesManager>().IsGameOrMetaFeatureUnlock("Saga", level)) return;
  log_.Info("Saga unlock!");
  tasks_.Start(CoStart(true, SagaBiEnum::tutorial));
  // One unlock is enough: without this, each later level-up would start another join.
  levelUp_.End();
}

Task<> SagaAutomaticStart::CoStart(bool showsTutorial, SagaBiEnum source) {
  const SagaNode target = journey_.GetFurthestPlayableLocation();
  log_.Info("Force starting first saga quest");
  const std::vector<std::string> difficultyIds = journey_.Map().GetAllDifficultyIds(target);
  // With nothing to join, the method ends before "Enable" too.
  if (difficultyIds.empty()) co_return;
  auto& starter = services_.Get<SagaChallengeStarter>();
  const bool hasJoined = co_await starter.CoJoin({target, difficultyIds.front()}, std::string(EnumName(source)));
  if (hasJoined) log_.Info("Showing saga widget and starting shroud");
  // The start at level one ends here, as does one at a node other than the map's first.
  if (!showsTutorial || target != journey_.Map().GetFirstNode()) co_return;
  const ui::BaseButton* button = services_.Get<SagaWidgetButtons>().TasksButton();
  if (hasJoined && button) services_.Get<ui::ISlotsTutorialManager>().DoSagaTutorial(button->Object());
  Raise("Enable");  // also without a challenge, so that the player can start one
}

void SagaAutomaticStart::Raise(std::string_view event) const {
  sequencer::RaiseEvent(services_, event, [this](sequencer::EventParams& params) {
    const auto quest = services_.Get<QuestMetaModel>().GetQuestToDisplay(QuestType::Saga);
    // Without a quest to display, the event goes out with no saga parameters.
    if (quest) AddSagaQuestParams(params, *quest, journey_.Map());
  });
}

}  // namespace velkor::meta
