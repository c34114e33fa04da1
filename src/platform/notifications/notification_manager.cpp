/*
 * Schedules local notifications when the app is paused and cancels them when it is active again,
 * so the player gets reminders only while away. The lookup from key to plug-in id is shared by
 * scheduling and cancelling, and is stored in the preferences so that the next run can cancel what
 * this one left behind. Push messages take another path: a polled token registers the device, and
 * each payload is logged as an opening of the app before its link is followed. `Init` has to run
 * first, as it loads the setting and the lookup and subscribes to the signals.
 */
#include "platform/notifications/notification_manager.h"

#include "analytics/backends/services.h"
#include "base/json/json.h"
#include "base/log/log.h"
#include "base/reflect/fields.h"
#include "base/text/text.h"
#include "config/localizer.h"
#include "engine/device/device.h"
#include "framework/config_manager.h"
#include "framework/event_manager.h"
#include "framework/prefs/player_prefs.h"
#include "network/account/device_profile.h"
#include "platform/deep_links/deeplink_manager.h"
#include "platform/native_bridge.h"
#include "platform/notification_bi_logger.h"
#include "platform/notifications/i_notification_plugin.h"
#include "platform/platform_hooks.h"

namespace velkor::platform {

using Key = PlayerPrefsKey;

void NotificationManager::Init() {
  // Notifications are on until the player switches them off.
  if (!prefs_.HasKey(Key::PlayerPrefs_NotifOn)) prefs_.SetInt(Key::PlayerPrefs_NotifOn, 1);
  isNotifEnabled_ = prefs_.GetInt(Key::PlayerPrefs_NotifOn) != 0;
  log_.Info("Initial notif enabled setting: {}", isNotifEnabled_);
  // Has to come before `OnAppDidBecomeActive` below, which cancels the notifications found here.
  LoadStoredLookup();

  const AppConfig& config = services_.Get<ConfigManager>().Config();
  if (config.otherlevelsEnabled) {
    subscriptions_ += RegisterForNotifications([this](const std::string& token) { SetUpPushService(token); });
    subscriptions_ +=
        plugin_.MessageEvent().AddListener([this](const std::string& payload) { OnRemoteMessageAndroid(payload); });
  }
  services_.Get<NativeBridge>().ClearBadgeCount();
  auto& device = services_.Get<Device>();
  // The pause listener is added only after the initial load, so an earlier pause schedules
  // nothing.
  subscriptions_ += services_.Get<EventManager>().initialLoadCompleteSignal.AddOnce(
      [this, &device] { subscriptions_ += device.Paused().AddListener([this] { OnAppWillResignActive(); }); });
  // Started after the listener for the token has been added above.
  if (config.remoteNotifEnabled) tasks_.Start(CoPollToken());
  subscriptions_ += device.Resumed().AddListener([this] { OnAppDidBecomeActive(); });
  // A fresh start counts as a return to the app: reminders of the previous run are cancelled.
  OnAppDidBecomeActive();
}

void NotificationManager::LoadStoredLookup() {
  if (!prefs_.HasKey(Key::STORED_LOCAL_NOTIFS)) return;
  try {
    const Json stored = Json::Parse(prefs_.GetString(Key::STORED_LOCAL_NOTIFS));
    activeNotificationLookup_ = Read<OrderedMap<std::string, std::string>>(stored);
  } catch (const JsonError&) {
    // The lookup stays empty then. `ClearAllNotifications` doesn't depend on it and still asks the
    // plug-in to cancel everything.
    log_.Error("failed to deserialize active notification");
  }
  for (const auto& [key, id] : activeNotificationLookup_) log_.Info("found notification for key [{}]", key);
}

void NotificationManager::ToggleNotif() {
  isNotifEnabled_ = !isNotifEnabled_;
  prefs_.SetInt(Key::PlayerPrefs_NotifOn, isNotifEnabled_ ? 1 : 0);
  // Needed here because `OnAppDidBecomeActive` cancels nothing once the setting is off. Switching
  // on schedules nothing by itself; that waits for the next pause.
  if (!isNotifEnabled_) CancelEverything();
  auto& publisher = services_.Get<ISocialController>();
  publisher.SetPushAllow(isNotifEnabled_);
  publisher.SetLocalPushAllow(isNotifEnabled_);
}

void NotificationManager::ScheduleLocalNotification(const std::string& key, const NotificationMessages& options,
                                                    TimeSpan timeUntil) {
  if (options.empty()) return log_.Error("The local notification '{}' has no messages.", key);
  // Title and message come from the same option, so wordings aren't mixed.
  const NotificationMessageConfig& chosen = random_.Pick(options);
  const auto& texts = services_.Get<config::Localizer>();
  if (!texts.HasTranslation(chosen.titleKey) || !texts.HasTranslation(chosen.messageKey))
    return log_.Warn("The local notification '{}' is left out: its texts are missing, or still load.", key);
  // The cast drops fractions: 90.5 s becomes 90.
  ScheduleLocalNotification(key, texts.GetTranslation(chosen.titleKey), texts.GetTranslation(chosen.messageKey),
                            std::chrono::duration_cast<std::chrono::seconds>(timeUntil).count());
}

void NotificationManager::ScheduleLocalNotification(const std::string& key, const std::string& title,
                                                    const std::string& message, int64_t seconds) {
  const std::string description = fmt::format("msgKey={}, title={}, message={}, time={}", key, title, message,
                                              ToText(std::chrono::seconds(seconds)));
  // This and the next check return before the cancelling below, so a refused call leaves an
  // earlier notification of the same key in place.
  if (seconds < 0)
    return log_.Error("Fail to scheduling local notification: {} because time is negative.", description);
  log_.Info("Scheduling local notification: {}", description);
  if (!services_.Get<NativeBridge>().Info().IsPhoneOrTablet()) {
    return log_.Info("Notifications can only be used on device.");
  }
  // The old id has to be used before the next line overwrites it; without it the earlier
  // notification could no longer be cancelled by key.
  CancelNotificationWithIdentifier(key, true);
  activeNotificationLookup_[key] = std::to_string(plugin_.SendNotification(title, message, seconds));
  prefs_.SetString(Key::STORED_LOCAL_NOTIFS, Write(activeNotificationLookup_).ToText());
}

// An unknown key is ignored. A stored id that isn't a number can't be cancelled, but its key is
// still removed if asked.
void NotificationManager::CancelNotificationWithIdentifier(const std::string& key, bool remove) {
  const std::string* storedId = activeNotificationLookup_.Find(key);
  if (!storedId) return;
  log_.Info("Canceling previously scheduled notification for key [{}]", key);
  if (const auto id = ParseInteger<int32_t>(*storedId)) {
    plugin_.CancelNotification(*id);
  } else {
    log_.Error("Error cancelling local notification. '{}' is not an id.", *storedId);
  }
  // Comes last, because `storedId` points into the lookup.
  if (remove) activeNotificationLookup_.Remove(key);
}

void NotificationManager::ClearAllNotifications() {
  plugin_.ClearNotifications();
  plugin_.CancelAllNotifications();
  hasRemoteNotification_ = false;
  receivedPushMessage_.clear();
}

void NotificationManager::CancelEverything() {
  for (const auto& [key, id] : activeNotificationLookup_) {
    log_.Info("Cancelled notification for key [{}]", key);
    // With `remove` true this would change the lookup while the loop walks it, and `key` refers to
    // an entry in it. The entries are dropped together after the loop.
    CancelNotificationWithIdentifier(key, false);
  }
  activeNotificationLookup_.Clear();
  log_.Info("Clear all notifications.");
  ClearAllNotifications();
}

void NotificationManager::OnAppWillResignActive() {
  // The scheduling methods don't look at the setting themselves, so this check is what keeps
  // reminders from being planned when it is off.
  if (!isNotifEnabled_) return;
  services_.Get<ILocalNotificationScheduler>().ScheduleLocalNotifications();
  // The bridge's save on a pause comes before this listener, so it doesn't contain the ids just
  // written.
  if (!activeNotificationLookup_.IsEmpty()) prefs_.SaveAndWait();  // the system may end the app at any moment now
}

void NotificationManager::OnAppDidBecomeActive() {
  if (isNotifEnabled_) CancelEverything();
  log_.Info("App has been reactivated in NotificationManager");
}

Subscription NotificationManager::RegisterForNotifications(std::function<void(const std::string&)> callback) {
  return tokenReady_.AddListener(std::move(callback));
}

// Looks once per frame until the token isn't empty, then publishes it once. With the push service
// the token is the one that the plug-in stores in the preferences; otherwise the device id takes
// its place.
Task<> NotificationManager::CoPollToken() {
  const bool usesPushService = services_.Get<ConfigManager>().Config().otherlevelsEnabled;
  std::string token;
  while (token.empty()) {
    co_await NextFrame();
    token =
        usesPushService ? prefs_.GetString(Key::OL_AndroidToken) : services_.Get<network::DeviceProfile>().DeviceId();
  }
  tokenReady_.Publish(token);
  log_.Info("The push token has arrived.");
}

void NotificationManager::SetUpPushService(const std::string& token) const {
  auto& service = services_.Get<analytics::IPushService>();
  // When the service is off, neither the device nor the start event is registered.
  if (!service.IsOn()) return;
  service.RegisterDevice(token, prefs_.GetString(Key::user_qvaid));
  service.RegisterEvent({"Startup", "Startup"}, {});
}

void NotificationManager::OnRemoteMessageAndroid(const std::string& payload) {
  log_.Debug(payload);
  Json message;
  try {
    message = Json::Parse(payload);
  } catch (const JsonError& error) {
    // The method goes on after this, and `receivedPushMessage_` gets the raw payload whether or
    // not it was JSON.
    log_.Warn(error, "A push message is not JSON:");
  }
  const Json& link = message["deeplink"];
  receivedPushMessage_ = payload;
  // A link that is missing or isn't text is passed on as empty, which reports the message but
  // opens nothing.
  OnRemoteMessagesReceived(link.IsText() ? std::string(link.AsText()) : std::string());
}

void NotificationManager::OnRemoteMessagesReceived(const std::string& deeplinkBody) {
  log_.Debug("OnRemoteMessagesReceived");
  hasRemoteNotification_ = true;
  services_.Get<NotificationBILogger>().LogAppOpen(
      {.byRemoteNotification = true, .hasDeeplink = !deeplinkBody.empty()});
  if (deeplinkBody.empty()) return;
  services_.Get<DeeplinkManager>().ForceHandleDeepLink(deeplinkBody, DeeplinkTriggerType::RemotePush);
}

}  // namespace velkor::platform
