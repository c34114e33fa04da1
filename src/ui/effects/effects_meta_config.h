#pragma once

#include "base/containers/ordered_map.h"
#include "config/asset_data.h"

#include <string>

namespace velkor::ui {

struct EffectItemConfig {
  config::AssetData prefab;
  int poolSize = 0;
  float lifeTime = 0;  // in milliseconds
};

/// The document "EffectsMeta": the pooled effects by name.
struct EffectsMetaConfig {
  OrderedMap<std::string, EffectItemConfig> effectItemConfigs;
};
void Describe(Fields& f, EffectsMetaConfig& c);

}  // namespace velkor::ui
