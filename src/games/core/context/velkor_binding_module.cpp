/*
 * Binds the services that the games' contexts share, with small defaults for the intro and outro,
 * the ready check and the opening of sub-games. `GameKinds` adds this module after the document's
 * bindings and before the kind's own modules, which is why those can rebind what is set here.
 */
#include "games/core/context/velkor_binding_module.h"

#include "framework/config_manager.h"
#include "games/core/context/game_initializer.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/game_state_loader.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "games/core/context/sub_game_loader.h"
#include "games/core/context/velkor_sub_configs_loader.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_engine.h"
#include "games/core/game_reloader.h"
#include "games/core/game_root_view.h"
#include "games/core/game_transfer_resolver.h"
#include "games/core/server_game_id.h"
#include "games/core/win_celebration_resolver.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_responder.h"
#include "sequencer/routing/reroute_transfer.h"
#include "ui/navigation/transitions.h"

namespace velkor::games {

namespace {

/// For games without a controller of their own.
class DefaultEntryExitController final : public IGameEntryExitController {
 public:
  INJECT(DefaultEntryExitController(sequencer::IEventExecutor& events)) : events_(events) {}

  Task<> CoIntro() override { co_await events_.DoEvent(GameEvent::Intro); }
  Task<> CoOutro() override { co_await events_.DoEvent(GameEvent::Outro); }

 private:
  sequencer::IEventExecutor& events_;
};

/// A game's events do nothing until its document and its state are there.
class VelkorReadyVerifier final : public sequencer::IReadyVerifier {
 public:
  INJECT(VelkorReadyVerifier(const GameDocument& document, Lazy<GameStateLoader> state))
      : document_(document), state_(state) {}

  // The document is tested first, so the lazily held loader isn't touched until there is a
  // document.
  bool IsReady() const override { return document_.IsSet() && state_->HasLoaded(); }

 private:
  const GameDocument& document_;
  Lazy<GameStateLoader> state_;
};

/// Opens a game within this one.
class AdditiveGameEngineSystem final : public sequencer::IActionResponder {
 public:
  INJECT(AdditiveGameEngineSystem(SubGameLoader& loader)) : loader_(loader) {}

  TaskHandle StartAction(const sequencer::EventAction& action) override {
    // The handle is dropped and an empty one returned, so the sequence that triggered the action
    // doesn't wait for the sub-game to open.
    loader_.LoadSubGame(action);
    return {};
  }

 private:
  SubGameLoader& loader_;
};

}  // namespace

void VelkorBindingModule::OnBind() {
  Bind<GameSignals>().ToSelf();
  Bind<GameStateLoader>().ToSelf();
  Bind<GameInitializer>().ToSelf();
  Bind<GameRootView>().ToSelf();
  Bind<ServerGameId>().ToSelf();
  Bind<WinCelebrationResolver>().ToSelf();
  Bind<GameReloader>().ToSelf();
  Rebind<sequencer::IReadyVerifier>().To<VelkorReadyVerifier>();
  Rebind<ui::SubConfigsLoader>().To<VelkorSubConfigsLoader>();
  // Bound under both types, so that the map which `CoLoadConfig` sets through `ui::Transitions`
  // reaches users of the interface.
  Bind<ui::ITransitions>().Bind<ui::Transitions>().To<ui::Transitions>();
  // Without this binding `AddCheats` finds no resolver and returns at once.
  if (GetInstance<ConfigManager>().Config().hasCheats) Bind<GameCheatResolver>().ToSelf();

  Bind<GameTransferResolver>().ToSelf();
  Bind<SubGameLoader>().ToSelf();
  // The name keeps this responder apart from those of other action systems.
  Bind<sequencer::IActionResponder>().To<AdditiveGameEngineSystem>().ToName(sequencer::EventActionSystem::AdditiveGame);

  Bind<IGameEngineView>().ToSelf();
  Bind<IGameEntryExitController>().To<DefaultEntryExitController>();
  Bind<GameSubViewHooks>().ToSelf();
  // `GetRerouteTransfer` asks whichever factory is bound, so a kind of game that hands over to
  // another action must rebind this one.
  Bind<sequencer::IRerouteTransferFactory>().To<sequencer::NeverRerouteTransferFactory>();
}

}  // namespace velkor::games
