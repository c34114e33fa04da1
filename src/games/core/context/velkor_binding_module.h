#pragma once

#include "framework/context_binding_module.h"
#include "framework/source.h"
#include "games/core/game_config.h"
#include "ui/elements/context_configs.h"

#include <memory>
#include <string>
#include <utility>

namespace velkor::games {

/// What every game's context holds. A kind of game must add an `IGameStateSource` and an `IInitSettingId`, and rebinds
/// what it does differently; see `game_engine.h`.
class VelkorBindingModule final : public ContextBindingModule {
  void OnBind() override;
};

/// The game's document for those that don't know its kind. Also bound as `Source<GameConfig>`.
class GameDocument : public Source<GameConfig> {
 public:
  /// With its sub-configurations. False when it can't be loaded.
  virtual Task<bool> CoLoad(ui::ContextConfigs& configs, std::string configId) = 0;
};

/// Binds the document as `Source<TConfig>` and as `GameDocument`.
template <class TConfig>
class GameDocumentBindings final : public ContextBindingModule {
  class Document final : public GameDocument {
   public:
    INJECT(Document(Source<TConfig>& typed)) : typed_(typed) {}

    bool IsSet() const override { return typed_.IsSet(); }
    std::shared_ptr<const GameConfig> Share() const override { return typed_.Share(); }
    Task<bool> CoLoad(ui::ContextConfigs& configs, std::string configId) override {
      co_return co_await configs.CoLoad<TConfig>(std::move(configId), typed_);
    }

   private:
    Source<TConfig>& typed_;
  };

  void OnBind() override {
    Bind<Source<TConfig>>().template Bind<ISource<TConfig>>().template To<Source<TConfig>>();
    Bind<GameDocument>()
        .template Bind<Source<GameConfig>>()
        .template Bind<ISource<GameConfig>>()
        .template To<Document>();
  }
};

}  // namespace velkor::games
