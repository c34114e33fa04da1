#pragma once

#include "config/document_types.h"
#include "framework/context_binding_module.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"

#include <string>

namespace velkor::bonus {

/// The engine, for a stand-alone game. A kind of bonus game adds its `games::IGameEngineController`, also as
/// `games::IGameEntryExitController` and `IBonusGameController`, and its model and view.
class BonusGameBindings final : public ContextBindingModule {
  void OnBind() override;
  void OnPostBind() override;
};

/// Adds a kind of bonus game. `TConfig` derives from `BonusGameConfig`; the modules bind after the engine.
template <class TConfig, class... Modules>
void AddBonusGameKind(FeatureRegistry& features, games::GameLoaderType type) {
  features.Table<games::GameKinds>().Add<TConfig, BonusGameBindings, Modules...>(type);
  for (const char* system : {"Game", "AdditiveGame"}) {
    features.Table<config::DocumentTypes>().AddAction<TConfig>(system, std::string(EnumName(type)));
  }
}

/// What all kinds of bonus game share.
void AddBonusGameEngine(FeatureRegistry& features);

}  // namespace velkor::bonus
