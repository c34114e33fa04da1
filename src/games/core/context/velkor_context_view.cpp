/*
 * Runs one game's life cycle on top of its context. `Create` makes the context and adds its
 * modules; after the context is started, the order is `CoLoadConfig`, `CoLoadState`, then either
 * `CoHandleReroute` or `CoBuild`, `CoInit` and the intro. The steps share no data directly but
 * find it in the context. A missing document, state or view preparation throws, while views that
 * fail to build are only logged.
 */
#include "games/core/context/velkor_context_view.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "config/configs_map.h"
#include "engine/scene/game_object.h"
#include "framework/context_view.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_initializer.h"
#include "games/core/context/game_kinds.h"
#include "games/core/context/game_signals.h"
#include "games/core/context/game_state_loader.h"
#include "games/core/game_cheat_resolver.h"
#include "games/core/game_engine.h"
#include "sequencer/routing/resolve_presets.h"
#include "ui/elements/button_actions_initializer.h"
#include "ui/elements/configured_contexts.h"
#include "ui/elements/context_builder.h"
#include "ui/elements/initialized_signal.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::games {

namespace {

const sequencer::EventAction& ActionOf(Context& game) { return game.Get<ISource<sequencer::EventAction>>().Get(); }
Logger& LogOf(Context& game) { return game.Get<Logger>("OMBRANT"); }

}  // namespace

VelkorContextView& VelkorContextView::Create(Uses<ui::ConfiguredContexts, FeatureRegistry> services,
                                             const sequencer::EventAction& action, GameObject& parent) {
  const GameKinds::Kind* kind = services.Get<FeatureRegistry>().Table<GameKinds>().Find(action.systemType);
  // Thrown before anything is created, so there is nothing to clean up. A kind that is listed in
  // the enum but that no feature has added ends here too.
  if (!kind) throw ConfigException(fmt::format("There is no kind of game '{}'.", action.systemType));

  auto& contexts = services.Get<ui::ConfiguredContexts>();
  ContextView& view = contexts.Create("GameContext", &parent, ui::ViewPlacement::Anchored, action);
  try {
    kind->addModules(view.GetContext());
    for (const GameKinds::AddModules extend : kind->extensions) extend(view.GetContext());
    // Modules named by the action come last, after the kind's own and the extensions, so they have
    // the final say. The kind's list goes along because an action may name a module that is
    // already added.
    contexts.AddNamedModules(view.GetContext(), action.bindingModules, kind->modules);
  } catch (...) {
    view.Object().Destroy();
    throw;
  }
  // Sits on the same object as the `ContextView`, which is how `GetContext` finds it.
  return view.Object().AddComponent<VelkorContextView>();
}

Context& VelkorContextView::GetContext() const { return GetComponent<ContextView>()->GetContext(); }

Task<> VelkorContextView::CoLoadConfig() {
  Context& game = GetContext();
  auto& document = game.Get<GameDocument>();
  if (!co_await document.CoLoad(game.Get<ui::ContextConfigs>(), ActionOf(game).actionId)) {
    throw ConfigException(fmt::format("Could not load the document of the game '{}'.", ActionOf(game).actionId));
  }
  // A copy, because the shared document is const and the presets are resolved in place.
  std::vector<ui::TransitionMapConfig> transitions = document.Get().transitions;
  std::vector<sequencer::EventActionConfig*> patterns;
  // These pointers lead into `transitions`, so the vector must not grow or be moved until the
  // resolving has ended.
  for (ui::TransitionMapConfig& transition : transitions) patterns.push_back(&transition.next);
  co_await sequencer::CoResolvePresets(game.Get<config::ConfigsMap>(), std::move(patterns));
  game.Get<ui::Transitions>().SetTransitions(std::move(transitions));
}

Task<> VelkorContextView::CoLoadState() {
  Context& game = GetContext();
  // A plain false becomes an exception here, so that callers handle a failed state like any other
  // failure to open.
  if (co_await game.Get<GameStateLoader>().CoLoad()) co_return;
  throw UnexpectedResponseException(fmt::format("Could not load the state of the game '{}'.", ActionOf(game).actionId));
}

