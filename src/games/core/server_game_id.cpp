/*
 * Resolves the current action to its manifest entry on every call and caches nothing, so the id
 * follows what the source holds.
 */
#include "games/core/server_game_id.h"

#include "base/exceptions.h"
#include "sequencer/routing/game_manifest_model.h"

namespace velkor::games {

std::string ServerGameId::Get() const {
  const sequencer::EventAction& action = action_.Get();
  if (const auto game = games_.GetFromConfigId(action)) return game->id;
  throw ConfigException(fmt::format("Cannot find game manifest item for config id {}", action.actionId));
}

}  // namespace velkor::games
