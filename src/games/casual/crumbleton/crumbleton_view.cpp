/*
 * Builds the tower's objects and keeps them in step with the grid, which it fills and changes
 * itself. Presses leave as tile numbers through a signal; the controller answers by calling for a
 * bad pick or a removal. A removal first plays its events, then changes the grid, then lets the
 * tiles above tumble to the places that their new rows give. Scroll follows the grid's height
 * independently of these tasks.
 */
#include "games/casual/crumbleton/crumbleton_view.h"

#include "base/exceptions.h"
#include "base/random.h"
#include "engine/input/box_collider.h"
#include "engine/scene/scene.h"
#include "ui/widgets/buttons/base_button.h"

#include <fmt/core.h>

namespace velkor::casual {

namespace {
constexpr Vector3 kTouchSize{180, 190, 1}, kTouchCenter{0, 100, 0};
}

Task<> CrumbletonView::CoInitGridView(Ref<GameObject> gridParent) {
  const bonus::BasicPickerConfig& config = config_.Get();
  // The container starts lowered by the rows that aren't in play. With 10 rows, 4 of them
  // selectable, and tiles 100 high, it is at -600, which puts row 6 at the container's height of
  // zero.
  const Ref<GameObject> container = gridParent->GetScene().Create("grid", gridParent.Get(), &services_.Container());
  container->SetLocalPosition(
      {0, static_cast<float>(config.numSelectableRows - config.numRows) * config.tileHeight, 0});
  std::vector<GameObject*> templates;
  for (const auto& [name, tile] : config.tiles) {
    try {
      templates.push_back(co_await CoBuildTileTemplate(services_, name, container));
    } catch (const ConfigException&) {
      continue;  // the log has it already, and the other tiles make a tower, too
    }
  }
  // BuildTile draws a random index into the templates, which needs at least one.
  if (templates.empty()) throw ConfigException("The casual game has no Tiles.");

  const int numColumns = static_cast<int>(config.gridColumns.size());
  // A tile's number is its index in the grid as well as in `tiles_`, so both start afresh here and
  // BuildTile adds to both together.
  grid_ = CrumbletonGrid(numColumns, config.numSelectableRows);
  tiles_.clear();
  for (int column = 0; column < numColumns; ++column) {
    for (int row = 0; row < config.numRows; ++row) BuildTile(templates, column, row);
  }
  SetInteractive(false);
  AddScrollObject(*container);
}

void CrumbletonView::BuildTile(std::span<GameObject* const> templates, int column, int row) {
  const int kind = services_.Get<Random>().Between(0, static_cast<int>(templates.size()) - 1);
  const int tile = grid_.Add(column, kind);
  const GameObject& original = *templates[kind];
  // The copy stays inactive until its name, place and collider are set.
  GameObject& object = original.GetScene().InstantiateInactive(original, original.Parent(), &services_.Container());
  object.SetName(fmt::format("{}_{}_{}", original.Name(), column, row));
  const bonus::GridColumnConfig& place = config_.Get().gridColumns[column];
  // The offset keeps the tile away from its final place; the tumble of the intro aims at the same
  // height without it.
  const float y = place.zeroPosition.y + config_.Get().tileHeight * static_cast<float>(row) + place.initialTileYOffset;
  object.SetLocalPosition({place.zeroPosition.x, y, static_cast<float>(-row)});
  if (auto* collider = object.GetComponent<BoxCollider>()) {
    collider->SetSize(kTouchSize);
    collider->SetCenter(kTouchCenter);
  }
  object.SetActive(true);
  tiles_.emplace_back(object).pressed = object.GetOrAddComponent<ui::BaseButton>().ButtonPressedEvent().AddListener(
      [this, tile] { tilePicked_.Dispatch(tile); });
}

// Moves each object towards its initial height times the share of the scrolling rows that is left.
// With 10 rows, 4 of them selectable, a tower of 7 leaves 3 of 6, so a container that began at
// -600 rises to -300. Objects that begin at zero or above are already at or past their goal and
// stay.
void CrumbletonView::Scroll(float seconds) {
  const bonus::BasicPickerConfig& config = config_.Get();
  const auto scrollingRows = static_cast<float>(config.numRows - config.numSelectableRows);
  if (scrollingRows <= 0 || config.scrollDivisionsPerRow <= 0) return;
  const float share =
      static_cast<float>(std::max(0, grid_.GetMaxRowCount() - config.numSelectableRows)) / scrollingRows;
  const float step = seconds * config.scrollSpeed / (scrollingRows * config.scrollDivisionsPerRow);
  for (const auto& [target, initialY] : scrollObjects_) {
    if (!target || target->LocalPosition().y >= initialY * share) continue;
    Vector3 position = target->LocalPosition();
    // The minimum keeps a long frame from overshooting the goal.
    position.y = std::min(position.y - initialY * step, initialY * share);
    target->SetLocalPosition(position);
  }
}

void CrumbletonView::SetInteractive(bool isInteractive) {
  // Must be set before the loop, because the overload for one tile reads it.
  isPlaying_ = isInteractive;
  for (int tile = 0; tile < std::ssize(tiles_); ++tile) SetInteractive(tile, isInteractive);
}

void CrumbletonView::SetInteractive(int tile, bool isInteractive) {
  const GameObject* object = GetTileObject(tile);
  // Asking to enable a tile isn't enough: the game must be running and the tile at rest. A removal
  // that ends after the game was stopped thus leaves its tiles disabled.
  if (object) object->Require<ui::BaseButton>().SetButtonEnabled(isInteractive && isPlaying_ && grid_[tile].IsAtRest());
}

// The goal comes from the tile's current row, so after a removal the grid must be changed first.
// The depth stays as it is. A tile that has lost its object or its row raises nothing.
TaskHandle CrumbletonView::RaiseTumble(CrumbletonCasualGameEvent event, int tile) const {
  const GameObject* object = GetTileObject(tile);
  const std::optional<int> row = grid_.RowOf(tile);
  if (!object || !row) return {};
  const Vector3 zero = config_.Get().gridColumns[grid_[tile].column].zeroPosition;
  const Vector3 place{zero.x, zero.y + config_.Get().tileHeight * static_cast<float>(*row), object->LocalPosition().z};
  return model_.Raise(event, *object, [=](sequencer::EventParams& p) { p.targetLocalPosition = place; });
}

Task<> CrumbletonView::CoIntroTumbleInTiles() {
  // Goes by number, which is column by column and from the bottom up, as CoInitGridView added
  // them.
  for (int tile = 0; tile < std::ssize(tiles_); ++tile)
    co_await RaiseTumble(CrumbletonCasualGameEvent::IntroTumbleTile, tile);
}

TaskHandle CrumbletonView::ShowBadPick(int tile) {
  TileView& view = tiles_.at(tile);
  // Each tile shows this event once. The object is checked first, so a missing one doesn't set the
  // flag.
  if (!view.object || std::exchange(view.hasShownBadPick, true)) return {};
  return model_.Raise(CrumbletonCasualGameEvent::ShowBadPick, *view.object);
}

Task<> CrumbletonView::CoRemoveMatchingTiles(CrumbletonGrid::Tiles tilesToRemove) {
  const int rowsBefore = grid_.GetMaxRowCount();
  // Found while the removed tiles still have rows to look above.
  const CrumbletonGrid::Tiles falling = grid_.FindTilesAbove(tilesToRemove);
  for (const int tile : tilesToRemove) {
    // Marked before the first wait, so that picks which start during the events can't match these
    // tiles.
    grid_[tile].isMatched = true;
    SetInteractive(tile, false);
  }
  co_await model_.Raise(CasualGameEvent::RemoveTilesStart);
  for (const int tile : tilesToRemove) {
    if (const GameObject* object = GetTileObject(tile)) co_await model_.Raise(CasualGameEvent::RemoveTile, *object);
  }
  co_await model_.Raise(CasualGameEvent::RemoveTilesEnd);

  grid_.Remove(tilesToRemove);
  // Only a lower tallest column lets the tower scroll; clearing tiles from a shorter one doesn't
  // change the height.
  if (grid_.GetMaxRowCount() < rowsBefore) co_await model_.Raise(CrumbletonCasualGameEvent::StartGameScroll);
  for (const int tile : falling) {
    // A count rather than a flag, since two removals can drop the same tile. It is at rest again
    // when both have finished, and until then SetInteractive keeps it disabled.
    ++grid_[tile].falls;
    SetInteractive(tile, false);
    co_await RaiseTumble(CrumbletonCasualGameEvent::TumbleTile, tile);
  }
  co_await model_.Raise(CrumbletonCasualGameEvent::TumbleTilesEnd);
  for (const int tile : falling) {
    --grid_[tile].falls;
    SetInteractive(tile, true);
  }
}

}  // namespace velkor::casual
