#include "ui/dialogs/interruptions.h"

#include "ui/dialogs/i_dialog_queue_manager.h"

namespace velkor::ui {

Subscriptions Interruptions::Open() {
  ++open_;
  Subscriptions whileOpen;
  whileOpen += Subscription([this] { --open_; });
  // What comes of a purchase in a panel may open over it.
  whileOpen += dialogs_.SuppressDialogsUnderPriority(DialogPriority::PURCHASE, false);
  return whileOpen;
}

Subscription Interruptions::Announce() {
  ++announced_;
  return Subscription([this] { --announced_; });
}

bool Interruptions::IsAnythingOpen() const { return open_ > 0 || dialogs_.IsDialogVisible(); }

bool Interruptions::IsPause() const {
  return dialogs_.AreDialogsFinished() && dialogs_.GetAllowedPriority() == DialogPriority::NONE;
}

bool Interruptions::IsPlayerFree() const { return open_ == 0 && announced_ == 0 && dialogs_.AreDialogsFinished(); }

}  // namespace velkor::ui
