/*
 * Builds the tiles, follows the player's drag and plays the removal, while it keeps grid_ in step
 * with what is seen. CoInitGridView must finish first. A drag then goes through BeginDrag, a
 * number of Offset calls and either Snap, which keeps the shifted grid, or CoReset, which takes
 * the shift back. Tiles are not tied to symbols: during a drag columns_ stays as it is, and
 * ShowGrid gives each tile the symbol of its cell. After the setup only DropColumn reorders
 * columns_, in the same way as the grid's Remove.
 */
#include "games/casual/glyphwell/glyphwell_view.h"

#include "base/async/task_loop.h"
#include "base/containers/collections.h"
#include "base/exceptions.h"
#include "base/random.h"
#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"

#include <fmt/core.h>

#include <cmath>

namespace velkor::casual {

namespace {

constexpr Vector3 kTileTouchSize{162, 162, 1};
constexpr double kResetSeconds = 0.15, kDropSeconds = 0.25;

std::string ScoreObjectName(GlyphwellGrid::Cell cell) { return fmt::format("score_{}_{}", cell.column, cell.row); }

}  // namespace

GlyphwellView::~GlyphwellView() {
  for (const auto& column : columns_) {
    for (const TileRef& tile : column) {
      // The callbacks hold this, so none may be left on a tile that outlives the view.
      if (tile) tile->dragged = nullptr;
    }
  }
}

Task<> GlyphwellView::CoInitGridView(Ref<GameObject> gridParent) {
  container_ = gridParent->GetScene().Create("grid", gridParent.Get(), &services_.Container());
  const GameObject& original = *co_await CoBuildTileTemplate(services_, "Tile", container_);
  const bonus::BasicPickerConfig& config = config_.Get();
  const int symbolCount = static_cast<int>(original.Children().size());
  // GetGridPosition reads the first of gridColumns, Offset divides by the tile size, and Shift
  // takes remainders by the line's length.
  if (symbolCount == 0 || config.gridColumns.empty() || std::min(config.numColumns, config.numRows) < 1 ||
      std::min(config.tileWidth, config.tileHeight) < 1) {
    throw ConfigException("Glyphwell needs symbols, GridColumns, NumColumns, NumRows, TileWidth and TileHeight.");
  }
  for (const GameObject* symbol : original.Children()) {
    for (const char* part : {"Star", "Normal", "Active"}) symbol->Require(part);
  }

  grid_ = GlyphwellGrid(config.numColumns, config.numRows, symbolCount, services_.Get<Random>());
  columns_.assign(config.numColumns, std::vector<TileRef>(config.numRows));
  for (auto& column : columns_) {
    for (TileRef& tile : column) {
      tile = BuildTile(original);
      tile->dragged = [this, &view = *tile](DragPhase phase, const Pointer& pointer) {
        OnDragged(view, phase, pointer);
      };
      tile->Object().SetActive(true);
    }
  }
  // A drag shows the line three times, once with its own tiles and twice with copies: 6 columns
  // and 5 rows need 12.
  copies_.resize(2 * static_cast<size_t>(std::max(config.numColumns, config.numRows)));
  for (TileRef& copy : copies_) copy = BuildTile(original);
  ShowGrid();
  BuildScoreObjects(*gridParent);
}

GlyphwellView::TileRef GlyphwellView::BuildTile(const GameObject& original) {
  GameObject& object = original.GetScene().InstantiateInactive(original, container_.Get(), &services_.Container());
  object.SetName(fmt::format("Tile_{}", tilesBuilt_++));
  if (auto* collider = object.GetComponent<BoxCollider>()) {
    collider->SetSize(kTileTouchSize);
    collider->SetCenter({});
  }
  return object.AddComponent<GlyphwellGridTileView>();
}

void GlyphwellView::BuildScoreObjects(GameObject& gridParent) {
  Scene& scene = gridParent.GetScene();
  scoreContainer_ = scene.Create("scoreGrid", &gridParent, &services_.Container());
  for (int column = 0; column < grid_.NumColumns(); ++column) {
    for (int row = 0; row < grid_.NumRows(); ++row) {
      scene.Create(ScoreObjectName({column, row}), scoreContainer_.Get(), &services_.Container())
          .SetLocalPosition(GetGridPosition({column, row}));
    }
  }
}

const GameObject& GlyphwellView::GetScoreObject(Cell cell) const {
  return scoreContainer_->Require(ScoreObjectName(cell));
}

Vector3 GlyphwellView::GetGridPosition(Cell cell) const {
  const bonus::BasicPickerConfig& config = config_.Get();
  return config.gridColumns.front().zeroPosition +
         Vector3{static_cast<float>(cell.column) * config.tileWidth, static_cast<float>(cell.row) * config.tileHeight};
}

void GlyphwellView::OnDragged(const GlyphwellGridTileView& tile, DragPhase phase, const Pointer& pointer) {
  if (!container_) return;
  const Matrix toGrid = container_->FromWorld();
  // Both points are taken into the grid's own space, so the distance can be compared with tile
  // sizes whatever the scale on screen.
  const Vector3 distance = toGrid.Point(pointer.world) - toGrid.Point(pointer.start);
  for (int column = 0; column < grid_.NumColumns(); ++column) {
    for (int row = 0; row < grid_.NumRows(); ++row) {
      // A tile's cell is looked up each time, since DropColumn gives tiles new rows.
      if (columns_[column][row].Get() != &tile) continue;
      return dragged_.Dispatch({phase, pointer.finger, {column, row}, distance, pointer.isCanceled});
    }
  }
}

void GlyphwellView::ShowGrid() {
  for (const TileRef& copy : copies_) copy->Object().SetActive(false);
  for (int column = 0; column < grid_.NumColumns(); ++column) {
    for (int row = 0; row < grid_.NumRows(); ++row) {
      columns_[column][row]->SetSymbol(grid_[{column, row}]);
      columns_[column][row]->PlaceAt(GetGridPosition({column, row}));
    }
  }
}

void GlyphwellView::BeginDrag(Cell cell, bool isVertical) {
  ShowGrid();
  const GlyphwellGrid::Line line{isVertical, isVertical ? cell.column : cell.row};
  drag_ = Drag{line, isVertical ? cell.row : cell.column, 0, {}};
  const int length = grid_.LengthOf(line);
  auto copy = copies_.begin();
  // The strip begins one length before the line and ends one length after it: with length 5, entry
  // 7 is the line's own tile at place 2, and entry 2 is a copy of it at place -3.
  for (int entry = 0; entry < 3 * length; ++entry) {
    const Cell source = line.At(entry % length);
    const TileRef& tile =
        drag_->tiles.emplace_back(entry / length == 1 ? columns_[source.column][source.row] : *copy++);
    tile->SetSymbol(grid_[source]);
    tile->PlaceAt(GetGridPosition(line.At(entry - length)));
    tile->Object().SetActive(true);
  }
}

void GlyphwellView::Offset(float distance) {
  const GlyphwellGrid::Line line = drag_->line;
  const int length = grid_.LengthOf(line);
  const float size = line.isVertical ? config_.Get().tileHeight : config_.Get().tileWidth;
  // The dragged tile stays inside its line: at place 1 of 5 it can go 1 back and 3 on. The strip
  // of three lengths therefore covers the line at any offset.
  distance = std::clamp(distance, static_cast<float>(-drag_->place) * size,
                        static_cast<float>(length - 1 - drag_->place) * size);
  const Vector3 offset = line.isVertical ? Vector3{0, distance} : Vector3{distance, 0};
  for (int entry = 0; entry < 3 * length; ++entry)
    drag_->tiles[entry]->PlaceAt(GetGridPosition(line.At(entry - length)) + offset);
  // Half a tile or more counts as a whole one: 250 units at a width of 160 give 2.
  ShiftGrid(static_cast<int>(std::lround(distance / size)));
}

void GlyphwellView::ShiftGrid(int shift) {
  if (shift == drag_->shift) return;
  const GlyphwellGrid::Line line = drag_->line;
  // shift counts from the start of the drag, so the grid moves by the difference only: from 1 to 3
  // it moves 2.
  grid_.Shift(line, shift - std::exchange(drag_->shift, shift));
  const GlyphwellGrid::Cells lit = grid_.FindMatches(line).cells;
  // The loop over the strip has to come second: columns_ holds the dragged line by its old places,
  // and that loop lights its tiles by where they have moved.
  for (int column = 0; column < grid_.NumColumns(); ++column) {
    for (int row = 0; row < grid_.NumRows(); ++row)
      columns_[column][row]->SetHighlight(Contains(lit, Cell{column, row}));
  }
  const int length = grid_.LengthOf(line);
  // With shift 2 and length 5, entry 6 belongs to place 3; places outside the line are never lit.
  for (int entry = 0; entry < 3 * length; ++entry)
    drag_->tiles[entry]->SetHighlight(Contains(lit, line.At(entry - length + shift)));
}

void GlyphwellView::Snap() {
  // In a repeated pass there is no drag to end, and drops still under way are left alone.
  if (!std::exchange(drag_, std::nullopt)) return;
  ShowGrid();
}

Task<> GlyphwellView::CoReset() {
  if (drag_) {
    ShiftGrid(0);
    const int length = grid_.LengthOf(drag_->line);
    for (int entry = 0; entry < 3 * length; ++entry)
      drag_->tiles[entry]->GlideTo(GetGridPosition(drag_->line.At(entry - length)));
  }
  co_await Seconds(kResetSeconds);
  // The copies stay until the next move, because a long glide is still under way.
  drag_.reset();
}

Task<> GlyphwellView::CoRemoveMatchingTiles(GlyphwellGrid::Cells cells) {
  for (const auto [column, row] : cells) columns_[column][row]->SetHighlight(true);
  co_await model_.Raise(CasualGameEvent::RemoveTilesStart);
  for (const auto [column, row] : cells)
    co_await model_.Raise(CasualGameEvent::RemoveTile, columns_[column][row]->GetShownSymbol());
  co_await model_.Raise(CasualGameEvent::RemoveTilesEnd);
  // The events must see the old symbols, and DropColumn reads the new ones, so the grid changes
  // between them.
  grid_.Remove(cells, services_.Get<Random>());
  for (int column = 0; column < grid_.NumColumns(); ++column) DropColumn(column, cells);
  co_await Seconds(kDropSeconds);
}

// With row 1 of four removed, the order of the tiles becomes 0, 2, 3, 1: the removed one waits at
// row 4, above the grid, takes the new symbol of row 3 and drops there.
void GlyphwellView::DropColumn(int column, std::span<const Cell> removed) {
  std::vector<TileRef> kept, recycled;
  for (int row = 0; row < grid_.NumRows(); ++row)
    (Contains(removed, Cell{column, row}) ? recycled : kept).push_back(columns_[column][row]);
  int top = grid_.NumRows();
  for (const TileRef& tile : recycled) {
    tile->PlaceAt(GetGridPosition({column, top++}));
    kept.push_back(tile);
  }
  columns_[column] = std::move(kept);
  for (int row = 0; row < grid_.NumRows(); ++row) {
    GlyphwellGridTileView& tile = *columns_[column][row];
    tile.SetSymbol(grid_[{column, row}]);
    const Vector3 place = GetGridPosition({column, row});
    if (tile.Object().LocalPosition().y != place.y) tile.DropTo(place);
  }
}

}  // namespace velkor::casual
