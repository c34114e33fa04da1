#pragma once

#include "framework/context_binding_module.h"
#include "framework/context_view.h"
#include "sequencer/routing/event_action.h"
#include "ui/forward.h"

#include <cstdint>
#include <string>
#include <typeindex>
#include <vector>

namespace velkor::ui {

/// Binding modules that features add to contexts built from documents. A table of `FeatureRegistry`.
class ContextModules {
 public:
  using AddModule = void (*)(Context& context);

  /// To elements, games, lobbies and transitions.
  template <class Module>
  void AddToAllContexts() {
    ofAllContexts.push_back([](Context& context) { context.AddModule<Module>(); });
  }
  template <class Module>
  void AddToElements() {
    ofElements.push_back([](Context& context) { context.AddModule<Module>(); });
  }

  std::vector<AddModule> ofAllContexts, ofElements;
};

/// Where the top-level views of a context go.
enum class ViewPlacement : uint8_t {
  Anchored,  // to one of the nine anchors of the screen; the context has a `ViewContainer`
  Child,     // below the context's own object
};

/// Creates the contexts of everything that is built from a document. For elements use `ElementFactory`; a game or a
/// lobby goes like this:
///
///   ContextView& view = contexts.Create("GameContext", parent, ViewPlacement::Anchored, action);
///   Context& game = view.GetContext();
///   game.AddModule<GameBindings>();
///   contexts.AddNamedModules(game, action.bindingModules);
///   game.Start();
///   if (!co_await game.Get<ContextConfigs>().CoLoad(action.actionId, game.Get<Source<GameConfig>>())) …
///   if (!co_await game.Get<ContextBuilder>().CoBuild(priority)) …
///
/// Such a context has the sequencer and binds: `ContextView`, `InitializedSignal`, `Source<EventAction>` (also as
/// `ISource`), `ISource<InitData>`, `ContextConfigs` (also as `IReadyVerifier`), `SubConfigsLoader`, `ContextBuilder`,
/// `ConfigurableViewBuilder`, `ViewInstantiatorMap`, `ViewPlacer`, `ButtonActionsInitializer`, `ElementEventExecutor`,
/// `RootEventParamsFactory` (also as `ICommonEventParamsFactory`), `CheatSystem` where there are cheats, and an
/// `IContextPostBinder` that does nothing. Later modules may rebind any of them.
class ConfiguredContexts {
 public:
  INJECT(ConfiguredContexts(Context& parent, Scene& scene, FeatureRegistry& features))
      : parent_(parent), scene_(scene), features_(features) {}

  /// An active object with a context that hasn't started. It is a child of the context that injected this.
  ContextView& Create(std::string name, GameObject* parent, ViewPlacement placement, sequencer::EventAction action);
  /// The modules that a document or an action names, each once, except for the classes that the context has already.
  /// Throws a `ConfigException` for an unknown name.
  void AddNamedModules(Context& context, const std::vector<std::string>& names,
                       std::vector<std::type_index> present = {});

 private:
  Context& parent_;
  Scene& scene_;
  FeatureRegistry& features_;
};

}  // namespace velkor::ui
