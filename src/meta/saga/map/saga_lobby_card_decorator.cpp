/*
 * Raises the lobby card's init event for the saga quest on display, once at the start and again
 * whenever a saga quest starts.
 */
#include "meta/saga/map/saga_lobby_card_decorator.h"

#include "framework/prefs/player_prefs.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/quests/quest_views.h"
#include "meta/saga/challenge/challenge_params.h"
#include "meta/saga/model/saga_map.h"
#include "sequencer/playback/raise_event.h"

namespace velkor::meta {

void SagaLobbyCardDecorator::SagaLobbyCardInit() {
  Show();
  started_ = quests_.SagaQuestStarted().AddListener([this] { return tasks_.Start(CoShowNewQuest()); });
}

TaskHandle SagaLobbyCardDecorator::Show() {
  const std::string_view event = EnumName(QuestWidgetSequenceEnum::SagaLobbyCardInit);
  return sequencer::RaiseEvent(element_, event, [this](sequencer::EventParams& params) {
    const auto quest = quests_.GetQuestToDisplay(QuestType::Saga);
    // Without a quest the event is still raised, but its parameters stay as they were.
    if (!quest) return;
    AddSagaQuestParams(params, *quest, element_.Get<SagaMap>());
    params.lastSlotGameName = element_.Get<PlayerPrefs>().GetString(PlayerPrefsKey::last_slot_game_name);
  });
}

Task<> SagaLobbyCardDecorator::CoShowNewQuest() {
  // The quest to display is looked up after this frame, not at the moment the start is announced.
  co_await NextFrame();
  co_await Show();
}

}  // namespace velkor::meta
