#pragma once

#include "base/reflect/inject.h"
#include "platform/forward.h"

#include <string>
#include <string_view>

namespace velkor::platform {

/// Shares a link outside the app.
class NativeShareController {
 public:
  INJECT(NativeShareController(NativeBridge& bridge, ui::ILegacyDialogFactory& dialogs,
                               analytics::IEventTracker& tracker, Named<Logger, "SOCIAL"> log))
      : bridge_(bridge), dialogs_(dialogs), tracker_(tracker), log_(log) {}

  /// Opens the share sheet with the subject and the link. Without one, copies the text and the link and says so.
  void ShareText(const std::string& text, const std::string& subject, const std::string& url);
  /// Reports a share sheet's outcome: a JSON object with the texts "channel" and "completed".
  void LogNativeShareChannel(std::string_view data);

 private:
  NativeBridge& bridge_;
  ui::ILegacyDialogFactory& dialogs_;
  analytics::IEventTracker& tracker_;
  Logger& log_;
};

}  // namespace velkor::platform
