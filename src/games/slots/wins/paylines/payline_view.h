#pragma once

#include "base/ref_counted.h"
#include "engine/draw/material.h"
#include "engine/templates/templates.h"
#include "games/slots/wins/paylines/i_payline_view.h"

#include <map>
#include <span>

namespace velkor::slots {

/// What the lines of a slot share, loaded once. Assets that can't be loaded are null.
struct PaylineAssets {
  Shared<Material> defaultMaterial;
  std::map<config::AssetData, Shared<Material>> materials;
  std::map<config::AssetData, Shared<Template>> decorations;
};

/// A payline drawn as one polyline, with its style's width, colour, rounded corners and decorations.
class PaylineView final : public IPaylineView {
 public:
  /// `cells` are the positions of the line's cells. Throws a `ConfigException` for a decoration that doesn't fit.
  PaylineView(CoroutineRunner& runner, WinViews& views, GameObject& object, const PaylineConfig& line,
              std::span<const Vector3> cells, const PaylinesConfig& paylines, const PaylineAssets& assets);
};

}  // namespace velkor::slots
