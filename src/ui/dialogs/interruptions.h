#pragma once

#include "base/async/signal.h"
#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "ui/forward.h"

namespace velkor::ui {

/// Keeps what opens by itself, what the player has opened, what a spin has brought and automatic play out of each
/// other's way: see "Who may open now" in the README. Dialogs follow the rules without calls to this class.
class Interruptions {
 public:
  INJECT(Interruptions(IDialogQueueManager& dialogs)) : dialogs_(dialogs) {}

  /// A panel, menu or hint has opened: nothing else opens by itself, and what a spin has brought waits.
  [[nodiscard]] Subscriptions Open();
  /// Something will open at the next pause: automatic play waits for it.
  [[nodiscard]] Subscription Announce();

  /// The player goes on playing, or back.
  void ClosePanels() { closing_.Dispatch(); }
  /// Call it before you show what a spin has brought. Waits until the player has closed panels and dialogs.
  Task<> CoWaitForFreeScreen();
  /// Panels, menus and hints close when it is dispatched.
  ReadOnlySignal<>& ClosingSignal() { return closing_; }

  /// Other than dialogs.
  bool IsAnythingOpen() const { return open_ > 0; }
  /// Whether something may open by itself now: nothing is open, no spin is running and no screen is loading.
  bool IsPause() const;
  /// Whether automatic play may go on.
  bool IsPlayerFree() const;

 private:
  IDialogQueueManager& dialogs_;
  int open_ = 0, announced_ = 0;
  Signal<> closing_;
};

}  // namespace velkor::ui
