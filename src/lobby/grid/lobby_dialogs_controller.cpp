/*
 * Scrolls the lobby to a collection's card when the dialog of that collection's book starts. It
 * listens to started actions from construction on, compares each dialog action with the one that
 * every collection in the list would produce, and snaps the scroller to the card of the first
 * match.
 */
#include "lobby/grid/lobby_dialogs_controller.h"

#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/lobby_events_controller.h"
#include "lobby/grid/momentum_snapping_scroller.h"
#include "lobby/grid/new_lobby_config.h"
#include "meta/collections/collection_data_model.h"
#include "sequencer/routing/i_action_router.h"

namespace velkor::lobby {

LobbyDialogsController::LobbyDialogsController(sequencer::ActionStartedSignal& started,
                                               const GridListViewController& list, MomentumSnappingScroller& scroller,
                                               meta::CollectionDataModel& collections,
                                               const Source<NewLobbyConfig>& config)
    : list_(list),
      scroller_(scroller),
      collections_(collections),
      config_(config),
      started_(
          started.AddListener([this](const sequencer::EventAction& action) { CheckForCollectionBookDialog(action); })) {
}

void LobbyDialogsController::CheckForCollectionBookDialog(const sequencer::EventAction& action) {
  if (action.system != sequencer::EventActionSystem::Dialog) return;
  const std::vector<ListItemData>& cells = list_.Cells();
  const std::vector<std::string> ids = GetCollectionIds(cells);
  for (int i = 0; i < std::ssize(ids); ++i) {
    // The action is built from both the index and the full list of ids, so the ids must come from
    // the cells now shown.
    if (!action.MatcheWithActionIdAndExtraParams(collections_.GetScrollableCollectionBookDialogAction(i, ids)))
      continue;
    const int cell = static_cast<int>(std::ranges::find(cells, ids[i], &ListItemData::collection) - cells.begin());
    // The card becomes the selected one. If the document has too few columns for that, it only has to be in view.
    constexpr int kSelectedColumn = LobbyEventsController::kSelectedColumn;
    // Limits the target to the last column of the document's grid: with 3 columns it is at most 2.
    const int column = std::min(kSelectedColumn, config_.Get().visibleGridSize.x - 1);
    const auto [firstInView, endOfView] = list_.VisibleCells(false);
    // Applies only to such narrow grids. In wider ones the list moves even if the card is already
    // in view, so that it reaches the selected column.
    if (column < kSelectedColumn && cell >= firstInView && cell < endOfView) return;
    // The scroller takes the leftmost column. With 2 rows, cell 9 is in column 4; for target
    // column 1 the list snaps to 3, leaving one column to the card's left.
    scroller_.SnapToAbsoluteIndex(cell / list_.Layout().rows - column);
    return;
  }
}

}  // namespace velkor::lobby
