/*
 * Shows one tile of the grid and moves it, passing drags on the tile to whoever has set the
 * callback. The symbol index picks the child that is visible, and the star and highlight are
 * switched on that child alone. A new movement stops the running one first and starts from
 * wherever the tile is then.
 */
#include "games/casual/glyphwell/glyphwell_grid_tile_view.h"

#include <cmath>

namespace velkor::casual {

namespace {
constexpr float kGlideSpeed = 3000, kDropSpeed = 2000;  // units a second
constexpr float kBounceHeight = 20;
constexpr double kBounceSeconds = 0.05;
}  // namespace

void GlyphwellGridTileView::SetSymbol(GlyphwellGrid::Tile tile) {
  // Set first, because GetShownSymbol reads it.
  symbol_ = tile.symbol;
  for (GameObject* symbol : Object().Children()) symbol->SetActive(symbol == &GetShownSymbol());
  GetShownSymbol().Require("Star").SetActive(tile.hasStar);
  SetHighlight(false);
}

void GlyphwellGridTileView::SetHighlight(bool isHighlighted) {
  GetShownSymbol().Require("Normal").SetActive(!isHighlighted);
  GetShownSymbol().Require("Active").SetActive(isHighlighted);
}

void GlyphwellGridTileView::PlaceAt(Vector3 position) {
  movement_.Stop();
  Object().SetLocalPosition(position);
}

void GlyphwellGridTileView::GlideTo(Vector3 position) {
  movement_.Stop();
  movement_ = Tween(Object(), SecondsTo(position, kGlideSpeed), Ease::Linear).MoveTo(position).Start();
}

void GlyphwellGridTileView::DropTo(Vector3 position) {
  movement_.Stop();
  // The chain is started only at its end; the bounce of 20 units up and back adds 0.1 seconds.
  movement_ = Tween(Object(), SecondsTo(position, kDropSpeed), Ease::QuadIn).MoveTo(position);
  movement_.Then(kBounceSeconds, Ease::CircOut).MoveBy({0, kBounceHeight});
  movement_.Then(kBounceSeconds, Ease::CircOut).MoveTo(position).Start();
}

double GlyphwellGridTileView::SecondsTo(Vector3 position, float speed) const {
  const Vector3 distance = position - Object().LocalPosition();
  return std::hypot(distance.x, distance.y) / speed;
}

void GlyphwellGridTileView::Report(DragPhase phase, const Pointer& pointer) const {
  // The view's copies have no callback, and its destructor clears the others.
  if (dragged) dragged(phase, pointer);
}

}  // namespace velkor::casual
