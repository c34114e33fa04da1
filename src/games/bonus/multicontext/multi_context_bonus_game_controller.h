#pragma once

#include "base/async/task_loop.h"
#include "engine/scene/ref.h"
#include "games/bonus/engine/bonus_game_progress.h"
#include "games/bonus/multicontext/multi_context_bonus_game_config.h"
#include "games/bonus/multicontext/partial_bonus_game_host.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

#include <string>
#include <vector>

namespace velkor::bonus {

/// Plays one bonus game of the server as several games on one screen. Each part is a view with a context of its own;
/// this follows their advances, hands the taps to the part whose stage it is, and ends the whole game.
class MultiContextBonusGameController final : public games::IGameEngineController {
 public:
  using Dependencies = Uses<PartialBonusGameBindingModule::Dependencies, BonusGameFlow, ui::ConfiguredContexts,
                            ISource<sequencer::EventAction>, FeatureRegistry, games::GameInitializer, IBonusGameHost,
                            ISource<MultiContextBonusGameConfig>, ui::ViewInstantiatorMap>;

  INJECT(MultiContextBonusGameController(Dependencies services, const BonusGameStateSource& state,
                                         BonusGameProgress& progress, sequencer::IEventExecutor& events,
                                         CoroutineRunner& runner))
      : services_(services), state_(state), progress_(progress), events_(events), tasks_(runner) {}

  /// Before the views are built: lets them name the document's parts.
  void AddInstantiators();

  Task<> CoInit() override;
  Task<> CoIntro() override;
  Task<> CoOutro() override;

  /// The server has accepted an advance that played so many rounds. Advances are followed one after another.
  void OnPartAdvanced(const std::string& partId, int rounds);
  void OnPartFinished(const std::string& partId);
  void UpdateInteractivity();

 private:
  struct Part {
    PartialBonusGameConfig config;
    Ref<games::VelkorContextView> game;
  };

  GameObject& Instantiate(const PartialBonusGameConfig& config, GameObject& parent);
  Task<> CoFollowAdvance(TaskHandle previous, int rounds);
  void EndIfOver();

  Dependencies services_;
  const BonusGameStateSource& state_;
  BonusGameProgress& progress_;
  sequencer::IEventExecutor& events_;
  std::vector<Part> parts_;     // in the order of the views; after `CoInit`, only those that the server has stages for
  std::string presentingPart_;  // has made the latest advance, and hasn't finished since
  TaskHandle following_;
  TaskScope tasks_;
};

}  // namespace velkor::bonus
