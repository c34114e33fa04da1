#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "lobby/forward.h"
#include "sequencer/params/event_params.h"

#include <functional>
#include <string_view>

namespace velkor::lobby {

/// What the controllers of a card have in common: raising its events, level locks, and opening a game or feature.
class CardActions {
 public:
  using Dependencies =
      Uses<EventManager, sequencer::IActionRouter, sequencer::ICommonEventParamsFactory, sequencer::IEventExecutor,
           network::INetworkErrorHandler, network::NetworkManager, sequencer::PresetEventActionLoader>;

  INJECT(CardActions(Dependencies services, const player::UnlockablesManager& unlockables,
                     player::ContentUnlockCheat& cheat))
      : services_(services), unlockables_(unlockables), cheat_(cheat) {}

  void Raise(std::string_view event, const sequencer::EventParamsOverlay& fill = {});

  bool IsUnlocked(std::string_view name) const;
  /// `whenUnknown` for a name without an unlock entry.
  int GetUnlockLevel(std::string_view name, int whenUnknown = 0) const;
  /// Calls the listener whenever `IsUnlocked` may have changed.
  Subscriptions WatchUnlocks(const std::function<void()>& listener);

  /// If the device is offline, tells the player and returns false.
  bool RequireNetwork();
  /// Closes the current dialog, then starts the action.
  void Open(const sequencer::EventAction& action);

 private:
  Dependencies services_;
  const player::UnlockablesManager& unlockables_;
  player::ContentUnlockCheat& cheat_;
};

}  // namespace velkor::lobby
