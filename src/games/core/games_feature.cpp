/*
 * Registers what all kinds of game share: cross-context signals and cheats, the responder that
 * opens games, event and action names, and the standard modules. `AddGames` fills the registry's
 * tables; the bindings take effect later, when a context is set up with the modules. It also adds
 * a describer that reports the open bonus game to analytics.
 */
#include "games/core/games_feature.h"

#include "analytics/events/bi_event_details.h"
#include "config/known_names.h"
#include "framework/context_binding_module.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "games/core/context/game_engine_sub_view_adapter.h"
#include "games/core/context/game_kinds.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/sub_view_game_engine_system.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_engine.h"
#include "platform/sharing/screen_describers.h"
#include "sequencer/playback/event_names.h"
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

/// Actions may name a kind's standard module, which the game has by then.
class StandardGameModule final : public ContextBindingModule {
  void OnBind() override {}
};

void DescribeBonusGame(const ui::ISubViewController& screen, analytics::AWSBIEventDetails& details) {
  // Other screens are left alone, as is a game screen that has no context to read the action from.
  if (!dynamic_cast<const GameEngineSubViewAdapter*>(&screen) || !screen.GetContext()) return;
  using enum GameLoaderType;
  const sequencer::EventAction& action = screen.GetContext()->Get<ISource<sequencer::EventAction>>().Get();
  const auto kind = ParseEnum<GameLoaderType>(action.systemType);
  // For the other kinds `bonusGameName` keeps the value it had.
  if (kind == BasicPicker || kind == BasicWheel || kind == BasicReel || kind == BasicDice || kind == BasicGacha) {
    details.bonusGameName = action.actionId;
  }
}

}  // namespace

void AddGames(FeatureRegistry& features) {
  features.AddRootModule<SharedGameBindings>();
  // Makes Intro, Outro, Pause and Resume known as names of sequences.
  features.Table<sequencer::EventNames>().Add<GameEvent>();
  features.Table<config::KnownNames>().Add<GameLoaderType>("Game action");
  // Both sorts of action take their kind from the same enum, so its names are entered once for
  // each.
  features.Table<config::KnownNames>().Add<GameLoaderType>("AdditiveGame action");
  for (const char* name : {"velkorbasicdice", "velkorbasicgacha", "velkorbasicpicker", "velkorbasicreel",
                           "velkorbasicslots", "velkorbasicwheel", "velkormulticontextbonusgame"}) {
    // `VelkorContextView::Create` throws for an unknown module, so these names have to be
    // registered even though the module binds nothing.
    features.AddModule<StandardGameModule>(name);
  }
  features.Table<platform::ScreenDescribers>().games.push_back(&DescribeBonusGame);
}

}  // namespace velkor::games
