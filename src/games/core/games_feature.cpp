#include "games/core/games_feature.h"

#include "framework/context_binding_module.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/sub_view_game_engine_system.h"
#include "games/core/game_cheat_resolver.h"
#include "sequencer/routing/event_action.h"

namespace velkor::games {

namespace {

class SharedGameBindings final : public ContextBindingModule {
  void OnBind() override {
    Bind<ResumeSignal>().ToSelf().CrossContext();
    Bind<ViewSpecificCheats>().ToSelf().CrossContext();
    // Each context has its own, so that a game's own transitions count when it opens another.
    Bind<sequencer::IActionResponder>()
        .To<SubViewGameEngineSystem>()
        .ToName(sequencer::EventActionSystem::Game)
        .PerContext();
  }
};

}  // namespace

void AddGames(FeatureRegistry& features) { features.AddRootModule<SharedGameBindings>(); }

}  // namespace velkor::games
