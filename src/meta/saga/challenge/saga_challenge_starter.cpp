/*
 * Asks the server to let the player take part in a challenge, and works out which screen it is
 * played on. `CoJoin` is the one way to join: callers that need no change of screen await it
 * directly, while `JoinAndPlay` runs it as a task of this object and then calls `PlayGame`. The
 * choice of screen is kept apart in `FindScreenToOpen`, which opens nothing itself, so it can be
 * asked beforehand.
 */
#include "meta/saga/challenge/saga_challenge_starter.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "framework/event_manager.h"
#include "meta/quests/quest_meta_model.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/dialogs/alerts/waiting_alert_scope.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventActionSystem;

Task<bool> SagaChallengeStarter::CoJoin(SagaChallenge challenge, std::string source, bool isAsked) {
  if (const auto running = services_.Get<QuestMetaModel>().GetActiveQuest(QuestType::Saga)) {
    // The local `running` holds the quest through the wait, so its mode can still be read when the
    // result is known.
    co_await Until([&running] { return !running->IsResultPending(); });
    if (running->Mode() != QuestMode::Active) co_return false;
  }
  const auto& journey = services_.Get<SagaMapMetaModel>();
  const std::optional<SagaNode> current = services_.Get<SagaMetaModel>().CurrentLocation();
  // The cheat is used only where it goes beyond the player's real position, or where there is
  // none. A cheat node equal to the current one compares as 0 and isn't used.
  const bool useCheat = journey.cheatUnlockedNode &&
                        (!current || journey.Map().CompareNodeLocation(*journey.cheatUnlockedNode, *current) > 0);
  // Declared outside the condition, so that the alert lasts through the request and ends with the
  // coroutine on each way out.
  ui::WaitingAlertScope alert(services_.Get<EventManager>());
  if (isAsked) alert.Show("ALERT/NETWORK_WAITING");  // the answer may lead to another game
  if (!co_await services_.Get<SagaApiController>().CoParticipate(challenge.location, challenge.difficultyId, useCheat,
                                                                 {.showsNotice = isAsked}))
    co_return false;
  // Logged only after the server has agreed, so refused requests don't count as starts.
  services_.Get<SagaBILogger>().LogStartChallenge(challenge.location, challenge.difficultyId, source);
  co_return true;
}

TaskHandle SagaChallengeStarter::JoinAndPlay(SagaChallenge challenge, std::string source) {
  return tasks_.Start(CoJoinAndPlay(std::move(challenge), std::move(source)));
}

Task<> SagaChallengeStarter::CoJoinAndPlay(SagaChallenge challenge, std::string source) {
  // The challenge is copied into the join, not moved, because `PlayGame` still needs it.
  if (co_await CoJoin(challenge, std::move(source), true)) PlayGame(challenge);
}

void SagaChallengeStarter::PlayGame(const SagaChallenge& challenge) {
  if (const auto action = FindScreenToOpen(challenge)) services_.Get<sequencer::IActionRouter>().StartAction(*action);
}

std::optional<EventAction> SagaChallengeStarter::FindScreenToOpen(const SagaChallenge& challenge) const {
  const EventAction* screen = services_.Get<ui::IMainController>().GetCurrentAction();
  const bool isInGame = screen && screen->system == EventActionSystem::Game;
  const auto required = services_.Get<SagaMapMetaModel>().GetRequiredGame(challenge.location, challenge.difficultyId);
  const auto game = services_.Get<sequencer::GameManifestModel>().GetFromGameName(required.value_or(""));
  // No particular game is known here, so any will do: in an open game the answer is empty, and
  // elsewhere it is the action for the last slot.
  if (!game || !game->eventAction) {
    if (isInGame) return {};
    return EventAction(EventActionSystem::UtilActions, "PlayLastSlotGame");
  }
  EventAction action = services_.Get<sequencer::PresetEventActionLoader>().CreateEventAction(*game->eventAction);
  // Only the action ids are compared; other differences between the two actions don't cause the
  // game to be opened again.
  if (isInGame && screen->actionId == action.actionId) return {};
  return action;
}

void SagaChallengeStarter::ShowMap(SagaBiEnum origin, const std::optional<SagaNode>& target) {
  EventAction map = services_.Get<sequencer::PresetEventActionLoader>()
                        .GetActionFromPreset(sequencer::EventActionPreset::SagaMap)
                        .WithStringTriggerOrigin(std::string(EnumName(origin)));
  // The node travels in its serialized form. Without a target the key is left out altogether.
  if (target) map.actionParams[EnumName(SagaParamKeys::TargetNode)] = Write(*target);
  // Adds the module only if the preset doesn't list it already.
  AddDistinct(map.bindingModules, "sagamap");
  services_.Get<sequencer::IActionRouter>().StartAction(map);
}

}  // namespace velkor::meta
