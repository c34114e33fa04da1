#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "network/account/i_native_bridge.h"
#include "platform/device_traits.h"
#include "platform/forward.h"

#include <string>

namespace velkor::platform {

/// The operating system's services, as a desktop has them; a phone's bridge derives from this. `Device` has the
/// life-cycle signals. Preferences are saved before the listeners of a pause run, and after those of quitting.
class NativeBridge : public network::DesktopBridge {
 public:
  INJECT(NativeBridge(Device& device, PlayerPrefs& prefs, ConfigManager& config, Named<Logger, "DEFAULT"> log));

  std::string BundleId() const;
  virtual std::string OSVersion() const;
  OSVersionNumber GetOSVersion() const { return OSVersionNumber::Parse(OSVersion()); }
  virtual const DeviceInfo& Info() const;
  virtual DisplayMetrics GetDisplayMetrics() const { return {}; }
  bool IsTablet() const override { return IsRunningOnTablet(Info(), GetDisplayMetrics()); }
  std::string UniqueId() const;
  /// 1 is full volume.
  virtual float DeviceVolume() const { return 1; }
  void CopyTextToClipboard(const std::string& text);

  bool IsLaunchedByLocalNotification() const { return isLaunchedByLocalNotification_; }
  void ResetLaunchByLocalNotification() { isLaunchedByLocalNotification_ = false; }
  ReadOnlySignal<>& LaunchByLocalNotificationHandleEvent() { return launchByLocalNotificationHandle_; }
  ReadOnlySignal<>& ScreenshotCapturedEvent() { return screenshotCaptured_; }
  // Called by the platform.
  void OnLaunchWithLocalNotification();
  void OnScreenshotCaptured();

  /// The address that opened the program, or came while it ran; empty when there is none.
  const std::string& DeeplinkUrl() const { return deeplinkUrl_; }
  void ResetDeeplinkUrl() { deeplinkUrl_.clear(); }
  /// Raised when a link arrives, and on each return to the foreground.
  ReadOnlySignal<>& DeeplinkHandleEvent() { return deeplinkHandle_; }
  /// Called by the platform.
  void OpenDeeplink(std::string url);

  /// Asks in a box of the system's own, for when nothing else can be shown; it blocks until the player
  /// has pressed. Without a cancel text there is one button. False for cancel, and when the box can't be shown.
  virtual bool ShowNativeAlert(const std::string& title, const std::string& message, const std::string& okText,
                               const std::string& cancelText);

  /// Loads the page in the app's one web view and shows that. A computer has none, and opens the browser.
  virtual void ShowWebView(const std::string& url);
  /// The subject is also the sheet's title. False where there is no share sheet.
  virtual bool ShowShareSheet(const std::string& /*subject*/, const std::string& /*text*/) { return false; }

  // Only phones can.
  virtual void ClearBadgeCount() {}
  virtual void RegisterForPushNotifications() {}
  virtual void RequestStoreReview() {}

 private:
  Device& device_;
  Logger& log_;
  std::string deeplinkUrl_;
  bool isLaunchedByLocalNotification_ = false;
  Signal<> deeplinkHandle_, launchByLocalNotificationHandle_, screenshotCaptured_;
  Subscriptions lifeCycle_;
};

}  // namespace velkor::platform
