/*
 * Shows the player how a purchase ended, always at purchase priority, and gives a failed one a way
 * to customer support. The failure dialog's cancel button doubles as the support button. It leads
 * to the help screens or to a web address, as configuration decides.
 */
#include "commerce/purchases/purchase_messages.h"

#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "network/transport/request.h"
#include "platform/support/helpshift_manager.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::commerce {

namespace {

void OpenSupport(PurchaseFailureServices services) {
  services.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::PurchaseSupport);
  const AppConfig& app = services.Get<ConfigManager>().Config();
  if (app.helpshiftEnabled) return services.Get<platform::HelpshiftManager>().ShowFAQs({"purchase_support"});
  const std::string address = services.Get<config::Localizer>().GetTranslation("DIALOG/PURCHASE_ERROR_HELP_SHIFT_URL");
  // The address is itself a translated text, so it can differ by language, and is resolved against
  // the network endpoint.
  services.Get<Device>().OpenAddress(network::ResolveUri(app.networkEndpoint, address));
}

}  // namespace

void ShowPurchaseMessage(ui::DialogServices services, std::string message) {
  ui::ShowMessage(services, ui::DialogPriority::PURCHASE, "DIALOG/PURCHASE_TITLE", std::move(message));
}

void ShowPurchaseFailure(PurchaseFailureServices services) {
  ui::GenericDialog dialog;
  dialog.title = "DIALOG/PURCHASE_TITLE";
  dialog.message = "DIALOG/PURCHASE_FAILED";
  dialog.ok = "META/UI_OK_BUTTON";
  dialog.cancel = "META/MENU_SUPPORT";
  // A close button would therefore open support for a player who only wanted the dialog gone.
  dialog.hideCloseButton = true;  // closing counts as cancelling
  dialog.cancelPressed = [services](ui::Dialog&) { OpenSupport(services); };
  services.Get<ui::ILegacyDialogFactory>().ShowDialog(ui::DialogPriority::PURCHASE, dialog);
}

}  // namespace velkor::commerce
