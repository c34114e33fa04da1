#pragma once

#include "base/async/signal.h"

#include <cstdint>
#include <string>

namespace velkor::platform {

/// A phone's notification service. The default bodies are a computer's, which has none.
class INotificationPlugin {
 public:
  virtual ~INotificationPlugin() = default;

  /// Returns the notification's id.
  virtual int32_t SendNotification(const std::string& /*title*/, const std::string& /*text*/,
                                   int64_t /*delaySeconds*/) {
    return 0;
  }
  virtual void CancelNotification(int32_t /*id*/) {}
  virtual void CancelAllNotifications() {}
  /// Removes those that the tray shows.
  virtual void ClearNotifications() {}

  /// The payload of each push message. The plug-in stores the push token in the preference `OL_AndroidToken`.
  ReadOnlySignal<std::string>& MessageEvent() { return messageEvent_; }

 protected:
  Signal<std::string> messageEvent_;
};

}  // namespace velkor::platform
