#pragma once

#include "games/forward.h"
#include "ui/elements/context_configs.h"

#include <memory>
#include <string>

namespace velkor::games {

/// Loads what a game's document refers to, so that all bundles are known before it is built: child elements,
/// transitions, its bonus games, and the parts of a combined bonus game.
class VelkorSubConfigsLoader final : public ui::SubConfigsLoader {
 public:
  INJECT(VelkorSubConfigsLoader(config::IYendraConfigLoader& loader, const sequencer::GameManifestModel& games,
                                FeatureRegistry& features, Named<Logger, "OMBRANT"> log))
      : SubConfigsLoader(loader), games_(games), features_(features), log_(log) {}

  Task<> CoLoadSubConfigs(std::string configId, std::shared_ptr<const sequencer::OmbrConfig> config,
                          ui::SubConfigs& loaded) override;

 private:
  /// Null when it is in `loaded` already, or can't be loaded.
  Task<std::shared_ptr<const GameConfig>> CoLoadGame(std::string systemType, std::string configId,
                                                     ui::SubConfigs& loaded);

  const sequencer::GameManifestModel& games_;
  FeatureRegistry& features_;
  Logger& log_;
};

}  // namespace velkor::games
