/*
 * Opens games as whole screens in two steps. `StartAction` completes the action from the manifest
 * and dispatches a transition with it; `CoInitSubView` creates the screen object, with the adapter
 * and the game on it. The handle from `StartAction` is empty, so it gives the caller nothing to
 * wait for.
 */
#include "games/core/context/sub_view_game_engine_system.h"

#include "base/log/log.h"
#include "engine/scene/scene.h"
#include "framework/context.h"
#include "framework/event_manager.h"
#include "games/core/context/game_engine_sub_view_adapter.h"
#include "games/core/context/velkor_context_view.h"
#include "sequencer/routing/game_manifest_model.h"
#include "sequencer/routing/preset_event_action_loader.h"
#include "ui/navigation/transitions.h"

namespace velkor::games {

TaskHandle SubViewGameEngineSystem::StartAction(const sequencer::EventAction& requested) {
  sequencer::EventAction action = requested;
  if (action.systemType.empty()) {
    const auto game = games_.GetFromGameName(action.actionId);
    if (!game || !game->eventAction) {
      log_.Error("The game manifest has no game '{}'.", action.actionId);
      return {};
    }
    action = actions_.CreateEventAction(*game->eventAction);
    // The manifest's action replaces the requested one, so what belongs to this request has to be
    // carried over.
    action.isReroute = requested.isReroute;
    action.triggeringContext = requested.triggeringContext;
  }
  const bool needsManifest = action.systemType == "BasicSlots" || action.systemType == "BasicDice";
  const auto game = needsManifest ? games_.GetFromConfigId(action.actionId) : nullptr;
  // Only logged: the transition still goes ahead, with the action as it stands.
  if (needsManifest && !game) log_.Error("Missing Game Config in GameConfigsList! GameConfig:{}", action.actionId);
  // Without its modules, a slot would read its document and its replies as those of another kind.
  if (game && game->eventAction && action.bindingModules.empty())
    action.bindingModules = game->eventAction->bindingModules;
  events_.transitionSignal.Dispatch(action, transitions_.GetTransitionData(action));
  return {};
}

Task<GameObject*> SubViewGameEngineSystem::CoInitSubView(sequencer::EventAction action) {
  GameObject& screen = context_.Get<Scene>().Create(action.systemType, nullptr, &context_);
  try {
    // The adapter is added before `Create` runs, and the game has the screen as its parent, so
    // destroying the screen on failure clears up both.
    screen.AddComponent<GameEngineSubViewAdapter>().SetContextView(VelkorContextView::Create(context_, action, screen));
  } catch (...) {
    screen.Destroy();
    throw;
  }
  co_return &screen;
}

}  // namespace velkor::games
