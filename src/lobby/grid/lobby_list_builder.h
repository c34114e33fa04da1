#pragma once

#include "lobby/cards/list_item_data.h"
#include "lobby/forward.h"

namespace velkor::lobby {

class GameSnipesModel;
class LobbyAnimationsController;
struct LobbyItem;

/// Turns the lobby's document into its grid.
class LobbyListBuilder {
 public:
  using Dependencies =
      Uses<meta::CollectionDataModel, meta::CollectionsApiController, ContextView, CoroutineRunner, ui::ElementFactory,
           sequencer::GameManifestModel, GameSnipesModel, config::IYendraConfigLoader, LobbyAnimationsController,
           LobbyIndexModel, MomentumSnappingScroller, meta::SagaMap, sequencer::TessivarContextValidator,
           ui::ViewContainer>;

  INJECT(LobbyListBuilder(Dependencies services, const Source<NewLobbyConfig>& config, GridListViewController& list,
                          Named<Logger, "LUNET"> log))
      : services_(services), config_(config), list_(list), log_(log) {}

  /// The list stays hidden until its intro.
  Task<> CoBuild();
  /// Makes the cells anew, and returns to the remembered position.
  Task<> CoRebuild();

 private:
  Task<> CoUpdateCollections();
  Task<ListItemData> CoMakeCell(LobbyItem item);

  Dependencies services_;
  const Source<NewLobbyConfig>& config_;
  GridListViewController& list_;
  Logger& log_;
};

}  // namespace velkor::lobby
