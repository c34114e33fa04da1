/*
 * Builds a view for each payline and hands them out by id. `CoInit` has to finish before
 * `GetPayline` can find every line: it loads the shared assets first and then builds the lines
 * from them without waiting again. A line whose construction throws gets a plain `IPaylineView`,
 * so one bad entry doesn't stop the others.
 */
#include "games/slots/wins/paylines/paylines_view.h"

#include "base/exceptions.h"
#include "base/log/static_logger.h"
#include "games/slots/model/playfield/cached_paylines_model.h"
#include "games/slots/reels/reels_view.h"
#include "games/slots/wins/paylines/payline_segment_view.h"
#include "games/slots/wins/paylines/payline_view.h"
#include "games/slots/wins/paylines_events_controller.h"
#include "games/slots/wins/win_display.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

PaylinesView::PaylinesView(CoroutineRunner& runner, const Source<BasicSlotsConfig>& config,
                           const CachedPaylinesModel& paylines, ReelsView& reels, PaylinesEventsController& events,
                           WinViews& winViews)
    : runner_(runner), config_(config), paylines_(paylines), reels_(reels), events_(events), winViews_(winViews) {}

Task<> PaylinesView::CoInit() {
  const PaylinesConfig config = PaylinesWinDisplay(config_).Get();
  const PaylineAssets assets = co_await CoLoadAssets(config);
  for (CachedPayline& payline : paylines_.GetCachedPaylines()) {
    // Lines in the short form have no names, and sequences couldn't tell their objects apart.
    if (payline.lineConfig.id.empty()) payline.lineConfig.id = payline.id;
    auto view = BuildPayline(payline.lineConfig, config, assets);
    // The key is the model's id. The view carries the id of the line's config, which can be a
    // different one.
    lines_[payline.id] = std::move(view);
  }
}

// The section is taken by value because the loops below walk through it across waits.
Task<PaylineAssets> PaylinesView::CoLoadAssets(PaylinesConfig config) {
  PaylineAssets assets;
  for (const LineStyle& style : config.lineStyles) {
    if (!style.material || assets.materials.contains(*style.material)) continue;
    Shared<Material> material = co_await winViews_.CoLoad<Material>(style.material);
    if (material && style.color) {
      material = material->Copy();  // other slots may use the same asset
      material->Set("_Color", *style.color);
    }
    // A failed load is stored as null, so that the lookup with `at` in the views still finds its
    // key.
    assets.materials[*style.material] = material;
  }
  for (const PaylineConfig& line : config.lineConfigs.value_or(std::vector<PaylineConfig>())) {
    // An entry made for a style is kept. Loading it again would replace the coloured copy by the
    // plain asset.
    if (line.material && !assets.materials.contains(*line.material))
      assets.materials[*line.material] = co_await winViews_.CoLoad<Material>(line.material);
  }
  assets.defaultMaterial = co_await winViews_.CoLoad<Material>(config.material);
  for (const SinglePaylineDecoration& decoration : config.decorations) {
    if (decoration.prefab)
      assets.decorations[*decoration.prefab] = co_await winViews_.CoLoad<Template>(decoration.prefab);
  }
  co_return assets;
}

std::unique_ptr<IPaylineView> PaylinesView::BuildPayline(const PaylineConfig& line, const PaylinesConfig& config,
                                                         const PaylineAssets& assets) {
  const std::string name = "Payline" + line.id;
  GameObject& object = config.parent.empty() ? winViews_.CreateEmptyView(name, config.anchor, config.offset)
                                             : winViews_.CreateEmptyChild(name, config.parent, config.offset);
  // Done before the view is built, so it holds for the fallback too.
  object.SetActive(false);
  // The object exists by now and is used again for the fallback. A `PaylineView` that throws at a
  // decoration has already added its line renderer, and that stays on the object.
  try {
    if (line.pos.empty()) throw ConfigException("It has no Pos.");
    std::vector<Vector3> cells;
    for (int reel = 0; reel < std::ssize(line.pos); ++reel)
      cells.push_back(reels_.GetReelStopLocation(reel, line.pos[reel]));
    if (config.paylineType == PaylineType::LineSegment)
      return std::make_unique<PaylineSegmentView>(runner_, winViews_, object, line, std::move(cells), config);
    return std::make_unique<PaylineView>(runner_, winViews_, object, line, cells, config, assets);
  } catch (const std::exception& error) {
    QvLog::LogError("Payline '{}' can't be drawn as it is configured: {}", line.id, error.what());
    return std::make_unique<IPaylineView>(runner_, winViews_, object, line.id);  // its wins still show their amount
  }
}

IPaylineView& PaylinesView::GetPayline(std::string_view paylineId) const {
  if (const auto* line = lines_.Find(paylineId)) return **line;
  throw ConfigException(fmt::format("There is no view for payline '{}'.", paylineId));
}

void PaylinesView::ClearAll(bool clearInstant) {
  for (const auto& [id, line] : lines_) {
    // Raised for each line, shown or not, and before hiding, while a shown line is still active
    // for the sequences.
    if (!clearInstant) events_.OnHidePayline(*line);
    line->HideInstant();
  }
}

}  // namespace velkor::slots
