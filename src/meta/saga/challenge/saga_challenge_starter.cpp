#include "meta/saga/challenge/saga_challenge_starter.h"

#include "base/containers/collections.h"
#include "base/reflect/fields.h"
#include "meta/saga/model/saga_api_controller.h"
#include "meta/saga/model/saga_bi_logger.h"
#include "meta/saga/model/saga_event_action_factory.h"
#include "meta/saga/model/saga_map.h"
#include "meta/saga/model/saga_map_meta_model.h"
#include "meta/saga/model/saga_meta_model.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::meta {

using sequencer::EventAction;
using sequencer::EventActionSystem;

Task<bool> SagaChallengeStarter::CoJoin(SagaChallenge challenge, std::string source, bool useCheat) {
  auto& api = services_.Get<SagaApiController>();
  if (!co_await api.CoParticipate(challenge.location, challenge.difficultyId, useCheat)) co_return false;
  services_.Get<SagaBILogger>().LogStartChallenge(challenge.location, challenge.difficultyId, source);
  co_return true;
}

TaskHandle SagaChallengeStarter::JoinAndPlay(SagaChallenge challenge, std::string source) {
  return tasks_.Start(CoJoinAndPlay(std::move(challenge), std::move(source)));
}

Task<> SagaChallengeStarter::CoJoinAndPlay(SagaChallenge challenge, std::string source) {
  const auto& journey = services_.Get<SagaMapMetaModel>();
  const std::optional<SagaNode> current = services_.Get<SagaMetaModel>().CurrentLocation();
  const bool useCheat = journey.cheatUnlockedNode &&
                        (!current || journey.Map().CompareNodeLocation(*journey.cheatUnlockedNode, *current) > 0);
  if (co_await CoJoin(std::move(challenge), std::move(source), useCheat)) PlayGame();
}

void SagaChallengeStarter::PlayGame() {
  const EventAction* screen = services_.Get<ui::IMainController>().GetCurrentAction();
  if (screen && screen->system == EventActionSystem::Game) return;
  services_.Get<sequencer::IActionRouter>().StartAction(
      EventAction(EventActionSystem::UtilActions, "PlayLastSlotGame"));
}

void SagaChallengeStarter::ShowMap(SagaBiEnum origin, const std::optional<SagaNode>& target) {
  EventAction map = services_.Get<sequencer::PresetEventActionLoader>()
                        .GetActionFromPreset(sequencer::EventActionPreset::SagaMap)
                        .WithStringTriggerOrigin(std::string(EnumName(origin)));
  if (target) map.actionParams[EnumName(SagaParamKeys::TargetNode)] = Write(*target);
  AddDistinct(map.bindingModules, "sagamap");
  services_.Get<sequencer::IActionRouter>().StartAction(map);
}

}  // namespace velkor::meta
