#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Keeps what opens by itself, what the player has opened and automatic play out of each other's way: see "Who may open
/// now" in the README. Dialogs follow the rule without calls to this class.
class Interruptions {
 public:
  INJECT(Interruptions(IDialogQueueManager& dialogs)) : dialogs_(dialogs) {}

  /// A panel, menu or hint is open: nothing else opens by itself, and automatic play waits.
  [[nodiscard]] Subscriptions Open();
  /// Something will open at the next pause: automatic play waits for it.
  [[nodiscard]] Subscription Announce();

  bool IsAnythingOpen() const;
  /// Whether something may open by itself now: nothing is open, no spin is running and no screen is loading.
  bool IsPause() const;
  /// Whether automatic play may go on.
  bool IsPlayerFree() const;

 private:
  IDialogQueueManager& dialogs_;
  int open_ = 0, announced_ = 0;
};

}  // namespace velkor::ui
