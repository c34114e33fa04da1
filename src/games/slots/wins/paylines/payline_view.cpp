/*
 * Draws a payline with a line renderer on the payline's own object. The constructor does it in one
 * pass: it finds the style, builds the points, chooses material and colour, then hangs the
 * decorations below the object. Nothing is loaded here. The maps of the shared assets must hold an
 * entry, which may be null, for each asset that the line, its style or its decorations name, as
 * `at` throws for a missing key.
 */
#include "games/slots/wins/paylines/payline_view.h"

#include "base/exceptions.h"
#include "engine/draw/line_renderer.h"
#include "games/slots/wins/paylines/payline_geometry.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

namespace {

constexpr float kDefaultLineWidth = 52;

/// Of several with that id the last counts.
const LineStyle* FindStyle(const PaylinesConfig& paylines, const std::string& id) {
  const LineStyle* found = nullptr;
  for (const LineStyle& style : paylines.lineStyles) {
    // An empty id matches no style, not even one whose own id is empty.
    if (!id.empty() && style.id == id) found = &style;
  }
  return found;
}

// The line's own material goes before its style's. One that is named but failed to load gives
// null, not the default.
Shared<Material> ChooseMaterial(const PaylineConfig& line, const LineStyle* style, const PaylineAssets& assets) {
  if (line.material) return assets.materials.at(*line.material);
  if (style && style->material) return assets.materials.at(*style->material);
  return assets.defaultMaterial;
}

void AddDecoration(GameObject& line, const std::string& id, std::span<const Vector3> cells,
                   const PaylinesConfig& paylines, const PaylineAssets& assets) {
  const auto config = std::ranges::find(paylines.decorations, id, &SinglePaylineDecoration::id);
  if (config == paylines.decorations.end() || !config->prefab)
    throw ConfigException(fmt::format("Payline has no decoration '{}' with a Prefab.", id));
  if (config->anchorToPoint < 0 || config->anchorToPoint >= std::ssize(cells))
    throw ConfigException(fmt::format("AnchorToPoint of payline decoration '{}' is not a reel.", id));
  const Shared<Template>& prefab = assets.decorations.at(*config->prefab);
  if (!prefab) return;

  GameObject& decoration = WinViews::CreateChild(*prefab, line, cells[config->anchorToPoint] + config->offset);
  decoration.SetName(config->gameObjectName);
  decoration.SetRotation(config->rotation);
  decoration.SetLocalScale(config->scale);
}

}  // namespace

PaylineView::PaylineView(CoroutineRunner& runner, WinViews& views, GameObject& object, const PaylineConfig& line,
                         std::span<const Vector3> cells, const PaylinesConfig& paylines, const PaylineAssets& assets)
    : IPaylineView(runner, views, object, line.id) {
  const LineStyle* style = FindStyle(paylines, line.styleId);
  std::vector<Vector3> points = BuildPoints(cells, paylines, style);
  // A radius of zero would put three equal points at each corner, so the rounding is skipped.
  if (const float radius = style ? style->roundCornerRadius.value_or(0) : 0; radius != 0)
    points = ProcessRoundCorner(points, radius);

  const Shared<Material> material = ChooseMaterial(line, style, assets);
  const Color color = style && style->color ? *style->color : material ? material->GetColor() : Color();
  auto& renderer = object.AddComponent<LineRenderer>();
  renderer.SetSortingLayer(SortingLayer::Paylines);
  renderer.SetSortingLayerName(paylines.sortingLayerPayline);
  renderer.SetSharedMaterial(material);
  renderer.SetColors(color, color);
  renderer.SetWidth(style ? style->lineWidth.value_or(kDefaultLineWidth) : kDefaultLineWidth);
  renderer.SetPoints(std::move(points));

  // Without decorations in the section, those that the style names are ignored. Otherwise an
  // unknown name throws.
  if (!style || paylines.decorations.empty()) return;
  for (const std::string& id : style->decorations) AddDecoration(object, id, cells, paylines, assets);
}

}  // namespace velkor::slots
