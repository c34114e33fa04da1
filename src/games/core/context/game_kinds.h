#pragma once

#include "base/async/task.h"
#include "base/reflect/enum_names.h"
#include "config/config_loader.h"
#include "framework/context.h"
#include "games/core/context/velkor_binding_module.h"

#include <concepts>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <typeindex>
#include <utility>
#include <vector>

namespace velkor::games {

/// The kinds of game. An action names one as its `systemType`.
enum class GameLoaderType {
  BasicSlots,
  LocalSlots,
  WaysSlots,
  BasicPicker,
  BasicWheel,
  BasicDice,
  BasicGacha,
  InteractivePicker,
  ReelWheel,
  MultiContextBonusGame,
  BasicReel,
  CasualGame,
  Crumbleton,
  Glyphwell
};
ENUM_NAMES(GameLoaderType, BasicSlots, LocalSlots, WaysSlots, BasicPicker, BasicWheel, BasicDice, BasicGacha,
           InteractivePicker, ReelWheel, MultiContextBonusGame, BasicReel, CasualGame, Crumbleton, Glyphwell)

/// The document record and the binding modules of each kind of game. A table of `FeatureRegistry`:
///
///   auto& kinds = features.Table<games::GameKinds>();
///   kinds.Add<BasicDiceConfig, BasicDiceBindingModule>(GameLoaderType::BasicDice);
///   kinds.Extend<JackpotBindings>(GameLoaderType::BasicSlots);
class GameKinds {
 public:
  using AddModules = void (*)(Context& game);
  using ConfigTask = Task<std::shared_ptr<const GameConfig>>;

  struct Kind {
    ConfigTask (*getConfig)(config::IYendraConfigLoader& loader, std::string configId) = nullptr;
    AddModules addModules = nullptr;
    std::vector<std::type_index> modules;  // that it adds; an action may name them too
    std::vector<AddModules> extensions;
  };

  template <std::derived_from<GameConfig> TConfig, class... Modules>
  void Add(GameLoaderType type) {
    kinds_[type].getConfig = &CoGetConfig<TConfig>;
    kinds_[type].modules = {typeid(Modules)...};
    kinds_[type].addModules = [](Context& game) {
      game.AddModule<GameDocumentBindings<TConfig>>();
      game.AddModule<VelkorBindingModule>();
      (game.AddModule<Modules>(), ...);
    };
  }

  /// A module of another feature. It binds after the kind's own, and before those that the action names.
  template <class Module>
  void Extend(GameLoaderType type) {
    kinds_[type].extensions.push_back([](Context& game) { game.AddModule<Module>(); });
  }

  /// Null for an unknown name, and for a kind that no feature has added.
  const Kind* Find(std::string_view systemType) const {
    const auto type = ParseEnum<GameLoaderType>(systemType);
    const auto kind = type ? kinds_.find(*type) : kinds_.end();
    return kind != kinds_.end() && kind->second.addModules ? &kind->second : nullptr;
  }

 private:
  template <class TConfig>
  static ConfigTask CoGetConfig(config::IYendraConfigLoader& loader, std::string configId) {
    co_return co_await loader.GetYendraConfig<TConfig>(std::move(configId));
  }

  std::map<GameLoaderType, Kind> kinds_;
};

}  // namespace velkor::games
