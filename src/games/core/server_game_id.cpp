#include "games/core/server_game_id.h"

#include "base/exceptions.h"
#include "sequencer/routing/game_manifest_model.h"

namespace velkor::games {

std::string ServerGameId::Get() const {
  const std::string& configId = action_.Get().actionId;
  if (const auto game = games_.GetFromConfigId(configId)) return game->id;
  throw ConfigException(fmt::format("Cannot find game manifest item for config id {}", configId));
}

}  // namespace velkor::games
