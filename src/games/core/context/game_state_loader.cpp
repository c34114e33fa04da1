/*
 * Loads the state, then the inventory, then the components and the extra sequence documents side
 * by side. It runs again after a sub-game, so documents that the context already holds are
 * skipped.
 */
#include "games/core/context/game_state_loader.h"

#include "base/log/log.h"
#include "config/config_loader.h"
#include "games/core/context/game_signals.h"
#include "games/core/game_state.h"
#include "sequencer/ombr_config.h"
#include "sequencer/routing/event_action.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/ombrant_meta.h"

namespace velkor::games {

Task<bool> GameStateLoader::CoLoad() {
  if (!co_await services_.Get<IGameStateSource>().CoLoadState()) co_return false;
  // Set before the signals go out, so that `HasLoaded` is already true for their listeners. It is
  // not reset when a later load fails.
  hasLoaded_ = true;

  auto& signals = services_.Get<GameSignals>();
  co_await signals.loadInventorySignal.Dispatch();
  // Only started here and awaited at the end, so that the listeners work while the extra documents
  // load.
  const TaskHandle components = signals.loadComponentsSignal.Dispatch();
  const std::string& actionId = services_.Get<ISource<sequencer::EventAction>>().Get().actionId;
  const std::vector<std::string> extraIds = services_.Get<ui::OmbrantMeta>().GetOmbrantConfigs(actionId);
  if (!extraIds.empty()) co_await services_.Get<config::IYendraConfigLoader>().BatchLoadConfigs(extraIds);
  for (const std::string& id : extraIds) co_await CoLoadExtraSequences(id);
  co_await components;
  co_return true;
}

Task<> GameStateLoader::CoLoadExtraSequences(std::string configId) {
  ui::SubConfigs& loaded = services_.Get<ui::ContextConfigs>().GetSubConfigs();
  if (loaded.Contains(configId)) co_return;
  const auto extra =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<sequencer::OmbrantConfig>(configId);
  // Checked again after the wait, since another task may have added the document meanwhile and its
  // sequences would be registered twice.
  if (!extra || extra->eventSequences.IsEmpty() || loaded.Contains(configId)) co_return;
  services_.Get<Named<Logger, "OMBRANT">>().Info(configId);
  loaded.Add(configId, extra);
  services_.Get<sequencer::EventSequenceLibraries>().AddEventSequenceLibrary({extra, &extra->eventSequences},
                                                                             sequencer::EventSequenceSource::Events);
}

}  // namespace velkor::games
