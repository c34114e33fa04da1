/*
 * Three counters record what stands in the way, and the subscriptions handed out own the counts:
 * each adds one when made and takes it off when it ends. The questions about the screen combine
 * these counters with the state of the dialog queue.
 */
#include "ui/dialogs/interruptions.h"

#include "base/async/task_loop.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::ui {

Subscriptions Interruptions::Open() {
  Subscriptions whileOpen;
  whileOpen += Count(open_);
  whileOpen += dialogs_.SuppressDialogsUnderPriority(DialogsHeldBackBy::Panel);
  return whileOpen;
}

Subscription Interruptions::Announce() { return Count(announced_); }
Subscription Interruptions::WaitForPlayer() { return Count(waiting_); }

Subscription Interruptions::Count(int& count) {
  ++count;
  waitingChanged_.Dispatch();
  // It refers to a member of this object, so it has to end before the object does.
  return Subscription([this, &count] {
    --count;
    waitingChanged_.Dispatch();
  });
}

Task<> Interruptions::CoWaitForFreeScreen() {
  const Subscription waiting = WaitForPlayer();
  Subscription dialogsHeldBack;
  // The hold stays until the wait ends, even if the panel closes first.
  if (IsAnythingOpen()) dialogsHeldBack = dialogs_.SuppressDialogsUnderPriority(DialogsHeldBackBy::AwaitedPanel);
  co_await Until([this] { return IsScreenFree(); });
}

bool Interruptions::IsScreenFree() const { return !IsAnythingOpen() && !dialogs_.IsDialogVisible(); }

bool Interruptions::IsPause() const {
  return dialogs_.AreDialogsFinished() && dialogs_.GetAllowedPriority() == DialogPriority::NONE;
}

bool Interruptions::IsPlayerFree() const { return open_ == 0 && announced_ == 0 && dialogs_.AreDialogsFinished(); }

}  // namespace velkor::ui
