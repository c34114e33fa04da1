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
  /// The game goes on only when the player has closed what is open: a slot's big button says "Continue".
  [[nodiscard]] Subscription WaitForPlayer();
  /// Call it before you show what a spin has brought. Waits until the player has closed panels and dialogs. Dialogs
  /// that they ask for in a panel open meanwhile.
  Task<> CoWaitForFreeScreen();
  /// Panels, menus and hints close when it is dispatched.
  ReadOnlySignal<>& ClosingSignal() { return closing_; }

  bool IsWaitingForPlayer() const { return waiting_ > 0 && IsAnythingOpen(); }
  /// That may have changed.
  ReadOnlySignal<>& WaitingSignal() { return waitingChanged_; }
  /// Other than dialogs.
  bool IsAnythingOpen() const { return open_ > 0; }
  /// No panel, menu, hint or dialog is open.
  bool IsScreenFree() const;
  /// Whether something may open by itself now: nothing is open, no spin is running and no screen is loading.
  bool IsPause() const;
  /// Whether automatic play may go on.
  bool IsPlayerFree() const;

 private:
  Subscription Count(int& count);

  IDialogQueueManager& dialogs_;
  int open_ = 0, announced_ = 0, waiting_ = 0;
  Signal<> closing_, waitingChanged_;
};

}  // namespace velkor::ui
