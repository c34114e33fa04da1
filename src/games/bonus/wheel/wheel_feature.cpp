/*
 * Registers the two wheel games with their shared event, config and binding modules. Model, view
 * and controller are the same for both; BasicWheelBindingModule binds them together with the round
 * wheel's builder. The drum lists ReelWheelBindingModule after it, which replaces the builder
 * alone, so what differs between the games stays within WheelBuilder's subclasses.
 */
#include "games/bonus/wheel/wheel_feature.h"

#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/wheel/basic_wheel_config.h"
#include "games/bonus/wheel/basic_wheel_controller.h"
#include "games/bonus/wheel/basic_wheel_view.h"
#include "sequencer/playback/event_names.h"

namespace velkor::bonus {

namespace {

class BasicWheelBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<games::IGameEngineModel>().Bind<BasicWheelModel>().To<BasicWheelModel>();
    Rebind<games::IGameEngineView>().Bind<BasicWheelView>().To<BasicWheelView>();
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<IBonusGameController>()
        .To<BasicWheelController>();
    Bind<WheelBuilder>().To<BasicWheelBuilder>();
  }
};

// Not enough for a game by itself: it relies on BasicWheelBindingModule for everything but the
// builder, and has to come after it for the rebinding to win.
class ReelWheelBindingModule final : public ContextBindingModule {
  void OnBind() override { Rebind<WheelBuilder>().To<ReelWheelBuilder>(); }
};

}  // namespace

void AddWheels(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicWheelEvent>();
  using games::GameLoaderType;
  AddBonusGameKind<BasicWheelConfig, BasicWheelBindingModule>(features, GameLoaderType::BasicWheel);
  AddBonusGameKind<BasicWheelConfig, BasicWheelBindingModule, ReelWheelBindingModule>(features,
                                                                                      GameLoaderType::ReelWheel);
  features.AddModule<BasicWheelBindingModule>("basicwheel");
  features.AddModule<ReelWheelBindingModule>("reelwheel");
}

}  // namespace velkor::bonus
