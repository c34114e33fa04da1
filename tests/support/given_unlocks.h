/*
 * Feeds a real unlockables manager from documents in memory. A map ties the ids "Unlocks" and
 * "Tiers" to the keys "FeaturesUnlock" and "BettingTiers", and the constructor starts the
 * manager's load once all three documents are in place. The other services come from the root
 * context that the caller passes.
 */
#pragma once

#include "base/log/log.h"
#include "config/configs_map.h"
#include "config/yendra_settings.h"
#include "framework/config_manager.h"
#include "framework/context.h"
#include "player/player_progress_manager.h"
#include "player/unlockables_manager.h"
#include "tests/support/given_configs.h"

#include <string_view>

namespace velkor::player {

/// An `UnlockablesManager` that has loaded the given "FeaturesUnlock", and bet tier 4 with a line bet of 250.
struct GivenUnlocks {
  GivenUnlocks(Context& root, std::string_view featuresUnlock)
      : map(configs, root.Get<config::YendraSettings>(), root.Get<CoroutineRunner>(), Logger::Get("YENDRA")),
        manager(root.Get<CoroutineRunner>(), map, root.Get<ConfigManager>(), root.Get<PlayerProgressManager>(),
                Logger::Get("UNLOCK")) {
    // These must be set before `CoLoad` starts, since `GivenConfigs` answers null for an id that
    // it doesn't have.
    configs.documents["ConfigsMap"] =
        Json::Parse(R"({"Configs": [{"ConfigId": "Unlocks", "ConfigKey": "FeaturesUnlock"},
                                                                  {"ConfigId": "Tiers", "ConfigKey": "BettingTiers"}]})");
    configs.documents["Unlocks"] = Json::Parse(featuresUnlock);
    configs.documents["Tiers"] = Json::Parse(R"({"BettingTiers": [{"BettingTier": 4, "LineBetCredits": 250}]})");
    root.Get<CoroutineRunner>().Start(manager.CoLoad());
  }

  // `map` is built with `configs`, and `manager` with `map`, so they must be declared in this
  // order.
  config::GivenConfigs configs;
  config::ConfigsMap map;
  UnlockablesManager manager;
};

}  // namespace velkor::player
