/*
 * Makes the dice game known to the app: its event names, document type, game kind and bindings.
 * When a game of this kind opens, the binding module supplies the model, view, controller and
 * hooks that play it. The hooks adapt the main view while the game is on screen, and undo their
 * back button when it leaves.
 */
#include "games/casual/dice/dice_feature.h"

#include "config/document_types.h"
#include "framework/feature_registry.h"
#include "games/casual/dice/basic_dice_config.h"
#include "games/casual/dice/basic_dice_controller.h"
#include "games/casual/dice/basic_dice_model.h"
#include "games/casual/dice/basic_dice_view.h"
#include "games/casual/dice/roller_view.h"
#include "games/core/context/game_kinds.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/hud/i_main_view.h"

namespace velkor::casual {

namespace {

/// No menu, and the back button leads home.
class BasicDiceSubViewHooks final : public PremiumGameSubViewHooks {
 public:
  using Dependencies = Uses<GameSubViewHooks::Dependencies, PremiumGameSubViewHooks::Dependencies,
                            sequencer::IActionRouter, ui::IMainView>;

  INJECT(BasicDiceSubViewHooks(Dependencies services)) : PremiumGameSubViewHooks(services), services_(services) {}

  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override {
    using enum ui::MainViewHudItemType;
    // Items other than the two menu ones are decided by GameSubViewHooks directly, not by the
    // premium hooks in between.
    return type != MAINMENU && type != MAINMENUBUTTON && GameSubViewHooks::IsMainViewHudItemVisible(type);
  }
  void OnViewWillAppear() override {
    PremiumGameSubViewHooks::OnViewWillAppear();
    services_.Get<ui::IMainView>().SetBackButtonOverride(
        [this] { services_.Get<sequencer::IActionRouter>().StartAction(sequencer::EventActionPreset::Home); });
  }
  // The override's callback uses these hooks, so it must not stay on the main view after the game
  // has left.
  void OnViewWillDisappear() override { services_.Get<ui::IMainView>().CancelBackButtonOverride(); }

 private:
  Dependencies services_;
};

class BasicDiceBindingModule final : public ContextBindingModule {
  void OnBind() override {
    Bind<games::BasicDiceApiController>().ToSelf();
    // One binding serves both types: the state loaded through the interface has to be the one that
    // the view and controller read.
    Bind<games::IGameStateSource>().Bind<BasicDiceModel>().To<BasicDiceModel>();
    Rebind<games::IGameEngineView>().Bind<BasicDiceView>().To<BasicDiceView>();
    // The controller also stands in for the entry and exit, the logger and the premium controller,
    // so that one class handles them for this game.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<games::IBILogger>()
        .Bind<PremiumGameController>()
        .To<BasicDiceController>();
    Rebind<games::GameSubViewHooks>().To<BasicDiceSubViewHooks>();
  }
};

}  // namespace

void AddDice(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicDiceEvent>();
  // The dice module is listed after the premium bindings because it rebinds some types, and a
  // rebind has to come after the binding that it replaces.
  features.Table<games::GameKinds>().Add<BasicDiceConfig, PremiumGameBindings, BasicDiceBindingModule>(
      games::GameLoaderType::BasicDice);
  features.Table<config::DocumentTypes>().AddAction<BasicDiceConfig>("Game", "BasicDice");
  features.AddModule<BasicDiceBindingModule>("basicdice");
  features.AddComponent<SpriteAtlas>("SpriteAtlas");
}

}  // namespace velkor::casual
