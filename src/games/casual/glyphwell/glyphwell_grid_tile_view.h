#pragma once

#include "engine/animation/tween.h"
#include "engine/input/pointers.h"
#include "engine/scene/game_object.h"
#include "games/casual/glyphwell/glyphwell_grid.h"

#include <cstddef>
#include <functional>

namespace velkor::casual {

enum class DragPhase { Begin, Move, End };

/// One tile. Its children are the symbols, each with the children "Star", "Normal" and "Active".
class GlyphwellGridTileView final : public Component, public DragTarget {
 public:
  /// Without highlight.
  void SetSymbol(GlyphwellGrid::Tile tile);
  void SetHighlight(bool isHighlighted);
  GameObject& GetShownSymbol() const { return *Object().Children()[symbol_]; }

  // Each ends the movement before it.
  void PlaceAt(Vector3 position);
  void GlideTo(Vector3 position);
  /// Lands with a bounce.
  void DropTo(Vector3 position);

  void OnBeginDrag(const Pointer& pointer) override { Report(DragPhase::Begin, pointer); }
  void OnDrag(const Pointer& pointer) override { Report(DragPhase::Move, pointer); }
  void OnEndDrag(const Pointer& pointer) override { Report(DragPhase::End, pointer); }

  std::function<void(DragPhase, const Pointer&)> dragged;

 private:
  void Report(DragPhase phase, const Pointer& pointer) const;
  double SecondsTo(Vector3 position, float speed) const;

  size_t symbol_ = 0;
  Tween movement_;
};

}  // namespace velkor::casual
