/*
 * Walks a game's document and gathers the other documents it needs into `loaded`, which the whole
 * walk shares. The base class goes first; a document that isn't a `GameConfig` ends there.
 * Transitions, the manifest's bonus games and the parts of a combined game follow, and only the
 * parts are searched in turn.
 */
#include "games/core/context/velkor_sub_configs_loader.h"

#include "base/log/log.h"
#include "framework/feature_registry.h"
#include "games/core/context/game_kinds.h"
#include "sequencer/routing/game_manifest_model.h"

namespace velkor::games {

Task<> VelkorSubConfigsLoader::CoLoadSubConfigs(std::string configId,
                                                std::shared_ptr<const sequencer::OmbrConfig> config,
                                                ui::SubConfigs& loaded) {
  co_await SubConfigsLoader::CoLoadSubConfigs(configId, config, loaded);
  const auto* game = dynamic_cast<const GameConfig*>(config.get());
  if (!game) co_return;

  for (const std::string& id : ui::GetAllTransitionConfigIds(game->transitions)) co_await CoLoadElement(id, loaded);
  if (const auto item = games_.GetFromConfigId(configId)) {
    for (const sequencer::BonusGameManifestItem& bonus : item->bonusGames) {
      if (bonus.eventAction) co_await CoLoadGame(bonus.eventAction->systemType, bonus.eventAction->actionId, loaded);
    }
  }
  for (const PartialBonusGame& part : game->GetPartialBonusGames()) {
    // Null for a part that is in `loaded` already, so parts that name each other don't recurse
    // forever.
    if (const auto partConfig = co_await CoLoadGame(part.systemType, part.configId, loaded)) {
      co_await CoLoadSubConfigs(part.configId, partConfig, loaded);
    }
  }
}

Task<std::shared_ptr<const GameConfig>> VelkorSubConfigsLoader::CoLoadGame(std::string systemType, std::string configId,
                                                                           ui::SubConfigs& loaded) {
  if (loaded.Contains(configId)) co_return nullptr;
  const GameKinds::Kind* kind = features_.Table<GameKinds>().Find(systemType);
  std::shared_ptr<const GameConfig> config;
  if (kind) config = co_await kind->getConfig(loader_, configId);
  if (!config) {
    // Checked again because the same document may have been added during the wait above. The
    // caller still gets its config then.
    log_.Error("Could not load the document '{}' of a bonus game of the kind '{}'.", configId, systemType);
  } else if (!loaded.Contains(configId)) {
    loaded.Add(configId, config);
  }
  co_return config;
}

}  // namespace velkor::games
