#pragma once

#include "base/reflect/fields.h"
#include "config/asset_data.h"
#include "engine/math.h"
#include "engine/scene/anchor_location.h"
#include "ui/effects/accumulator_config.h"

#include <optional>
#include <string>
#include <vector>

namespace velkor::ui {

struct HudItemConfig {
  std::string id;
  config::AssetData prefab;
  AnchorLocation anchor{};
  Vector3 hidingPosition, showingPosition, visiblePosition;  // offsets from the anchor
  std::string parent;                                        // the id of the item that this one belongs to
};
void Describe(Fields& f, HudItemConfig& c);

/// The document "HudMeta".
struct HudMetaConfig {
  std::vector<HudItemConfig> hudItemConfigs, hudItemConfigsPortrait;
  std::optional<AccumulatorConfig> loyaltyAccumulator;
};
void Describe(Fields& f, HudMetaConfig& c);

}  // namespace velkor::ui
