#pragma once

#include "ui/dialogs/dialog.h"

#include <memory>

namespace velkor::ui {

/// Closes by itself when the network is back.
class ConnectionErrorDialog final : public Dialog {
 public:
  void OnFirstFrame() override;
};

/// Tells the player that the server doesn't know their account, with their support code. Whoever opens it follows it
/// with `ShowAccountResetConfirmation`, however it was closed.
class AccountResetDialog final : public Dialog {
 public:
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, AccountResetDialog& dialog);
  void ResetAccountButtonPressed() { OnClose(); }
};

/// The player starts over with a new account, or signs in to find the old one. `token` is kept until they have chosen.
void ShowAccountResetConfirmation(Services& services, std::shared_ptr<void> token);

/// Asks the player to sign in; its OK button and its two images start that.
class PanhandlingLoginDialog final : public Dialog {
 public:
  void OnFirstFrame() override;
};

}  // namespace velkor::ui
