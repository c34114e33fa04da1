#pragma once

#include "base/async/signal.h"
#include "games/casual/crumbleton/crumbleton_grid.h"
#include "games/casual/timed/casual_game_view.h"
#include "games/forward.h"

#include <span>
#include <vector>

namespace velkor::casual {

/// Besides those of `CasualGameEvent`.
enum class CrumbletonCasualGameEvent {
  IntroTumbleTile,
  ShowTimeBoost,
  ShowBadPick,
  StartGameScroll,
  TumbleTile,
  TumbleTilesEnd,
  NoMoreMoves
};
ENUM_NAMES(CrumbletonCasualGameEvent, IntroTumbleTile, ShowTimeBoost, ShowBadPick, StartGameScroll, TumbleTile,
           TumbleTilesEnd, NoMoreMoves)

/// The objects of the tower. The document's sequences move and hide them.
class CrumbletonView final : public IGameSpecificCasualGameView {
 public:
  using Dependencies = Uses<CasualGameConfig, config::IAssetBundleLoader, Random>;

  INJECT(CrumbletonView(Dependencies services, const CasualGameConfig& config, const CasualGameModel& model,
                        CrumbletonGrid& grid))
      : services_(services), config_(config), model_(model), grid_(grid) {}

  /// Also fills the grid.
  Task<> CoInitGridView(Ref<GameObject> gridParent) override;
  bool HasGrid() const override { return !tiles_.empty(); }
  /// An object that starts below 0 rises to 0 as the tower gets shorter.
  void AddScrollObject(GameObject& object) { scrollObjects_.push_back({object, object.LocalPosition().y}); }
  void Scroll(float seconds);

  ReadOnlySignal<int>& TilePickedSignal() { return tilePicked_; }
  /// Null when a sequence has destroyed it.
  GameObject* GetTileObject(int tile) const { return tiles_.at(tile).object.Get(); }
  void SetInteractive(bool isInteractive);
  /// Only tiles at rest become interactive, and only during play.
  void SetInteractive(int tile, bool isInteractive);

  Task<> CoIntroTumbleInTiles();
  /// Once for each tile.
  TaskHandle ShowBadPick(int tile);
  /// Takes them out of the grid, and lets the tiles above them fall. Removals may overlap.
  Task<> CoRemoveMatchingTiles(CrumbletonGrid::Tiles tilesToRemove);

 private:
  struct TileView {
    Ref<GameObject> object;
    bool hasShownBadPick = false;
    Subscription pressed = {};
  };
  struct ScrollObject {
    Ref<GameObject> target;
    float initialY = 0;
  };

  void BuildTile(std::span<GameObject* const> templates, int column, int row);
  /// With the place of the tile's row as `TargetLocalPosition`. Nothing for a tile that has left the grid.
  TaskHandle RaiseTumble(CrumbletonCasualGameEvent event, int tile) const;

  Dependencies services_;
  const CasualGameConfig& config_;
  const CasualGameModel& model_;
  CrumbletonGrid& grid_;
  bool isPlaying_ = false;
  std::vector<ScrollObject> scrollObjects_;
  Signal<int> tilePicked_;
  std::vector<TileView> tiles_;  // by the grid's numbers
};

}  // namespace velkor::casual
