/*
 * Finds bonus games in the manifest of the current game and turns them into actions that have the
 * slot's own action as their origin. The system of a manifest item separates two kinds:
 * GetRerouteTransfer accepts Game, and the other lookups accept AdditiveGame. GetRerouteTransfer
 * and GetPendingSubGame start from the loaded state, HasWonSubGame from the events of a spin.
 */
#include "games/slots/machine/slot_bonus_games.h"

#include "base/exceptions.h"
#include "games/core/game_transfer_resolver.h"
#include "games/core/spins/spin_event_data.h"
#include "games/slots/model/replies/slots_replies.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::slots {

using sequencer::BonusGameManifestItem;
using sequencer::EventActionSystem;

namespace {

// True also means that eventAction is set, which the callers rely on when they dereference it.
bool HasSystem(const BonusGameManifestItem& bonus, EventActionSystem system) {
  return bonus.eventAction && bonus.eventAction->system == EnumName(system);
}

}  // namespace

const BonusGameManifestItem* FindAdditiveBonusGame(const sequencer::GameManifestItem& game, std::string_view trigger,
                                                   std::string_view bonusId) {
  const BonusGameManifestItem* found = nullptr;
  for (const BonusGameManifestItem& bonus : game.bonusGames) {
    if (!HasSystem(bonus, EventActionSystem::AdditiveGame)) continue;
    // A matching id ends the search, while a matching trigger is kept as a fallback and a later
    // one replaces it. With items "wheel" and "wheel_2" and the trigger "wheel", the id "wheel_2"
    // gives the second item and an empty id the first.
    if (!bonusId.empty() && bonus.id == bonusId) return &bonus;
    if (bonus.id == trigger) found = &bonus;
  }
  return found;
}

sequencer::RerouteTransfer SlotBonusGames::GetRerouteTransfer() {
  const BasicSlotsState& state = state_.Get();
  const auto game = games_.GetFromConfigId(action_.Get().actionId);
  if (state.bonusGame.empty() || !game) return {};
  const BonusGameManifestItem* bonus = games::FindBonusGame(*game, state.bonusGame, state.bonusId);
  if (!bonus || !HasSystem(*bonus, EventActionSystem::Game)) return {};
  return {true, actions_.CreateEventAction(*bonus->eventAction).WithOrigin(action_.Get())};
}

std::optional<sequencer::EventAction> SlotBonusGames::GetPendingSubGame() const {
  const BasicSlotsState& state = state_.Get();
  if (state.bonusGame.empty()) return std::nullopt;
  const auto game = games_.GetFromConfigId(action_.Get().actionId);
  const BonusGameManifestItem* bonus = game ? FindAdditiveBonusGame(*game, state.bonusGame, state.bonusId) : nullptr;
  // A bonus game whose system is Game isn't found here and throws as well.
  if (!bonus) throw ConfigException(fmt::format("Missing GameDependency with trigger '{}'.", state.bonusGame));
  return actions_.CreateEventAction(*bonus->eventAction).WithOrigin(action_.Get()).WithIsReroutable(true);
}

bool SlotBonusGames::HasWonSubGame(const games::ReelSpinEvents& events) const {
  const auto* bonus = events.Find<games::BonusGameSpinEventData>();
  if (!bonus) return false;
  const auto game = games_.GetFromConfigId(action_.Get().actionId);
  // A game without a matching item gives false, not an exception, and CoStartWon then expects a
  // change of screen.
  return game && FindAdditiveBonusGame(*game, bonus->trigger, bonus->bonusId);
}

}  // namespace velkor::slots
