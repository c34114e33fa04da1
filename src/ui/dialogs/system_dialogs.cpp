/*
 * Lets the player out of a lost connection, an unknown account or a missing sign-in. For an
 * unknown account, both ways out end in a restart of the app: a reset drops the account and the
 * session first, a sign-in waits for the login flow. Sign-ins from the account dialogs run on the
 * shared `CoroutineRunner`, because the dialog that asked for them is closing. Callbacks that can
 * run that late hold a copy of the services, not the dialog.
 */
#include "ui/dialogs/system_dialogs.h"

#include "config/localizer.h"
#include "engine/device/device.h"
#include "engine/templates/fields.h"
#include "framework/event_manager.h"
#include "network/account/i_sign_in_flow.h"
#include "network/controllers/startup_reply_steps.h"
#include "network/session_controller.h"
#include "network/transport/request.h"
#include "player/player_progress_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

#include <string>
#include <utility>

namespace velkor::ui {
namespace {

/// The refused call still waits, until a restart ends it. An optional sign-in that succeeds begins one by itself. One
/// that has failed doesn't, nor one that finds the account accepted again, since another call has succeeded.
Task<> CoSignInAndRestart(SystemDialogsServices services) {
  auto& events = services.Get<EventManager>();
  bool hasRestarted = false;
  // Notes a restart that the sign-in begins by itself, so that the end of this task doesn't ask
  // for a second one. It is declared after the flag that its listener writes, and is therefore
  // destroyed before it. The listener starts no work and returns an empty handle.
  const Subscription restart = events.restartAppWithLoadAndStartup.AddListener([&hasRestarted](const auto&) {
    hasRestarted = true;
    return TaskHandle();
  });
  co_await services.Get<network::ISignInFlow>().Login(network::sign_in_origin::kAccountReset);
  if (!hasRestarted) events.restartAppWithStartup.Dispatch();
}

void StartSignIn(SystemDialogsServices services) {
  services.Get<CoroutineRunner>().Start(CoSignInAndRestart(services));
}

std::string SupportCode(SystemDialogsServices services) {
  return services.Get<player::PlayerProgressManager>().GetAccountSupportCode();
}

}  // namespace

void ConnectionErrorDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  Keep(services_.Get<EventManager>().networkRestoredSignal.AddListener([this] { OnOk(); }));
  Keep(services_.Get<network::StartupReplySteps>().applied.AddListener([this] { OnOk(); }));
}

void AccountResetDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  // The values go in by position: the support code first, the support's address second.
  // Translations of the message rely on that order.
  SetMessage(false, Texts().ReplaceTokens(GetMessage(),
                                          {SupportCode(services_), Texts().GetTranslation("DIALOG/SUPPORT_ADDRESS")}));
}

void AccountResetDialog::SignInButtonPressed() {
  // This has to be set before `OnClose`, so that the dismissal finds it.
  SetDismissedCallback([services = services_] { StartSignIn(services); });
  OnClose();
}

// The dialog stays open, so the player can still reset or sign in after writing.
void AccountResetDialog::SupportButtonPressed() { WriteToSupport(services_, SupportCode(services_)); }

void Describe(Fields& f, AccountResetDialog& dialog) {
  Describe(f, static_cast<Dialog&>(dialog));
  f.Message("ResetAccountButtonPressed", &AccountResetDialog::ResetAccountButtonPressed);
  f.Message("SignInButtonPressed", &AccountResetDialog::SignInButtonPressed);
  f.Message("SupportButtonPressed", &AccountResetDialog::SupportButtonPressed);
}

void ShowAccountResetConfirmation(SystemDialogsServices services, std::shared_ptr<void> token) {
  GenericDialog dialog;
  dialog.title = "DIALOG/ACCOUNT_RESET_TITLE";
  dialog.message = "DIALOG/ACCOUNT_RESET_CONTENT";
  dialog.ok = "META/UI_RESET_BUTTON";
  dialog.cancel = "META/UI_CANCEL_BUTTON";
  // With the close button hidden and the escape key off, the player has to choose one of the two
  // buttons.
  dialog.hideCloseButton = true;
  dialog.shown = [](Dialog& shown) { shown.SetAllowCloseByEscapeKey(false); };  // without an account nobody can play
  // The token lives in this callback, so whatever it guards is held for as long as the dialog
  // keeps the callback.
  dialog.okPressed = [services, token = std::move(token)](Dialog&) {
    // The restart comes last: the new startup must find neither the old account nor a session that
    // belongs to it.
    services.Get<player::PlayerProgressManager>().ResetAccount();
    // A call in the background may have opened another session for the old account.
    services.Get<network::SessionController>().SessionExpired();
    services.Get<EventManager>().restartAppWithStartup.Dispatch();
  };
  // Cancelling doesn't lead back to the previous dialog. It starts the sign-in, the only other way
  // to an account.
  dialog.cancelPressed = [services](Dialog&) { StartSignIn(services); };
  services.Get<ILegacyDialogFactory>().ShowCustomGenericDialog(DialogPriority::ERROR,
                                                               "Prefabs/Dialogs/DestructiveQuestion", dialog);
}

void WriteToSupport(SystemDialogsServices services, const std::string& supportCode) {
  const auto& texts = services.Get<config::Localizer>();
  // The subject is escaped because a space or an `&` in a translation would break the address or
  // end the subject early.
  services.Get<Device>().OpenAddress(
      fmt::format("mailto:{}?subject={}", texts.GetTranslation("DIALOG/SUPPORT_ADDRESS"),
                  network::EscapeUri(texts.GetTranslation("DIALOG/SUPPORT_CODE", {supportCode}))));
}

void ShowUnopenedAddress(ILegacyDialogFactory& dialogs, std::string_view address) {
  if (address.starts_with("mailto:")) return;  // see `WriteToSupport`
  GenericDialog dialog;
  dialog.title = "DIALOG/ADDRESS_NOT_OPENED_TITLE";
  dialog.message = "DIALOG/ADDRESS_NOT_OPENED_CONTENT";
  // The query is cut off to keep the address readable: "page?id=3" is shown as "page". Without a
  // `?`, `find` returns `npos` and `substr` takes the whole address.
  dialog.messageParams = {std::string(address.substr(0, address.find('?')))};
  dialog.ok = "META/UI_OK_BUTTON";
  dialogs.ShowDialog(DialogPriority::ERROR, dialog);
}

void PanhandlingLoginDialog::OnFirstFrame() {
  Dialog::OnFirstFrame();
  // Captures the sign-in flow and not the dialog, so the same handler can be copied to both images
  // and the OK button.
  const auto connect = [&signIn = services_.Get<network::ISignInFlow>()] {
    signIn.Login(network::sign_in_origin::kSignInPrompt);
  };
  for (const char* name : {"FacebookImage1", "FacebookImage2"}) {
    auto* button =
        FindComponent<BaseButton>(Object(), fmt::format("Body/InnerContentArea/InnerTextBackground/{}", name));
    // A layout may lack either image; the OK button works without them.
    if (button) Keep(button->ButtonPressedEvent().AddListener(connect));
  }
  SetOkCallback([connect](Dialog&) { connect(); });
}

}  // namespace velkor::ui
