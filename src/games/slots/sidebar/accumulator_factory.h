#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "engine/templates/templates.h"
#include "games/forward.h"
#include "ui/effects/accumulator_config.h"

namespace velkor::slots {

/// Loads an accumulator's art and adds it to the side bar. Without its settings, its own template or its roundel, it
/// adds nothing.
class AccumulatorFactory {
 public:
  INJECT(AccumulatorFactory(config::IAssetBundleLoader& bundles, config::ConfigsMap& configs))
      : bundles_(bundles), configs_(configs) {}

  /// From "LoyaltyAccumulator" of the document "HudMeta".
  Task<> CoCreateLoyaltyAccumulator(GameSidebarController& sidebar);
  Task<> CoCreateFreeSpinAccumulator(GameSidebarController& sidebar, ui::AccumulatorConfig config);

 private:
  /// Null for an asset that isn't named.
  Task<Shared<Template>> CoLoad(config::AssetData asset);

  config::IAssetBundleLoader& bundles_;
  config::ConfigsMap& configs_;
};

}  // namespace velkor::slots
