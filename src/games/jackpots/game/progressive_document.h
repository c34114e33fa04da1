#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/forward.h"
#include "games/jackpots/game/progressive_game_config.h"

#include <memory>
#include <optional>
#include <string>

namespace velkor::jackpots {

/// Loads a game's jackpot document with the game's state, and adds its views, sequences and scripts to the game.
class ProgressiveDocument {
 public:
  using Dependencies = Uses<ui::ConfigurableViewBuilder, ui::ContextConfigs, ISource<sequencer::EventAction>,
                            sequencer::EventSequenceLibraries, games::GameSignals, config::IYendraConfigLoader,
                            sequencer::LuaScripts*, games::ServerGameId, config::YendraActiveCache>;

  INJECT(ProgressiveDocument(Dependencies services, const ProgressivesMetaModel& meta, CoroutineRunner& runner));

  /// Null for a game without jackpots, and before the game's state has loaded.
  const std::shared_ptr<const ProgressiveGameConfig>& Get() const { return config_; }
  std::optional<std::string> GetProgressiveGameId() const;
  const sequencer::InitSettingConfig* FindInitSetting() const;

 private:
  Task<> CoLoad();
  Task<> CoReload();
  Task<> CoFetch();
  Task<> CoBuildScreens();

  Dependencies services_;
  const ProgressivesMetaModel& meta_;
  std::string configId_;
  std::shared_ptr<const ProgressiveGameConfig> config_;
  bool isRequested_ = false;
  Subscription loading_, reloading_, building_;
  TaskScope tasks_;
};

}  // namespace velkor::jackpots
