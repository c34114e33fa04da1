/*
 * Shows the dialogs after a sign-in one at a time, each waiting until the player has pressed OK on
 * the one before.
 */
#include "social/auth/sign_in_messages.h"

#include "base/async/answer.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::social {

using ui::GenericDialog;

Task<> SignInMessages::CoShow(int64_t creditsAwarded) const {
  co_await CoShow("DIALOG/FACEBOOK_SYNCED_TITLE", "DIALOG/FACEBOOK_SYNCED_CONTENT", {});
  // An award of 0 ends after the first dialog; 500 brings a second one with 500 as its parameter.
  if (creditsAwarded <= 0) co_return;
  co_await CoShow("DIALOG/FACEBOOK_CHIPS_BONUS_TITLE", "DIALOG/FACEBOOK_CHIPS_BONUS_CONTENT", creditsAwarded);
}

Task<> SignInMessages::CoShow(std::string title, std::string message, FormatArgument argument) const {
  Answer<> closed;
  {
    GenericDialog dialog;
    dialog.title = std::move(title);
    dialog.message = std::move(message);
    dialog.messageParams = {std::move(argument)};
    dialog.ok = "META/UI_OK_BUTTON";
    // Pressing OK completes the answer awaited below.
    dialog.okPressed = [closed = closed.Giver()](ui::Dialog&) { closed(); };
    dialogs_.ShowDialog(ui::DialogPriority::WARNING, dialog);
  }
  co_await closed;
}

}  // namespace velkor::social
