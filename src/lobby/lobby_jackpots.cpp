/*
 * Forwards the lobby's jackpot requests to the meta model, which knows jackpots by progressive id
 * instead of game id.
 */
#include "lobby/lobby_jackpots.h"

#include "engine/scene/game_object.h"
#include "games/jackpots/pools/progressives_meta_model.h"

namespace velkor::lobby {

void LobbyJackpots::ProgressiveDisplayUpdate() { meta_.ProgressiveDisplayUpdate(); }

std::optional<std::string> LobbyJackpots::GetProgressiveIdForVelkorGame(std::string_view gameId) {
  return meta_.GetProgressiveIdForVelkorGame(gameId);
}

Task<std::vector<Ref<GameObject>>> LobbyJackpots::CoGetLobbyWidgets(std::string gameId) {
  const std::optional<std::string> progressiveId = GetProgressiveIdForVelkorGame(gameId);
  // A game without a progressive gets an empty list, and the model isn't asked for widgets.
  if (!progressiveId) co_return {};
  co_return co_await meta_.CoGetLobbyWidgetInstances(*progressiveId);
}

}  // namespace velkor::lobby
