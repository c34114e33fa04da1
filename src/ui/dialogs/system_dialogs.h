#pragma once

#include "ui/dialogs/dialog.h"
#include "ui/forward.h"

#include <memory>
#include <string>
#include <string_view>

namespace velkor::ui {

using SystemDialogsServices = Uses<CoroutineRunner, Device, EventManager, ILegacyDialogFactory, network::ISignInFlow,
                                   config::Localizer, player::PlayerProgressManager, network::SessionController>;

/// Closes by itself when the network is back, or the game server has sent the player's state.
class ConnectionErrorDialog final : public With<Dialog, EventManager, network::StartupReplySteps> {
 public:
  void OnFirstFrame() override;
};

/// Tells the player that the server doesn't know their account: the support can help, signing in may find it, or they
/// start over. Whoever opens it follows it with `ShowAccountResetConfirmation`, unless the player signs in.
class AccountResetDialog final : public With<Dialog, SystemDialogsServices> {
 public:
  void OnFirstFrame() override;

 private:
  friend void Describe(Fields& f, AccountResetDialog& dialog);
  void ResetAccountButtonPressed() { OnClose(); }
  void SignInButtonPressed();
  void SupportButtonPressed();
};

/// The player starts over with a new account, or signs in to find the old one. `token` is kept until they have chosen.
void ShowAccountResetConfirmation(SystemDialogsServices services, std::shared_ptr<void> token);

/// Starts an e-mail to the support. Dialogs that offer it also show the address, for players without a mail program.
void WriteToSupport(SystemDialogsServices services, const std::string& supportCode);

/// Tells the player where the page is that no browser has opened.
void ShowUnopenedAddress(ILegacyDialogFactory& dialogs, std::string_view address);

/// Asks the player to sign in; its OK button and its two images start that.
class PanhandlingLoginDialog final : public With<Dialog, network::ISignInFlow> {
 public:
  void OnFirstFrame() override;
};

}  // namespace velkor::ui
