/*
 * Describes the fields of the jackpot settings with the rules for their values, and finds games
 * and pools by id. Mappings and games refer to other entries by id, so the lookups lead from one
 * list to the next.
 */
#include "games/jackpots/pools/progressives_meta_config.h"

#include "base/reflect/field_rules.h"

namespace velkor::jackpots {

void Describe(Fields& f, PoolConfig& c) {
  // The high bound must be above 0, or the counter could never leave it.
  f("ProgressivePoolID", c.progressivePoolId, Names<"jackpot pool">)("BoundHighPercent", c.boundHighPercent, Positive);
  f("BoundLowPercent", c.boundLowPercent, Share)("TriggerRefreshPercent", c.triggerRefreshPercent, NotNegative);
  f("CounterChangeRate", c.counterChangeRate, Positive)("LobbyWidget", c.lobbyWidget);
}

void Describe(Fields& f, EventActionClientBinding& c) {
  f("ClientConfigId", c.clientConfigId)("EventAction", c.eventAction);
}

void Describe(Fields& f, GameMetaConfig& c) {
  // The mappings below refer to these ids under the same label.
  f("ProgressiveGameId", c.progressiveGameId, DefinesForAll<"jackpot game">)("ClientConfigId", c.clientConfigId);
  f("ClientConfigBindings", c.clientConfigBindings)("LobbyWidget", c.lobbyWidget);
  f("ProgressivePools", c.progressivePools, Names<"jackpot pool">);
}

void Describe(Fields& f, ProgressivesMetaConfig::Mapping& c) {
  f("GameId", c.gameId, Names<"game">)("ProgressiveGameId", c.progressiveGameId, Names<"jackpot game">);
}

void Describe(Fields& f, ProgressivesMetaConfig& c) {
  // A document has to contain all three lists.
  f.Required("ProgressiveGames", c.progressiveGames).Required("GameMappings", c.gameMappings);
  f.Required("ProgressivePools", c.progressivePools);
}

const GameMetaConfig* ProgressivesMetaConfig::FindGame(std::string_view progressiveGameId) const {
  // The first match counts if an id occurs twice. The pointer leads into this config's own list,
  // so it lasts no longer than that list stays unchanged.
  const auto game = std::ranges::find(progressiveGames, progressiveGameId, &GameMetaConfig::progressiveGameId);
  return game == progressiveGames.end() ? nullptr : &*game;
}

const PoolConfig* ProgressivesMetaConfig::FindPool(std::string_view poolId) const {
  const auto pool = std::ranges::find(progressivePools, poolId, &PoolConfig::progressivePoolId);
  return pool == progressivePools.end() ? nullptr : &*pool;
}

}  // namespace velkor::jackpots
