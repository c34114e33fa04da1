/*
 * Serves support requests with a dialog in the game's own queue and reports its beginning and end
 * to the callback, as well as an unread count of zero. `Install` has to come first, because the
 * callback is used without a check. The player's support code travels from the config's metadata
 * into the dialog's text and on to the contact button.
 */
#include "platform/support/local_support_desk.h"

#include "config/localizer.h"
#include "framework/config_manager.h"
#include "platform/support/helpshift_callback.h"
#include "ui/dialogs/dialog.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"
#include "ui/dialogs/system_dialogs.h"
#include "ui/widgets/buttons/base_button.h"
#include "ui/widgets/widget_parts.h"

namespace velkor::platform {

void LocalSupportDesk::ShowFAQs(const std::string& /*language*/, const Json& config) {
  // A copy, because the button's listener uses the code after `config` may be gone. A missing code
  // becomes an empty text.
  const std::string code(config["hs-custom-metadata"]["accountSupportCode"].AsText(""));
  const auto setUp = [this, code](ui::Dialog& dialog) {
    callback_->HelpshiftSessionBegan("");
    dialog.SetMessage(true, "DIALOG/SUPPORT_DETAILS",
                      {services_.Get<config::Localizer>().GetTranslation("DIALOG/SUPPORT_ADDRESS"), code});
    dialog.SetDismissedCallback([this] { callback_->HelpshiftSessionEnded(""); });
    if (auto* button = ui::ComponentOf<ui::BaseButton>(dialog.Object().FindDeep("Contact"))) {
      // One member holds the subscription, so the listener of a new dialog replaces the one
      // before.
      contact_ = button->ButtonPressedEvent().AddListener([this, code] { ui::WriteToSupport(services_, code); });
    }
  };
  // A phone's desk covers whatever is open. A dialog would wait behind one of its own priority, so that one closes.
  auto& queue = services_.Get<ui::IDialogQueueManager>();
  // Null when no dialog is open or the open one is of another type; then nothing is closed.
  const auto* open = dynamic_cast<ui::Dialog*>(queue.CurrentDialog());
  if (open && open->GetPriority() == ui::DialogPriority::WARNING) queue.CloseCurrentDialog(false);
  services_.Get<ui::ILegacyDialogFactory>().ShowDialogInAssetBundle(
      ui::DialogPriority::WARNING, services_.Get<ConfigManager>().Config().bundleRootPath + "/_dialogs/_main/share",
      "SupportDeskDialog", setUp);
}

void LocalSupportDesk::RequestUnreadMessagesCount() { callback_->DidReceiveUnreadMessagesCount("0"); }

}  // namespace velkor::platform
