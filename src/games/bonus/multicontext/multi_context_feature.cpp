/*
 * Registers the combined bonus game as a kind of its own and gives the sequencer two actions that
 * raise an event inside the parts' own contexts. One action aims at targets named in its
 * parameters, the other goes through the stages already presented. Both collect the raised events
 * and finish when the last of them has. The binding module puts the controller behind the game's
 * engine and entry/exit interfaces, and has it add its instantiators when the components load.
 */
#include "games/bonus/multicontext/multi_context_feature.h"

#include "base/text/letter_case.h"
#include "framework/context_view.h"
#include "games/bonus/engine/bonus_game_bindings.h"
#include "games/bonus/multicontext/multi_context_bonus_game_config.h"
#include "games/bonus/multicontext/multi_context_bonus_game_controller.h"
#include "games/core/context/game_signals.h"
#include "games/core/require_view.h"
#include "sequencer/params/action_records.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/playback/event_names.h"
#include "sequencer/playback/local_actions.h"
#include "sequencer/views/view_container_lookup.h"

namespace velkor::bonus {

namespace {

using MultiContextFeatureServices = Uses<BonusGameProgress, sequencer::ICommonEventParamsFactory, BonusGameStateSource,
                                         ISource<MultiContextBonusGameConfig>, sequencer::ViewLookup>;

// What both actions read: the event to raise in a part, and the arguments that travel with it as
// one list parameter.
struct MultiContextBonusGameRecoveryParams {
  std::string eventName;
  std::vector<std::string> args;
};
void Describe(Fields& f, MultiContextBonusGameRecoveryParams& p) { f("EventName", p.eventName)("Args", p.args); }

struct DoEventOnBonusGameContextParams : MultiContextBonusGameRecoveryParams {
  std::vector<sequencer::TargetGameObject> targets;
};
void Describe(Fields& f, DoEventOnBonusGameContextParams& p) {
  // The shared fields are described through the base, so both actions read them under the same
  // names.
  Describe(f, static_cast<MultiContextBonusGameRecoveryParams&>(p));
  f("Targets", p.targets);
}

const std::vector<PartialBonusGameConfig>& PartsOf(Uses<ISource<MultiContextBonusGameConfig>> game) {
  return game.Get<ISource<MultiContextBonusGameConfig>>().Get().partialBonusGames;
}

/// With the combined game's parameters.
TaskHandle RaiseIn(const GameObject& part, Uses<sequencer::ICommonEventParamsFactory> game,
                   const MultiContextBonusGameRecoveryParams& p) {
  // A part must be active and own a context. When neither holds, the message speaks of the
  // inactive object, as that is tested first there.
  const auto* view = part.GetComponent<ContextView>();
  if (!part.IsActive() || !view) {
    throw ConfigException(fmt::format("Cannot Do Event On Context on GameObject '{}' because it is {}.", part.Name(),
                                      part.IsActive() ? "not a Velkor Context View" : "inactive"));
  }
  // The parameters come from the combined game's factory, but the executor below is the part's, so
  // the event is looked up and played in the part's context.
  const auto params = game.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  params->args = std::make_shared<sequencer::ListParam>(p.args);
  return view->GetContext().Get<sequencer::IEventExecutor>().DoEvent(p.eventName, params);
}

/// Whether the part at this path is the first that fits some stage.
bool IsPlayable(Uses<BonusGameStateSource, ISource<MultiContextBonusGameConfig>> game, std::string_view path) {
  const std::vector<PartialBonusGameConfig>& parts = PartsOf(game);
  // A part without a key fits every stage and hides the parts listed after it. With A (no key)
  // before B (key "x"), stage "x" finds A, so B's path isn't playable through that stage.
  return std::ranges::any_of(game.Get<BonusGameStateSource>().Get().Stages(), [&](const BonusGameStateStage& stage) {
    const auto part =
        std::ranges::find_if(parts, [&](const auto& p) { return !p.stageKey || p.stageKey == stage.stageKey; });
    return part != parts.end() && EqualIgnoringCase(part->id, path);
  });
}

// Parameters are taken by value because the coroutine still needs them after its caller's
// arguments are gone.
Task<> CoDoEventOnBonusGameContext(MultiContextFeatureServices game, DoEventOnBonusGameContextParams p) {
  std::vector<TaskHandle> events;
  for (const sequencer::TargetGameObject& target : p.targets) {
    // A target that no stage leads to is skipped before it is resolved, so `RaiseIn` can't throw
    // for it.
    if (IsPlayable(game, target.Path())) events.push_back(RaiseIn(target.Get(), game, p));
  }
  // Waiting comes after the loop, so one part's event doesn't hold back the next one's.
  co_await CoAll(std::move(events));
}

/// Once for each stage that has been played, in the part that played it.
Task<> CoRecover(MultiContextFeatureServices game, MultiContextBonusGameRecoveryParams p) {
  const std::vector<PartialBonusGameConfig>& parts = PartsOf(game);
  std::vector<TaskHandle> events;
  // The current stage itself is left out: with `CurrentStage()` at 2, stages 0 and 1 raise the
  // event. A part that played both gets it twice.
  for (int stage = 0; stage < game.Get<BonusGameProgress>().CurrentStage(); ++stage) {
    const std::string& key = game.Get<BonusGameStateSource>().Get().Stages()[stage].stageKey;
    // The key must match exactly here. A part without one never equals a stage's key, unlike in
    // `IsPlayable`, where it fits any stage.
    const auto part = std::ranges::find_if(parts, [&](const auto& one) { return one.stageKey == key; });
    if (part == parts.end()) {
      throw ConfigException(
          fmt::format("Cannot Do Event On Context on Stage '{}' because it does not match a PartialBonusGames.", key));
    }
    events.push_back(RaiseIn(games::RequireView(game.Get<sequencer::ViewLookup>(), part->id), game, p));
  }
  co_await CoAll(std::move(events));
}

// Used for the module's own action map as well as for the table of local actions, so the names
// stay the same in both.
void AddMultiContextActions(sequencer::EventSequencerActionMap& actions) {
  actions.AddCoroutine("DoEventOnBonusGameContext", &CoDoEventOnBonusGameContext);
  actions.AddCoroutine("MultiContextBonusGameRecovery", &CoRecover);
}

class MultiContextBonusGameBindingModule final : public ContextBindingModule {
  void OnBind() override {
    // One binding under three types, so callers that ask for an interface and those that ask for
    // the controller reach the same registration.
    Rebind<games::IGameEntryExitController>()
        .Bind<games::IGameEngineController>()
        .Bind<MultiContextBonusGameController>()
        .To<MultiContextBonusGameController>();
    Rebind<sequencer::SharedViewLookup>()
        .To(std::make_unique<sequencer::SharedViewLookup>(GetInstance<sequencer::SharedViewLookup>()))
        .CrossContext();
  }

  void OnPostBind() override {
    AddMultiContextActions(GetInstance<sequencer::EventSequencerActionMap>());
    // The listener only registers instantiators and has nothing to wait for, hence the empty
    // handle. The controller is fetched when the signal fires, not while the bindings are being
    // made.
    loading_ = GetInstance<games::GameSignals>().loadComponentsSignal.AddListener([this] {
      GetInstance<MultiContextBonusGameController>().AddInstantiators();
      return TaskHandle();
    });
  }

  // Kept with the module because the listener captures `this`.
  Subscription loading_;
};

}  // namespace

void AddMultiContextBonusGames(FeatureRegistry& features) {
  features.Table<sequencer::EventNames>().Add<MultiContextBonusGameEvent>();
  // Ties the configuration type and the binding module to the loader type; the same module is also
  // registered by name below.
  AddBonusGameKind<MultiContextBonusGameConfig, MultiContextBonusGameBindingModule>(
      features, games::GameLoaderType::MultiContextBonusGame);
  features.AddModule<MultiContextBonusGameBindingModule>("multicontextbonusgame");
  features.Table<sequencer::LocalActions>().Add(&AddMultiContextActions);
}

}  // namespace velkor::bonus
