#pragma once

#include "base/decimal.h"
#include "config/lobby_widget_config.h"
#include "sequencer/routing/event_action.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::jackpots {

/// How a pool's counter moves. The "percents" are factors of the jackpot's value: 1 is the value itself.
struct PoolConfig {
  std::string progressivePoolId;
  Decimal boundHighPercent, boundLowPercent;
  Decimal triggerRefreshPercent;  // a counter above it asks for a new state
  Decimal counterChangeRate;      // the share of the remaining distance that it covers in a second
  std::optional<config::LobbyWidgetConfig> lobbyWidget;
};
void Describe(Fields& f, PoolConfig& c);

struct EventActionClientBinding {
  std::string clientConfigId;
  sequencer::EventActionConfig eventAction;
};
void Describe(Fields& f, EventActionClientBinding& c);

/// A progressive game: a set of pools, and the documents that present them.
struct GameMetaConfig {
  std::string progressiveGameId;
  std::string clientConfigId;                                  // in slots
  std::vector<EventActionClientBinding> clientConfigBindings;  // in the games of these actions
  std::optional<config::AssetData> lobbyWidget;                // accepted only: each pool has its own
  std::vector<std::string> progressivePools;
};
void Describe(Fields& f, GameMetaConfig& c);

/// The document "ProgressivesClientMeta".
struct ProgressivesMetaConfig {
  struct Mapping {
    std::string gameId, progressiveGameId;
  };
  std::vector<GameMetaConfig> progressiveGames;
  std::vector<Mapping> gameMappings;
  std::vector<PoolConfig> progressivePools;

  // Null when there is none.
  const GameMetaConfig* FindGame(std::string_view progressiveGameId) const;
  const PoolConfig* FindPool(std::string_view poolId) const;
};
void Describe(Fields& f, ProgressivesMetaConfig::Mapping& c);
void Describe(Fields& f, ProgressivesMetaConfig& c);

}  // namespace velkor::jackpots
