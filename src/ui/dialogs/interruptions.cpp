#include "ui/dialogs/interruptions.h"

#include "base/async/task_loop.h"
#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::ui {

Subscriptions Interruptions::Open() {
  ++open_;
  Subscriptions whileOpen;
  whileOpen += Subscription([this] { --open_; });
  whileOpen += dialogs_.SuppressDialogsUnderPriority(DialogPriority::PURCHASE, DialogsHeldBackBy::Panel);
  return whileOpen;
}

Subscription Interruptions::Announce() {
  ++announced_;
  return Subscription([this] { --announced_; });
}

Task<> Interruptions::CoWaitForFreeScreen() {
  co_await Until([this] { return !IsAnythingOpen() && !dialogs_.IsDialogVisible(); });
}

bool Interruptions::IsPause() const {
  return dialogs_.AreDialogsFinished() && dialogs_.GetAllowedPriority() == DialogPriority::NONE;
}

bool Interruptions::IsPlayerFree() const { return open_ == 0 && announced_ == 0 && dialogs_.AreDialogsFinished(); }

}  // namespace velkor::ui
