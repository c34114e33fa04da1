/*
 * Builds a line from loaded templates, each placed halfway between the cells of two neighbouring
 * reels. The constructor starts the coroutine and may return before the pieces are there. The
 * coroutine holds its own rows, cells and segment settings, so it needs nothing of the caller's
 * afterwards.
 */
#include "games/slots/wins/paylines/payline_segment_view.h"

#include "base/exceptions.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/templates/templates.h"
#include "games/slots/wins/win_views.h"

namespace velkor::slots {

GameObject* PaylineSegment::Effect() const {
  return Object().Children().empty() ? nullptr : Object().Children().front();
}

void PaylineSegment::Init() {
  if (GameObject* effect = Effect()) effect->SetActive(true);
}

void PaylineSegment::FlipX(bool flip) {
  // The sprite keeps its vertical flip. The effect has no such flag here and is turned half round
  // the y axis instead.
  if (auto* sprite = GetComponent<SpriteRenderer>()) sprite->SetFlip(flip, sprite->FlipY());
  if (GameObject* effect = Effect(); effect && flip) {
    const Vector3 rotation = effect->Rotation();
    effect->SetRotation({rotation.x, 180, rotation.z});
  }
}

PaylineSegmentView::PaylineSegmentView(CoroutineRunner& runner, WinViews& views, GameObject& object,
                                       const PaylineConfig& line, std::vector<Vector3> cells,
                                       const PaylinesConfig& paylines)
    : IPaylineView(runner, views, object, line.id), tasks_(runner) {
  tasks_.Start(CoBuildLine(line.pos, std::move(cells), paylines.paylineSegment.value_or(PaylineSegmentConfig())));
}

Task<> PaylineSegmentView::CoBuildLine(std::vector<int> rows, std::vector<Vector3> cells,
                                       PaylineSegmentConfig segments) {
  for (size_t reel = 0; reel + 1 < rows.size(); ++reel) {
    // Rows 0 and 2 give a step of 2 and so piece 2. Rows 2 and 0 give -2, which is the same piece
    // flipped.
    const int step = rows[reel + 1] - rows[reel];
    if (std::abs(step) >= std::ssize(segments.segmentAssets))
      throw ConfigException(fmt::format("SegmentAssets has no piece for a step of {} rows.", std::abs(step)));
    const Shared<Template> prefab = co_await views_.CoLoad<Template>(
        config::AssetData{segments.bundleName, segments.segmentAssets[std::abs(step)]});
    // Tested after each load, since the line's object may have gone meanwhile. Pieces placed
    // before stay.
    if (!prefab || !GetGameObject()) co_return;

    const Vector2 middle = (cells[reel] + cells[reel + 1]).XY() / 2;
    auto& segment = WinViews::CreateChild(*prefab, *GetGameObject(), middle).GetOrAddComponent<PaylineSegment>();
    segment.Init();
    if (step < 0) segment.FlipX(true);
  }
}

}  // namespace velkor::slots
