#pragma once

#include "base/color.h"
#include "base/reflect/fields.h"
#include "config/asset_data.h"

#include <optional>

namespace velkor::ui {

/// The art and colours of a meter that fills during play.
struct AccumulatorConfig {
  config::AssetData accumulatorPrefab, roundelPrefab, meterEffectPrefab;
  config::AssetData iconFilledPrefab, iconEmptyPrefab, iconBurstPrefab, burstPrefab, dooberPrefab;
  std::optional<Color> barFillColor, meterFillColor;
};
void Describe(Fields& f, AccumulatorConfig& c);

}  // namespace velkor::ui
