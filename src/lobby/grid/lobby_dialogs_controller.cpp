#include "lobby/grid/lobby_dialogs_controller.h"

#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/momentum_snapping_scroller.h"
#include "meta/collections/collection_data_model.h"
#include "sequencer/routing/i_action_router.h"

namespace velkor::lobby {

LobbyDialogsController::LobbyDialogsController(sequencer::ActionStartedSignal& started,
                                               const GridListViewController& list, MomentumSnappingScroller& scroller,
                                               meta::CollectionDataModel& collections)
    : list_(list),
      scroller_(scroller),
      collections_(collections),
      started_(
          started.AddListener([this](const sequencer::EventAction& action) { CheckForCollectionBookDialog(action); })) {
}

void LobbyDialogsController::CheckForCollectionBookDialog(const sequencer::EventAction& action) {
  if (action.system != sequencer::EventActionSystem::Dialog) return;
  const std::vector<ListItemData>& cells = list_.Cells();
  const std::vector<std::string> ids = GetCollectionIds(cells);
  for (int i = 0; i < std::ssize(ids); ++i) {
    if (!action.MatcheWithActionIdAndExtraParams(collections_.GetScrollableCollectionBookDialogAction(i, ids)))
      continue;
    const int cell = static_cast<int>(std::ranges::find(cells, ids[i], &ListItemData::collection) - cells.begin());
    const auto [firstInView, endOfView] = list_.VisibleCells(false);
    if (cell >= firstInView && cell < endOfView) return;
    const GridLayout& layout = list_.Layout();
    scroller_.SnapToAbsoluteIndex(cell / layout.rows - layout.visibleColumns / 2);
    return;
  }
}

}  // namespace velkor::lobby
