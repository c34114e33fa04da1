/*
 * Sorts actions by the kind of screen they open and turns the remembered ones into names. A name
 * is looked for in a fixed order: no action, then the home preset, then the games.
 */
#include "sequencer/campaigns/tessivar_view_state_model.h"

#include "base/log/log.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::sequencer {

bool TessivarViewStateModel::SystemIsView(EventActionSystem system) {
  using enum EventActionSystem;
  return system == Game || system == Lobby || system == Rewards || system == Wallet || system == Lobby2 ||
         system == SagaMap;
}

bool TessivarViewStateModel::TriggersUnasked(const EventAction& element) {
  // An additive game counts here although `SystemIsView` leaves it out.
  return SystemIsView(element.system) || element.system == EventActionSystem::AdditiveGame;
}

void TessivarViewStateModel::Reset() {
  // The system of an empty action is `None`, so `IsFirstView` holds again.
  currentAction = previousAction = EventAction();
  currentGameId.clear();
}

std::string TessivarViewStateModel::NameOf(const EventAction& action, std::string_view which) const {
  if (action.system == EventActionSystem::None) return "None";
  if (presets_.GetActionFromPreset(EventActionPreset::Home).Matches(action, true)) return "Home";
  // The search that also checks the action id comes first, so the looser one is used only when
  // that finds no game.
  for (const bool checksActionId : {true, false}) {
    if (const auto game = games_.GetFromAction(action, checksActionId)) return game->id;
  }
  log_.Warn("TessivarViewStateModel: Can not find current GameName from {} Action:{}", which, action.ToString());
  return {};
}

}  // namespace velkor::sequencer
