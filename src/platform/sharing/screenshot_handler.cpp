/*
 * Turns the bridge's screenshot event into one analytics event. `Init` subscribes; on each capture
 * the registered describers fill in the details for the current screen, and the current dialog
 * adds its name. The event is sent even when there is neither screen nor dialog.
 */
#include "platform/sharing/screenshot_handler.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "framework/feature_registry.h"
#include "platform/native_bridge.h"
#include "platform/sharing/screen_describers.h"
#include "ui/dialogs/lunet_dialog_controller.h"
#include "ui/navigation/i_main_controller.h"

namespace velkor::platform {
namespace {

/// An element dialog's document, or another dialog's class.
std::string NameOf(const ui::IActiveDialog& dialog) {
  if (const auto* element = dynamic_cast<const ui::LunetDialogController*>(&dialog)) return element->GetConfigName();
  // A cast of a reference, so a dialog that isn't a `Component` throws `std::bad_cast`.
  const std::string_view name = dynamic_cast<const Component&>(dialog).Type().key->name;
  // Drops the namespaces: "ui::HelpDialog" gives "HelpDialog". Without a colon, `rfind` returns
  // `npos`, adding 1 wraps it to 0, and the whole name remains.
  return std::string(name.substr(name.rfind(':') + 1));
}

}  // namespace

void ScreenshotHandler::Init() {
  screenshots_ = services_.Get<NativeBridge>().ScreenshotCapturedEvent().AddListener([this] { LogScreenshot(); });
}

void ScreenshotHandler::LogScreenshot() const {
  analytics::AWSBIEventDetails details;
  if (const ui::ISubViewController* screen = services_.Get<ui::IMainController>().GetSubview()) {
    // All describers run on the same details, which works because each ignores screens that aren't
    // its own. Lobbies run last and would win if both wrote a field.
    const auto& describers = services_.Get<FeatureRegistry>().Table<ScreenDescribers>();
    for (const auto describe : describers.games) describe(*screen, details);
    for (const auto describe : describers.lobbies) describe(*screen, details);
  }
  if (const auto* dialog = services_.Get<ui::IDialogQueueManager>().CurrentDialog())
    details.dialogName = NameOf(*dialog);
  services_.Get<analytics::IEventTracker>().LogEvent(analytics::BIEventsList::ScreenshotTaken, details);
}

}  // namespace velkor::platform
