/*
 * Offers a link to the device's share sheet and falls back to the clipboard with a notice. The
 * sheet's outcome arrives separately as JSON and becomes an analytics event; the clipboard path
 * reports none here.
 */
#include "platform/sharing/native_share_controller.h"

#include "analytics/events/bi_event_details.h"
#include "analytics/events/bi_events_list.h"
#include "analytics/i_event_tracker.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "engine/device/device_info.h"
#include "platform/native_bridge.h"
#include "ui/dialogs/i_legacy_dialog_factory.h"

namespace velkor::platform {

void NativeShareController::ShareText(const std::string& text, const std::string& subject, const std::string& url) {
  if (bridge_.Info().platform == Platform::Android) log_.Info("Start native share android.");
  // True ends the call here, so the clipboard and the notice serve only when no sheet was shown.
  // The sheet gets the subject and the link, but not the text.
  if (bridge_.ShowShareSheet(subject, url)) return;

  log_.Info("Sharing \"{}\": {}", subject, url);
  bridge_.CopyTextToClipboard(text + " " + url);
  ui::GenericDialog notice;
  notice.title = "DIALOG/SHARE_COPIED_TITLE";
  notice.message = "DIALOG/SHARE_COPIED_CONTENT";
  notice.ok = "META/UI_OK_BUTTON";
  dialogs_.ShowDialog(ui::DialogPriority::SETTINGS, notice);
}

// The handler spans the whole body: a `JsonError` at any point skips the event and leaves only a
// warning.
void NativeShareController::LogNativeShareChannel(std::string_view data) try {
  const Json outcome = Json::Parse(data);
  const std::string_view channel = outcome["channel"].AsText(), completed = outcome["completed"].AsText();
  log_.Info("LogNativeShareChannel: channel = {} completed = {}", channel, completed);
  analytics::AWSBIEventDetails details;
  // The text "(null)" stands for no channel, so the field stays unset instead of reporting that
  // word.
  if (channel != "(null)") details.shareChannel = channel;
  // Compares text, not a JSON boolean: anything but exactly "true" counts as not completed.
  details.shareCompleted = completed == "true";
  tracker_.LogEvent(analytics::BIEventsList::NativeShareComplete, details);
} catch (const JsonError& error) {
  log_.Warn(error, "The outcome of a share can't be read:");
}

}  // namespace velkor::platform
