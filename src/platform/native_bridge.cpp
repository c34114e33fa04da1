/*
 * Turns the device's life-cycle signals into saves of the preferences and into signals of the
 * bridge's own, and passes the system's services on to `Device`, SDL and `uname`. Links and
 * launches by a notification are stored before their signal is raised, so a listener can read them
 * from the bridge, and one that subscribes too late still finds them there until they are reset.
 */
#include "platform/native_bridge.h"

#include "base/log/log.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/prefs/player_prefs.h"

#include <SDL_messagebox.h>
#include <sys/utsname.h>

#include <utility>

namespace velkor::platform {

// `prefs` is captured by reference and has to outlive these listeners. `lifeCycle_` is the last
// member, so it is destroyed before the signals that the listeners raise.
NativeBridge::NativeBridge(Device& device, PlayerPrefs& prefs, ConfigManager& config, Named<Logger, "DEFAULT"> log)
    : DesktopBridge(config), device_(device), log_(log) {
  lifeCycle_ += device.Paused().AddListener([this, &prefs] {
    log_.Info("App background");
    if (prefs.SaveAndWait()) log_.Info("The preferences are saved.");
  });
  lifeCycle_ += device.Resumed().AddListener([this] { log_.Info("App foreground"); });
  // Raised even when no link has come, so a listener has to check `DeeplinkUrl()` for an empty
  // text.
  lifeCycle_ += device.AfterResumed().AddListener([this] { deeplinkHandle_.Dispatch(); });
  lifeCycle_ += device.AfterQuitting().AddListener([this, &prefs] {
    if (prefs.SaveAndWait()) log_.Info("The preferences are saved.");
  });
}

void NativeBridge::OpenDeeplink(std::string url) {
  // Stored before the signal, because the signal carries no address. A second link replaces one
  // that hasn't been reset yet.
  deeplinkUrl_ = std::move(url);
  deeplinkHandle_.Dispatch();
}

std::string NativeBridge::BundleId() const { return config_.Config().bundleId; }

// The kernel's release, not the distribution's version: "6.5.0-14-generic" makes `GetOSVersion`
// return 6.5. The "0" of a failure parses as 0.0.
std::string NativeBridge::OSVersion() const {
  utsname system{};
  return uname(&system) == 0 ? system.release : "0";
}

const DeviceInfo& NativeBridge::Info() const { return device_.Info(); }

void NativeBridge::ShowWebView(const std::string& url) { device_.OpenAddress(url); }

std::string NativeBridge::UniqueId() const { return device_.Id(); }

void NativeBridge::CopyTextToClipboard(const std::string& text) { device_.CopyText(text); }

void NativeBridge::OnLaunchWithLocalNotification() {
  // Set before the signal, because a listener may reset it at once, as `NotificationBILogger`
  // does; set afterwards, it would stay true.
  isLaunchedByLocalNotification_ = true;
  launchByLocalNotificationHandle_.Dispatch();
}

void NativeBridge::OnScreenshotCaptured() {
  log_.Info("OnScreenshotCaptured");
  screenshotCaptured_.Dispatch();
}

bool NativeBridge::ShowNativeAlert(const std::string& title, const std::string& message, const std::string& okText,
                                   const std::string& cancelText) {
  const SDL_MessageBoxButtonData buttons[] = {{SDL_MESSAGEBOX_BUTTON_RETURNKEY_DEFAULT, 1, okText.c_str()},
                                              {SDL_MESSAGEBOX_BUTTON_ESCAPEKEY_DEFAULT, 0, cancelText.c_str()}};
  // Both buttons are always in the array. The count hides the second one when there is no cancel
  // text.
  const SDL_MessageBoxData box{SDL_MESSAGEBOX_INFORMATION, nullptr, title.c_str(), message.c_str(),
                               cancelText.empty() ? 1 : 2, buttons, nullptr};
  int pressed = 0;
  // SDL returns 0 on success and writes the pressed button's id. Any id but 1 counts as cancel,
  // also when the box is closed without a button.
  if (SDL_ShowMessageBox(&box, &pressed) == 0) return pressed == 1;
  log_.Error("The message \"{}\" can't be shown.", title);
  return false;
}

}  // namespace velkor::platform
