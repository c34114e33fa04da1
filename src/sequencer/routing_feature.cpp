/*
 * Connects action routing to the program: bindings for the router and its responders, names and
 * document types for the configuration, and a sequence action that starts a configured routing
 * action. That action goes from its parameters through the preset loader, gets its context from
 * the current action, and is then handed to the router. The current action is shared through an
 * `ISource<EventAction>`, which starts with a root action.
 */
#include "sequencer/routing_feature.h"

#include "analytics/events/event_action_context.h"
#include "base/log/log.h"
#include "config/document_types.h"
#include "config/known_names.h"
#include "framework/event_manager.h"
#include "framework/feature_registry.h"
#include "framework/source.h"
#include "sequencer/campaigns/tessivar_view_state_model.h"
#include "sequencer/playback/action_map.h"
#include "sequencer/playback/common_actions.h"
#include "sequencer/routing/action_router.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {
namespace {

class DummySystem final : public IActionResponder {
 public:
  TaskHandle StartAction(const EventAction&) override {
    Logger::Get("DEFAULT").Info("Do Nothing Action.");
    return {};
  }
};

class PreviousSystem final : public IActionResponder {
 public:
  // Keeps the source and not its value, so that `StartAction` passes on the action that is current
  // at the time of the call.
  INJECT(PreviousSystem(IActionRouter& router, const ISource<EventAction>& current))
      : router_(router), current_(current) {}

  TaskHandle StartAction(const EventAction& action) override {
    router_.GoToPrevious(action.isReroute, current_.Get());
    return {};
  }

 private:
  IActionRouter& router_;
  const ISource<EventAction>& current_;
};

enum class GameAction : int32_t { ReduceBet };
ENUM_NAMES(GameAction, ReduceBet)

class GameActionsSystem final : public IActionResponder {
 public:
  INJECT(GameActionsSystem(EventManager& events, Named<Logger, "ACTIONROUTER"> log)) : events_(events), log_(log) {}

  TaskHandle StartAction(const EventAction& action) override {
    const auto gameAction = ParseEnum<GameAction>(action.systemType);
    // Text that names no `GameAction` ends here, before any signal is raised; "ReduceBet" goes on
    // to dispatch `reduceBetSignal`.
    if (!gameAction) throw std::invalid_argument(fmt::format("'{}' is not a GameAction.", action.systemType));
    if (*gameAction == GameAction::ReduceBet) {
      events_.reduceBetSignal.Dispatch();
    } else {
      log_.Error("No GameAction exists for {}. Returning null.", action.systemType);
    }
    return {};
  }

 private:
  EventManager& events_;
  Logger& log_;
};

struct ActionRouterParams {
  EventActionConfig eventAction;
};
void Describe(Fields& f, ActionRouterParams& p) { f("EventAction", p.eventAction); }

void StartConfiguredAction(const ActionRouterParams& p, IActionRouter& router, const PresetEventActionLoader& presets,
                           const ISource<EventAction>& current) {
  // A separate copy: the context and flag set below belong to this start alone and leave the
  // configured parameters as they were.
  EventAction action = presets.CreateEventAction(p.eventAction);
  // Read before the router is called, so the context carries the logging name of the action that
  // leads to this one, not of the new one.
  action.triggeringContext = std::make_shared<analytics::EventActionContext>(current.Get().GetLoggingName());
  // Tested on the resolved action, since the config may name a preset instead of spelling out its
  // system.
  if (action.system == EventActionSystem::Tessivar) {
    action.isUnasked = TessivarViewStateModel::TriggersUnasked(current.Get());
  }
  // Nothing is awaited here: the sequence goes on without regard to how long the started action
  // takes.
  router.StartAction(action);
}

class RoutingBindings final : public ContextBindingModule {
  void OnBind() override {
    using enum EventActionSystem;
    Bind<GameManifestModel>().ToSelf().CrossContext();
    Bind<PresetEventActionLoader>().ToSelf().CrossContext();
    Bind<ActionStartedSignal>().ToSelf().CrossContext();
    Bind<IActionRouter>().To<ActionRouter>().PerContext();
    // The responders share one interface and differ by the `EventActionSystem` value they are
    // bound to.
    Bind<IActionResponder>().To<DummySystem>().ToName(None).CrossContext();
    // Bound per context like the router, to which it holds a reference.
    Bind<IActionResponder>().To<PreviousSystem>().ToName(Previous).PerContext();
    Bind<IActionResponder>().To<GameActionsSystem>().ToName(GameActions).CrossContext();

    auto root = std::make_unique<Source<EventAction>>();
    // Set before the source is bound, so that the first reader, such as `StartConfiguredAction`,
    // already finds an action there.
    root->Set(EventAction(Root, "", "Root"));
    Bind<ISource<EventAction>>().To(std::move(root)).CrossContext();
  }
};

}  // namespace

void AddRouting(FeatureRegistry& features) {
  features.AddRootModule<RoutingBindings>();
  features.Table<config::KnownNames>().Add<GameAction>("GameActions action");
  features.Table<config::KnownNames>().Add<EventActionPreset>("used preset");
  features.AddLoadable<PresetEventActionLoader>();
  features.AddLoadable<GameManifestModel>();
  // Only noted in the table here; `SharedSequencerBindings::OnPostBind` copies the table's entries
  // into the shared action map.
  features.Table<CommonActions>().Add(
      [](EventSequencerActionMap& actions) { actions.AddInstant("ActionRouter", &StartConfiguredAction); });

  auto& documents = features.Table<config::DocumentTypes>();
  documents.Add<EventActionPresetConfigs>("EventActionPresets");
  documents.Add<GameManifest>("GameManifest");
}

}  // namespace velkor::sequencer
