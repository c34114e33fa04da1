#pragma once

#include "lobby/cards/list_item_data.h"

namespace velkor::lobby {

class GridListViewController;
struct LobbyItem;
struct NewLobbyConfig;

/// Turns the lobby's document into its grid.
class LobbyListBuilder {
 public:
  INJECT(LobbyListBuilder(Services& services, const Source<NewLobbyConfig>& config, GridListViewController& list,
                          Named<Logger, "LUNET"> log))
      : services_(services), config_(config), list_(list), log_(log) {}

  /// The list stays hidden until its intro.
  Task<> CoBuild();
  /// Makes the cells anew, and returns to the remembered position.
  Task<> CoRebuild();

 private:
  Task<> CoUpdateCollections();
  Task<ListItemData> CoMakeCell(LobbyItem item);

  Services& services_;
  const Source<NewLobbyConfig>& config_;
  GridListViewController& list_;
  Logger& log_;
};

}  // namespace velkor::lobby
