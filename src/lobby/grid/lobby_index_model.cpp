/*
 * Keeps one scroll index per system type, updated on each scroll while tracking runs, so a rebuilt
 * list can return to it.
 */
#include "lobby/grid/lobby_index_model.h"

#include "lobby/grid/grid_list_view_controller.h"
#include "lobby/grid/new_lobby_config.h"

namespace velkor::lobby {

int LobbyIndexModel::GetLobbyIndex() const {
  const auto stored = indices_.byConfigId.find(action_.Get().systemType);
  return stored == indices_.byConfigId.end() ? config_.Get().defaultScrollIndex : stored->second;
}

void LobbyIndexModel::StartIndexTracking() {
  tracking_ = list_.Scrolled().AddListener([this] { Track(); });
  Track();
}

void LobbyIndexModel::Track() {
  const int index = list_.Layout().GetScrollIndexFromOffset(list_.Layout().Bound(list_.ScrollOffset()));
  // Stores the new index and compares it with the old one in a single step, so scrolling within a
  // column dispatches nothing.
  if (std::exchange(indices_.byConfigId[action_.Get().systemType], index) != index) changed_.Dispatch(index);
}

}  // namespace velkor::lobby
