/*
 * Runs the parts of a combined bonus game as contexts of their own under one shared progress. The
 * instantiators create the parts, so they have to be registered and used before CoInit() starts
 * the contexts one by one. Later the parts report their advances and their finish; the controller
 * counts rounds, moves through the stages, switches taps between parts, and ends the game once
 * nothing is left to play or present.
 */
#include "games/bonus/multicontext/multi_context_bonus_game_controller.h"

#include "engine/input/box_collider.h"
#include "engine/scene/game_object.h"
#include "framework/context.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/bonus/engine/i_bonus_game_host.h"
#include "games/bonus/multicontext/partial_bonus_game_host.h"
#include "games/bonus/multicontext/partial_bonus_game_rules.h"
#include "games/core/context/game_initializer.h"
#include "games/core/context/velkor_context_view.h"
#include "sequencer/playback/event_executor.h"
#include "ui/elements/views/view_instantiator_map.h"

namespace velkor::bonus {

void MultiContextBonusGameController::AddInstantiators() {
  for (const PartialBonusGameConfig& part :
       services_.Get<ISource<MultiContextBonusGameConfig>>().Get().partialBonusGames) {
    services_.Get<ui::ViewInstantiatorMap>().AddInstantiator(
        part.id, [this, part](GameObject& parent) -> GameObject& { return Instantiate(part, parent); });
  }
}

GameObject& MultiContextBonusGameController::Instantiate(const PartialBonusGameConfig& config, GameObject& parent) {
  sequencer::EventAction action(sequencer::EventActionSystem::None, config.systemType, config.configId);
  action.isReroute = services_.Get<ISource<sequencer::EventAction>>().Get().isReroute;
  auto& game = games::VelkorContextView::Create(services_, action, parent);
  game.GetContext().AddModule<PartialBonusGameBindingModule>(services_, config);
  game.Object().SetActive(false);
  parts_.push_back({config, game});
  return game.Object();
}

Task<> MultiContextBonusGameController::CoInit() {
  progress_.CurrentStage();  // takes the server's counters before any part can advance
  // Works on a copy, because Instantiate() can add to parts_ while a step is awaited, which would
  // invalidate the loop's iterators.
  for (const auto& [config, game] : std::vector(parts_)) {
    if (!game) throw ConfigException(fmt::format("Velkor Context View not found on view '{}'", config.id));
    // A part that isn't played is still loaded and built, but gets neither state nor CoInit(), and
    // drops out of parts_ below.
    const bool isPlayed = IsPlayed(config, state_.Get());
    game->GetContext().Start();
    co_await game->CoLoadConfig();
    if (isPlayed) co_await game->CoLoadState();
    co_await game->CoBuild();
    if (isPlayed) co_await game->CoInit();
  }
  std::erase_if(parts_, [this](const Part& part) { return !IsPlayed(part.config, state_.Get()); });
  UpdateInteractivity();
  co_await services_.Get<games::GameInitializer>().Init();
}

Task<> MultiContextBonusGameController::CoIntro() {
  for (const Part& part : parts_) {
    if (part.game) part.game->GetContext().Runner().Start(part.game->CoIntro());
  }
  co_await events_.DoEvent(games::GameEvent::Intro);
}

Task<> MultiContextBonusGameController::CoOutro() {
  for (const Part& part : parts_) {
    if (part.game) part.game->GetContext().Runner().Start(part.game->CoOutro());
  }
  co_await events_.DoEvent(games::GameEvent::Outro);
}

void MultiContextBonusGameController::OnPartAdvanced(const std::string& partId, int rounds) {
  presentingPart_ = partId;
  // Each follow-up waits for the one before, so advances reported in quick succession are counted
  // in order.
  following_ = tasks_.Start(services_.Get<BonusGameFlow>().CoGuard(CoFollowAdvance(following_, rounds)));
}

Task<> MultiContextBonusGameController::CoFollowAdvance(TaskHandle previous, int rounds) {
  co_await previous;
  for (int round = 0; round < rounds; ++round) progress_.AdvanceRound();
  co_await events_.DoEvent(MultiContextBonusGameEvent::Advance);
  // With 3 selected rounds and 2 played, one more round leaves none and the stage moves on. The
  // second test keeps a complete game, whose stage is empty, from counting further stages.
  if (progress_.RoundsRemaining() > 0 || progress_.IsComplete()) co_return;
  progress_.AdvanceStage();
  UpdateInteractivity();
  EndIfOver();
}

void MultiContextBonusGameController::OnPartFinished(const std::string& partId) {
  // A part that finishes late doesn't clear the mark of another that has advanced since.
  if (partId == presentingPart_) presentingPart_.clear();
  EndIfOver();
  events_.DoEvent(MultiContextBonusGameEvent::PartialBonusGameFinished);
}

void MultiContextBonusGameController::EndIfOver() {
  // The last stage can be counted before or after its part finishes presenting, so both paths call
  // this and the later one ends the game.
  if (progress_.IsComplete() && presentingPart_.empty()) services_.Get<IBonusGameHost>().End();
}

void MultiContextBonusGameController::UpdateInteractivity() {
  std::vector<PartialBonusGameConfig> configs;
  for (const Part& part : parts_) configs.push_back(part.config);
  const auto takesTaps = GetInteractivity(configs, progress_.CurrentStage(), progress_.CurrentStageKey());
  for (size_t index = 0; index < parts_.size(); ++index) {
    // An entry without a value leaves the part's colliders as they are; false switches them off.
    if (!takesTaps[index] || !parts_[index].game) continue;
    for (BoxCollider* collider : parts_[index].game->Object().GetComponentsInChildren<BoxCollider>(true)) {
      collider->SetEnabled(*takesTaps[index]);
    }
  }
}

}  // namespace velkor::bonus