sequencer::RerouteTransfer VelkorContextView::GetRerouteTransfer() const {
  return GetContext().Get<sequencer::IRerouteTransferFactory>().GetRerouteTransfer();
}

Task<> VelkorContextView::CoHandleReroute() {
  co_await GetContext().Get<GameSignals>().bonusGameRerouteHandleSignal.Dispatch();
}

Task<> VelkorContextView::CoBuild() {
  Context& game = GetContext();
  if (auto* analytics = game.TryGet<IBILogger>()) analytics->LogStart(ActionOf(game));
  // Unlike the preloadable views below, this step is required, and its failure ends the opening.
  if (!co_await game.Get<ui::ContextBuilder>().CoPrepare()) {
    throw ConfigException(fmt::format("Could not prepare the views of the game '{}'.", ActionOf(game).actionId));
  }
  // A game can be played without some of its decorations.
  const bool isBuilt = co_await game.Get<ui::ConfigurableViewBuilder>().CoBuildPreloadableViews();
  if (isBuilt) {
    AddCheats();
  } else {
    LogOf(game).Error("Error creating preloadable views for Velkor Context.");
    if (game.TryGet<GameCheatResolver>())
      LogOf(game).Error("Error creating preloadable view. Will not create cheat buttons.");
  }
  // Reported for success and failure alike, before the game's own view is built.
  game.Get<ui::InitializedSignal>().Report(isBuilt);
  co_await game.Get<IGameEngineView>().CoBuild();
}

void VelkorContextView::AddCheats() {
  Context& game = GetContext();
  auto* resolver = game.TryGet<GameCheatResolver>();
  if (!resolver) return;
  try {
    Keep(game.Get<ViewSpecificCheats>().Add(ViewSpecificCheat(*resolver, game.Get<GameDocument>().Get().cheats)));
  } catch (const ConfigException& error) {
    LogOf(game).Error(error, "Will not create cheat buttons.");
  }
}

Task<> VelkorContextView::CoInit() {
  Context& game = GetContext();
  // The init setting decides which of the document's screens are built.
  auto screens =
      ui::GetScreenViews(game.Get<GameDocument>().Get().screens, game.Get<GameInitializer>().GetInitSetting());
  if (!co_await game.Get<ui::ConfigurableViewBuilder>().CoBuild(std::move(screens))) {
    LogOf(game).Error("Error creating post state views for the game '{}'.", ActionOf(game).actionId);
  }
  co_await game.Get<GameSignals>().buildScreensSignal.Dispatch();
  // The model is ready before the view, and the view before the buttons and the controller. Model
  // and controller are optional, so a kind of game may bind neither.
  if (auto* model = game.TryGet<IGameEngineModel>()) model->Init();
  co_await game.Get<IGameEngineView>().CoInit();
  game.Get<ui::ButtonActionsInitializer>().Init();

  // Stored before the controller's own `CoInit` is awaited, so that a game destroyed during that
  // wait still has `Destroy` called.
  controller_ = &game.Get<IGameEntryExitController>();
  if (auto* controller = game.TryGet<IGameEngineController>()) co_await controller->CoInit();
}

void VelkorContextView::OnDestroyed() {
  // Null when the game rerouted or failed before `CoInit` got that far; there is then no
  // controller to end.
  if (controller_) controller_->Destroy();
}

Task<> VelkorContextView::CoIntro() {
  // Sent here and not by the controller, so a whole screen, whose hooks call the controller's
  // intro directly, doesn't send it.
  GetContext().Get<GameSignals>().gameStartedSignal.Dispatch();
  co_await GetContext().Get<IGameEntryExitController>().CoIntro();
}

Task<> VelkorContextView::CoOutro() { co_await GetContext().Get<IGameEntryExitController>().CoOutro(); }

}  // namespace velkor::games
