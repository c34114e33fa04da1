#pragma once

#include "base/reflect/inject.h"
#include "framework/i_loadable.h"
#include "sequencer/forward.h"
#include "sequencer/routing/event_action.h"

#include <concepts>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

enum class GameOrientation { Landscape, Portrait };
ENUM_NAMES(GameOrientation, Landscape, Portrait)

/// A game that runs inside another.
struct BonusGameManifestItem {
  std::string id;
  std::optional<EventActionConfig> eventAction;  // opens it; its `actionId` is also the id of the game's configuration
};
void Describe(Fields& f, BonusGameManifestItem& b);

struct GameManifestItem {
  std::string id;  // for lobby cards and navigation
  std::string serverId;
  std::optional<EventActionConfig> eventAction;
  std::vector<std::string> requiredBundles;  // asset bundles without which it can't open
  std::vector<BonusGameManifestItem> bonusGames;
  GameOrientation orientation = GameOrientation::Landscape;
};
void Describe(Fields& f, GameManifestItem& g);

/// The document "GameManifest".
struct GameManifest {
  std::vector<GameManifestItem> gameConfigs;
};
void Describe(Fields& f, GameManifest& m);

/// All games that players can open. Whoever looks for a bonus game finds the game in which it runs: of several, the one
/// that the action comes from. Otherwise the first in the document counts; null when there is none.
class GameManifestModel final : public ILoadable {
 public:
  using Game = std::shared_ptr<const GameManifestItem>;

  INJECT(GameManifestModel(config::ConfigsMap& configs, Named<Logger, "STARTUP"> log)) : configs_(configs), log_(log) {}

  Task<> CoLoad() override;

  Game GetFromGameName(std::string_view gameName) const;
  Game GetFromConfigId(std::string_view configId) const;
  Game GetFromConfigId(const EventAction& action) const;
  Game GetFromAction(const EventAction& action, bool checkActionId) const;
  const std::vector<Game>& GetAll() const { return games_; }

 private:
  /// A game or a bonus game.
  struct Entry {
    std::string_view id;
    std::optional<EventAction> action;
    const Game* game;
  };
  void Add(std::string_view id, const std::optional<EventActionConfig>& action, const Game& game);
  Game Find(std::predicate<const Entry&> auto fits, std::string_view originId = {}) const;

  config::ConfigsMap& configs_;
  Logger& log_;
  std::vector<Game> games_;
  std::vector<Entry> entries_;
};

}  // namespace velkor::sequencer
