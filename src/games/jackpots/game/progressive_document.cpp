/*
 * Fetches the game's jackpot document and registers it, its event sequences and its Lua scripts
 * with the game. The game's signals drive it: one loads the document, a later one builds its
 * screens, and a cheat can fetch it again. Loading and reloading meet in CoFetch, and the config
 * id found by the first load is reused by the second. Until a fetch succeeds, the document is
 * null, which the controller takes as a game without jackpots.
 */
#include "games/jackpots/game/progressive_document.h"

#include "config/documents/yendra_active_cache.h"
#include "config/documents/yendra_config_loader.h"
#include "games/core/context/game_signals.h"
#include "games/core/server_game_id.h"
#include "games/jackpots/pools/progressives_meta_model.h"
#include "sequencer/lua/lua_scripts.h"
#include "sequencer/playback/event_sequencer.h"
#include "ui/elements/cheat_system.h"
#include "ui/elements/context_configs.h"
#include "ui/elements/views/configurable_view_builder.h"

namespace velkor::jackpots {

ProgressiveDocument::ProgressiveDocument(Dependencies services, const ProgressivesMetaModel& meta,
                                         CoroutineRunner& runner)
    : services_(services), meta_(meta), tasks_(runner) {
  auto& signals = services.Get<games::GameSignals>();
  // The task is returned to the signal here and for the screens, but not for the reload.
  loading_ = signals.loadComponentsSignal.AddListener([this] { return tasks_.Start(CoLoad()); });
  building_ = signals.buildScreensSignal.AddListener([this] { return tasks_.Start(CoBuildScreens()); });
  if (auto* cheats = ui::CheatSystem::Find(services))
    reloading_ = cheats->ReloadSignal().AddListener([this] { tasks_.Start(CoReload()); });
}

std::optional<std::string> ProgressiveDocument::GetProgressiveGameId() const {
  return meta_.GetProgressiveIdForVelkorGame(services_.Get<games::ServerGameId>().Get());
}

Task<> ProgressiveDocument::CoLoad() {
  const std::optional<std::string> gameId = GetProgressiveGameId();
  // The flag is set even when the game has no jackpot id, so a repeated signal ends here at once.
  if (std::exchange(isRequested_, true) || !gameId) co_return;
  configId_ = meta_.GetProgressiveGameYendraConfigId(*gameId, services_.Get<ISource<sequencer::EventAction>>().Get());
  if (!configId_.empty()) co_await CoFetch();
}

/// Views that were built stay; a failed fetch keeps the old document.
Task<> ProgressiveDocument::CoReload() {
  if (!config_) co_return;
  // Cleared first, so that the fetch doesn't find the cached copy again.
  services_.Get<config::YendraActiveCache>().Clear(configId_);
  co_await CoFetch();
}

Task<> ProgressiveDocument::CoFetch() {
  const auto config =
      co_await services_.Get<config::IYendraConfigLoader>().GetYendraConfig<ProgressiveGameConfig>(configId_);
  // Leaves before anything is registered or replaced.
  if (!config) co_return;
  auto& configs = services_.Get<ui::ContextConfigs>();
  auto& libraries = services_.Get<sequencer::EventSequenceLibraries>();
  // The old pointer keeps the previous document alive until the configs and libraries have
  // switched over.
  if (const auto old = std::exchange(config_, config)) {
    configs.ReplaceConfig(old, config);
    // Must name the same document and sequences that were added below at the previous fetch;
    // otherwise the old library would stay beside the new one.
    libraries.RemoveEventSequenceLibrary({old, &old->eventSequences});
  } else {
    configs.AddConfig(config);
  }
  libraries.AddEventSequenceLibrary({config, &config->eventSequences}, sequencer::EventSequenceSource::Events);
  // Awaited, so loading isn't over before the scripts are in.
  co_await sequencer::CoLoadLuaScripts(services_, configId_, config->luaScriptIds);
}

const sequencer::InitSettingConfig* ProgressiveDocument::FindInitSetting() const {
  return config_ ? config_->initSettings.Find(config_->defaultInitSettingId) : nullptr;
}

Task<> ProgressiveDocument::CoBuildScreens() {
  // A game without a document or a default setting gets no jackpot screens.
  if (const sequencer::InitSettingConfig* setting = FindInitSetting()) {
    co_await services_.Get<ui::ConfigurableViewBuilder>().CoBuild(ui::GetScreenViews(config_->screens, *setting));
  }
}

}  // namespace velkor::jackpots
