/*
 * Wires the shared part of a bonus game that runs in a context of its own. OnBind declares which
 * class answers for each interface, and OnPostBind then creates the host and fills the context's
 * action map. State, progress and model are bound here once, and the choices, awards, event
 * parameters and flow are built on top of them. The two small classes below adapt the engine to
 * the core game: one picks the init setting from the recorded progress, the other controls the
 * HUD, the view lock and the looping sounds while the game is on screen.
 */
#include "games/bonus/engine/bonus_game_bindings.h"

#include "base/containers/collections.h"
#include "games/bonus/engine/basic_bonus_game_bi_logger.h"
#include "games/bonus/engine/bonus_game_award_calculator.h"
#include "games/bonus/engine/bonus_game_config.h"
#include "games/bonus/engine/bonus_game_event_params_factory.h"
#include "games/bonus/engine/bonus_game_flow.h"
#include "games/bonus/engine/bonus_game_network_delegate.h"
#include "games/bonus/engine/choice_key_map.h"
#include "games/bonus/engine/i_bonus_game_jackpots.h"
#include "games/bonus/engine/stand_alone_bonus_game_host.h"
#include "games/core/bonus_game_bet_model.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/game_sub_view_hooks.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "ui/hud/i_main_view.h"
#include "ui/sound/sound_manager.h"
#include "ui/view_locker_manager.h"

namespace velkor::bonus {

namespace {

// Reads the state and the document anew on each call, so the answer follows the record as it
// stands at that moment. It uses the record's counts and not BonusGameProgress, which moves on as
// rounds are shown.
class BonusGameInitSettingId final : public games::IInitSettingId {
 public:
  INJECT(BonusGameInitSettingId(const ISource<games::GameConfig>& document, const BonusGameStateSource& state))
      : document_(document), state_(state) {}

  std::string Get() const override {
    const BonusGameProgressRecord& record = state_.Get().Record();
    return BonusGameConfig::Of(document_).init.GetInitSettingId(record.stagesPlayed, record.roundsPlayed);
  }

 private:
  const ISource<games::GameConfig>& document_;
  const BonusGameStateSource& state_;
};

/// A bonus game on a screen of its own: the player can't leave it.
class BasicBonusGameSubViewHooks final : public games::GameSubViewHooks {
 public:
  using Dependencies = Uses<GameSubViewHooks::Dependencies, ContextDestroyedSignal, games::GameSignals, ui::IMainView,
                            ui::SoundManager, ui::ViewLockerManager>;

  INJECT(BasicBonusGameSubViewHooks(Dependencies services)) : GameSubViewHooks(services), services_(services) {}

  // These four items stay hidden whatever the base class says; for the others the base class
  // decides, so it can still hide more.
  bool IsMainViewHudItemVisible(ui::MainViewHudItemType type) const override {
    using enum ui::MainViewHudItemType;
    return !Contains(std::array{BACKBUTTON, MAINMENU, MAINMENUBUTTON, STOREBUTTON}, type) &&
           GameSubViewHooks::IsMainViewHudItemVisible(type);
  }

  void OnViewWillAppear() override {
    // The callback captures the sound manager and not these hooks, so it doesn't depend on them
    // when the context is destroyed.
    closing_ = services_.Get<ContextDestroyedSignal>().AddOnce(
        [&sounds = services_.Get<ui::SoundManager>()] { sounds.StopAllLoopingSoundEffects(); });
    // Held from here until OnViewWillDisappear ends it, so the two calls have to come in pairs.
    lock_ = services_.Get<ui::ViewLockerManager>().Lock(ui::LockerResponsible::BonusGameTransition);
  }

  Task<> CoPlayOpeningAnimation() override {
    // Dispatched before the animation is awaited, so that listeners hear of the start while the
    // opening has yet to play.
    services_.Get<games::GameSignals>().gameStartedSignal.Dispatch();
    co_await GameSubViewHooks::CoPlayOpeningAnimation();
  }

  void OnViewWillDisappear() override {
    services_.Get<ui::IMainView>().CancelBackButtonOverride();
    lock_.End();
  }

 private:
  Dependencies services_;
  Subscription lock_, closing_;
};

// The action asks for the controller by its interface, which lets one registration serve each kind
// of bonus game.
void AddBonusGameActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddInstant("AutoPlayRounds", [](IBonusGameController& controller) { controller.AutoPlayAllRounds(); });
}

}  // namespace

void BonusGameBindings::OnBind() {
  Bind<BonusGameStateSource>().To<Source<BasicBonusGameState>>();
  Bind<ISource<games::ReelSpinEvents>>().To<Source<games::ReelSpinEvents>>();
  Bind<games::IGameStateSource>().Bind<BonusGameNetworkDelegate>().To<BonusGameNetworkDelegate>();
  Bind<games::IBetModel>().Bind<games::BonusGameBetModel>().To<games::BonusGameBetModel>();

  Bind<BonusGameProgress>().ToSelf();
  Bind<BonusGameModel>().ToSelf();
  Bind<BonusGameChoices>().ToSelf();
  Bind<ChoiceKeyMap>().ToSelf();
  Bind<BonusGameAwardCalculator>().ToSelf();
  // Code that asks for the common factory gets this one from now on, and so its events carry the
  // bonus game's parameters.
  Rebind<sequencer::ICommonEventParamsFactory>().Bind<BonusGameEventParamsFactory>().To<BonusGameEventParamsFactory>();

  Rebind<sequencer::IRerouteTransferFactory>().Bind<IBonusGameHost>().To<StandAloneBonusGameHost>();
  Bind<BonusGameFlow>().ToSelf();
  Bind<IBonusGameJackpots>().ToSelf();
  Bind<games::IInitSettingId>().To<BonusGameInitSettingId>();
  Bind<games::IBILogger>().Bind<BasicBonusGameBILogger>().To<BasicBonusGameBILogger>();
  Rebind<games::GameSubViewHooks>().To<BasicBonusGameSubViewHooks>();
}

void BonusGameBindings::OnPostBind() {
  // Asked for just to have it constructed; the returned instance isn't needed here.
  GetInstance<IBonusGameHost>();  // it listens to the game's signals
  AddBonusGameActions(GetInstance<sequencer::EventSequencerActionMap>());
}

void AddBonusGameEngine(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<BasicBonusGameEvent>();
  // This name is no member of BasicBonusGameEvent, so it has to be added as text.
  features.Table<sequencer::EventNames>().Add({"TransitionToBonusGameStarted"});
  features.Table<sequencer::LocalActions>().Add(&AddBonusGameActions);
}

}  // namespace velkor::bonus
