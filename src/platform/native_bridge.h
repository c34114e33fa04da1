#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "network/account/i_native_bridge.h"

#include <string>

namespace velkor {
class Device;
class Logger;
class PlayerPrefs;
}  // namespace velkor

namespace velkor::platform {

/// The operating system's side of the program, as computers have it; a phone's derives from this. Whether the program
/// can be seen, the `Device` tells: the player's preferences are saved before anybody else hears of it.
class NativeBridge : public network::DesktopBridge {
 public:
  INJECT(NativeBridge(Device& device, PlayerPrefs& prefs, Named<Logger, "DEFAULT"> log));

  /// The address that opened the program, or came while it ran; empty when there is none.
  const std::string& DeeplinkUrl() const { return deeplinkUrl_; }
  void ResetDeeplinkUrl() { deeplinkUrl_.clear(); }
  /// Look for an address now: one has come, or the program is in sight again.
  ReadOnlySignal<>& DeeplinkHandleEvent() { return deeplinkHandle_; }
  /// For whoever hears of it from the system.
  void OpenDeeplink(std::string url);

  /// Asks in a box of the system's own, for when nothing else can be shown; everything stands still until the player
  /// has pressed. Without a cancel text there is one button. False for cancel, and when the box can't be shown.
  virtual bool ShowNativeAlert(const std::string& title, const std::string& message, const std::string& okText,
                               const std::string& cancelText);

  // Only phones can.
  virtual void ClearBadgeCount() {}
  virtual void RegisterForPushNotifications() {}
  virtual void RequestStoreReview() {}

 private:
  Logger& log_;
  std::string deeplinkUrl_;
  Signal<> deeplinkHandle_;
  Subscriptions lifeCycle_;
};

}  // namespace velkor::platform
