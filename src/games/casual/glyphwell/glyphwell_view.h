#pragma once

#include "base/async/signal.h"
#include "games/casual/glyphwell/glyphwell_grid_tile_view.h"
#include "games/casual/timed/casual_game_view.h"
#include "games/forward.h"

#include <optional>
#include <span>
#include <vector>

namespace velkor::casual {

/// What a finger does to a tile.
struct GlyphwellDrag {
  DragPhase phase;
  int finger;
  GlyphwellGrid::Cell cell;  // where the tile rests
  Vector3 distance;          // from the start, in the grid's units
  bool isCanceled;
};

/// The objects of the board. All are built once: a dragged line gets a copy of itself at each end, and removed tiles
/// come back as the new ones.
class GlyphwellView final : public IGameSpecificCasualGameView {
 public:
  using Dependencies = Uses<CasualGameConfig, config::IAssetBundleLoader, Random>;

  using Cell = GlyphwellGrid::Cell;

  INJECT(GlyphwellView(Dependencies services, const CasualGameConfig& config, const CasualGameModel& model,
                       GlyphwellGrid& grid))
      : services_(services), config_(config), model_(model), grid_(grid) {}
  ~GlyphwellView() override;

  /// Also fills the grid.
  Task<> CoInitGridView(Ref<GameObject> gridParent) override;
  bool HasGrid() const override { return !columns_.empty(); }
  ReadOnlySignal<const GlyphwellDrag&>& DraggedSignal() { return dragged_; }
  /// Marks where a cell's win amount is shown.
  const GameObject& GetScoreObject(Cell cell) const;

  /// Starts to slide the column or the row of that cell.
  void BeginDrag(Cell cell, bool isVertical);
  /// Slides the line as far as the dragged tile stays on the board, and shifts the grid to the nearest cell. Lights
  /// the groups that the line is then part of.
  void Offset(float distance);
  // These end the drag, if there is one.
  void Snap();
  Task<> CoReset();

  /// Takes them out of the grid. Ends while the last tiles may still be dropping.
  Task<> CoRemoveMatchingTiles(GlyphwellGrid::Cells cells);

 private:
  using TileRef = Ref<GlyphwellGridTileView>;
  struct Drag {
    GlyphwellGrid::Line line;
    int place = 0;               // of the dragged tile
    int shift = 0;               // that the grid has had
    std::vector<TileRef> tiles;  // three times the line: copies, its own, copies
  };

  TileRef BuildTile(const GameObject& original);
  void BuildScoreObjects(GameObject& gridParent);
  void OnDragged(const GlyphwellGridTileView& tile, DragPhase phase, const Pointer& pointer);
  Vector3 GetGridPosition(Cell cell) const;
  void ShiftGrid(int shift);
  /// Every tile shows its cell and rests there.
  void ShowGrid();
  void DropColumn(int column, std::span<const Cell> removed);

  Dependencies services_;
  const CasualGameConfig& config_;
  const CasualGameModel& model_;
  GlyphwellGrid& grid_;
  Ref<GameObject> container_, scoreContainer_;
  std::vector<std::vector<TileRef>> columns_;
  std::vector<TileRef> copies_;
  int tilesBuilt_ = 0;
  std::optional<Drag> drag_;
  Signal<const GlyphwellDrag&> dragged_;
};

}  // namespace velkor::casual
