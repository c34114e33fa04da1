/*
 * Shared operations for the controllers of lobby cards, built on the sequencer, the unlock data
 * and the network services. `Raise` and `Open` check neither locks nor connection, so a caller
 * that depends on these asks `IsUnlocked` and `RequireNetwork` first.
 */
#include "lobby/cards/card_actions.h"

#include "framework/event_manager.h"
#include "network/i_network_error_handler.h"
#include "network/transport/network_manager.h"
#include "player/content_unlock_cheat.h"
#include "player/unlockables_manager.h"
#include "sequencer/params/event_params_factory.h"
#include "sequencer/playback/event_executor.h"
#include "sequencer/routing/i_action_router.h"
#include "sequencer/routing/preset_event_action_loader.h"

namespace velkor::lobby {

void CardActions::Raise(std::string_view event, const sequencer::EventParamsOverlay& fill) {
  const auto params = services_.Get<sequencer::ICommonEventParamsFactory>().CreateEventParams();
  // Runs after the common parameters are made, so the caller can add to them or change them. An
  // empty function must be skipped, as calling it would throw.
  if (fill) fill(*params);
  services_.Get<sequencer::IEventExecutor>().DoEvent(event, params);
}

bool CardActions::IsUnlocked(std::string_view name) const {
  // The cheat unlocks every name, whatever the player's level.
  return cheat_.IsOn() || unlockables_.IsGameOrMetaFeatureUnlock(name);
}

int CardActions::GetUnlockLevel(std::string_view name, int whenUnknown) const {
  const int level = unlockables_.GetUnlockLevelForGameOrMetaFeature(name);
  // Replaces the marker for a missing entry, so callers don't take it for a real level.
  return level == player::UnlockablesManager::kNeverUnlocked ? whenUnknown : level;
}

// Watches both inputs of `IsUnlocked`, the cheat and the user's level. The level itself is
// dropped, and the listener is copied because the reference may not outlive this call.
Subscriptions CardActions::WatchUnlocks(const std::function<void()>& listener) {
  Subscriptions subscriptions;
  subscriptions += cheat_.Changed().AddListener(listener);
  subscriptions += services_.Get<EventManager>().updatedUserLevelSignal.AddListener([listener](int) { listener(); });
  return subscriptions;
}

bool CardActions::RequireNetwork() {
  if (services_.Get<network::NetworkManager>().IsReachable()) return true;
  services_.Get<network::INetworkErrorHandler>().ShowNetworkUnreachableDialog({}, {});
  return false;
}

void CardActions::Open(const sequencer::EventAction& action) {
  constexpr auto kClose = sequencer::EventActionPreset::CloseCurrentDialog;
  auto& router = services_.Get<sequencer::IActionRouter>();  // first: the card may be in that dialog
  // Closing may destroy this object along with its card, so the line after it uses the local
  // router and no member. Without a preset for closing, the action simply starts.
  if (services_.Get<sequencer::PresetEventActionLoader>().HasPreset(kClose)) router.StartAction(kClose);
  router.StartAction(action);
}

}  // namespace velkor::lobby
