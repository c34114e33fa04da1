#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "network/forward.h"

#include <memory>

namespace velkor::network {

/// Hands the start-up reply to the features that keep a part of the player's state, at every start and restart. The
/// steps run in the order of these members. The start waits for the tasks of one step before it begins the next.
struct StartupReplySteps {
  INJECT(StartupReplySteps(CoroutineRunner& runner)) : progressivePools(runner), quests(runner) {}

  // The server time is set.
  Signal<const StartUpResponse&> hourlyBonus;
  Signal<const StartUpResponse&> punchCard;  // `EventManager::pellaqAwardsAvailableChanged` follows
  // The player's level is set.
  Signal<const StartUpResponse&> purchaseBonus;
  // Analytics events name the player.
  CoroutineSignal<std::shared_ptr<const StartUpResponse>> progressivePools;
  CoroutineSignal<std::shared_ptr<const StartUpResponse>> quests;
  // The locale is set and the common block is applied.
  Signal<> applied;
};

}  // namespace velkor::network
