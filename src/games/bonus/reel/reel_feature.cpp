/*
 * Makes the reel known to the feature registry: its event names, its kind of game with the
 * matching config, and its bindings. The kind and the module "basicreel" share one binding module,
 * so both give the same view and controller.
 */
#include "games/bonus/reel/reel_feature.h"

#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/reel/basic_reel_config.h"
#include "games/bonus/reel/basic_reel_controller.h"
#include "games/bonus/reel/basic_reel_view.h"
#include "sequencer/playback/event_names.h"

namespace velkor::bonus {

namespace {

class BasicReelBindingModule final : public ContextBindingModule {
  void OnBind() override {
    // Bound under its own class too, so that code can ask for the concrete view.
    Rebind<games::IGameEngineView>().Bind<BasicReelView>().To<BasicReelView>();
    // All three interfaces lead to the one controller class.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<IBonusGameController>()
        .To<BasicReelController>();
  }
};

}  // namespace

void AddSingleReel(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicReelEvent>();
  AddBonusGameKind<BasicReelConfig, BasicReelBindingModule>(features, games::GameLoaderType::BasicReel);
  features.AddModule<BasicReelBindingModule>("basicreel");
}

}  // namespace velkor::bonus
