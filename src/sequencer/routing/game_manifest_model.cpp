/*
 * Loads the list of games, resolves the presets in their actions and answers lookups by name,
 * configuration id or action. CoLoad flattens games and their bonus games into one list of entries
 * in document order, each pointing to the game to return. The lookups differ only in the test they
 * pass to Find, and in whether the action's origin may decide between several hits.
 */
#include "sequencer/routing/game_manifest_model.h"

#include "base/exceptions.h"
#include "base/log/log.h"
#include "base/reflect/field_rules.h"
#include "config/configs_map.h"
#include "sequencer/routing/resolve_presets.h"

#include <algorithm>

namespace velkor::sequencer {

void Describe(Fields& f, BonusGameManifestItem& b) { f("Id", b.id)("EventAction", b.eventAction); }
void Describe(Fields& f, GameManifestItem& g) {
  f("Id", g.id)("ServerId", g.serverId)("EventAction", g.eventAction)("RequiredBundles", g.requiredBundles);
  f("BonusGames", g.bonusGames, Defines<"bonus game">)("Orientation", g.orientation);
}
void Describe(Fields& f, GameManifest& m) { f("GameConfigs", m.gameConfigs, DefinesForAll<"game">); }

Task<> GameManifestModel::CoLoad() {
  const auto published = co_await configs_.GetYendraConfig<GameManifest>(config::ConfigKeys::GameConfigsList);
  if (!published) co_return;
  // Presets are resolved in place through pointers into this copy, so the published document stays
  // as it was. Its vectors must not change size until that is done.
  const auto manifest = std::make_shared<GameManifest>(*published);
  std::vector<EventActionConfig*> withPreset;
  const auto note = [&](std::optional<EventActionConfig>& action) {
    if (action && !action->preset.empty()) withPreset.push_back(&*action);
  };
  for (GameManifestItem& item : manifest->gameConfigs) {
    note(item.eventAction);
    for (BonusGameManifestItem& bonus : item.bonusGames) note(bonus.eventAction);
  }
  co_await CoResolvePresets(configs_, std::move(withPreset));
  games_.clear();
  entries_.clear();
  // Each pointer refers to one item but shares ownership of the whole manifest, so a game held by
  // a caller stays valid after a reload. All games must be in the vector before the first Add,
  // because entries keep pointers to its elements and growth would move them.
  for (const GameManifestItem& item : manifest->gameConfigs) games_.emplace_back(manifest, &item);
  for (const Game& game : games_) {
    Add(game->id, game->eventAction, game);
    for (const BonusGameManifestItem& bonus : game->bonusGames) Add(bonus.id, bonus.eventAction, game);
  }
}

void GameManifestModel::Add(std::string_view id, const std::optional<EventActionConfig>& action, const Game& game) {
  // Added before the action is parsed, so a game with a missing or faulty action can still be
  // found by name, but not by action.
  Entry& entry = entries_.emplace_back(id, std::nullopt, &game);
  if (!action) return;
  try {
    entry.action.emplace(*action);
  } catch (const ConfigException& error) {
    log_.Error(error, "The game {} can't be opened.", id);
  }
}

GameManifestModel::Game GameManifestModel::Find(std::predicate<const Entry&> auto fits,
                                                std::string_view originId) const {
  const Game* first = nullptr;
  for (const Entry& entry : entries_) {
    if (!fits(entry)) continue;
    const auto& action = (*entry.game)->eventAction;
    // Say games "a" and "b" both contain the bonus game "wheel". An action for "wheel" with the
    // origin "b" returns "b" at once; with the origin "Unknown" the loop runs to its end and
    // returns "a", the first hit.
    if (!originId.empty() && action && action->actionId == originId) return *entry.game;
    if (!first) first = entry.game;
  }
  return first ? *first : nullptr;
}

GameManifestModel::Game GameManifestModel::GetFromGameName(std::string_view gameName) const {
  return Find([&](const Entry& entry) { return entry.id == gameName; });
}

GameManifestModel::Game GameManifestModel::GetFromConfigId(std::string_view configId) const {
  return Find([&](const Entry& entry) { return entry.action && entry.action->actionId == configId; });
}

GameManifestModel::Game GameManifestModel::GetFromConfigId(const EventAction& action) const {
  return Find([&](const Entry& entry) { return entry.action && entry.action->actionId == action.actionId; },
              action.Origin().actionId);
}

GameManifestModel::Game GameManifestModel::GetFromAction(const EventAction& action, bool checkActionId) const {
  return Find([&](const Entry& entry) { return entry.action && entry.action->Matches(action, checkActionId); },
              checkActionId ? action.Origin().actionId : "");
}

}  // namespace velkor::sequencer
