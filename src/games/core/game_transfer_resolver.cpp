/*
 * Looks up the current game in the manifest by its `actionId`, picks one of its bonus games and
 * turns that entry's preset into an action, with the current action as its origin.
 */
#include "games/core/game_transfer_resolver.h"

#include "base/exceptions.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::games {

using sequencer::BonusGameManifestItem;

const BonusGameManifestItem* FindBonusGame(const sequencer::GameManifestItem& game, std::string_view trigger,
                                           std::string_view bonusId) {
  for (const std::string_view id : {bonusId, trigger}) {
    const auto found = std::ranges::find(game.bonusGames, id, &BonusGameManifestItem::id);
    // An empty id is passed over, so it can't match an entry whose own id is empty.
    if (!id.empty() && found != game.bonusGames.end()) return &*found;
  }
  return nullptr;
}

sequencer::EventAction GameTransferResolver::GetGameTransfer(std::string_view trigger, std::string_view bonusId) const {
  const std::string& configId = action_.Get().actionId;
  const auto game = games_.GetFromConfigId(configId);
  // Points into `game`, which therefore has to live until the action is created.
  const BonusGameManifestItem* bonus = game ? FindBonusGame(*game, trigger, bonusId) : nullptr;
  // Also covers an entry that was found but has no action to open.
  if (!bonus || !bonus->eventAction) {
    throw ConfigException(fmt::format("GameManifest item {}is missing BonusGame {} with trigger {} or id {}", configId,
                                      game && !game->bonusGames.empty() ? "Item" : "List", trigger, bonusId));
  }
  return actions_.CreateEventAction(*bonus->eventAction).WithOrigin(action_.Get());
}

}  // namespace velkor::games
