#pragma once

#include "base/async/signal.h"
#include "base/containers/ordered_map.h"
#include "base/random.h"
#include "base/reflect/inject.h"
#include "platform/forward.h"
#include "platform/notifications/local_notification_config.h"

#include <cstdint>
#include <functional>
#include <string>

namespace velkor::platform {

/// Decides which reminders the player gets while away. Each edition has its own.
class ILocalNotificationScheduler {
 public:
  virtual ~ILocalNotificationScheduler() = default;
  virtual void ScheduleLocalNotifications() = 0;
};

/// Local notifications, the player's setting for them, and push messages. Reminders are scheduled when the app goes to
/// the background, and cancelled when it returns or the player switches them off.
class NotificationManager {
 public:
  using Dependencies =
      Uses<ConfigManager, DeeplinkManager, Device, network::DeviceProfile, EventManager, ILocalNotificationScheduler,
           analytics::IPushService, ISocialController, config::Localizer, NativeBridge, NotificationBILogger>;

  INJECT(NotificationManager(Dependencies services, CoroutineRunner& runner, PlayerPrefs& prefs,
                             INotificationPlugin& plugin, Named<Logger, "NOTIF"> log))
      : services_(services), prefs_(prefs), plugin_(plugin), log_(log), tasks_(runner) {}
  void Init();

  bool IsNotifEnabled() const { return isNotifEnabled_; }
  void ToggleNotif();

  /// With one of the options, chosen at random. Replaces the notification of the same key. A computer only logs it.
  void ScheduleLocalNotification(const std::string& key, const NotificationMessages& options, TimeSpan timeUntil);
  void ScheduleLocalNotification(const std::string& key, const std::string& title, const std::string& message,
                                 int64_t seconds);
  /// With `remove` the key is forgotten too.
  void CancelNotificationWithIdentifier(const std::string& key, bool remove);
  /// Clears the tray, cancels everything that is scheduled, and forgets the last push message.
  void ClearAllNotifications();

  /// The callback gets the push token once; at once if it is already known.
  Subscription RegisterForNotifications(std::function<void(const std::string& token)> callback);
  /// A push message has arrived since the last clear.
  bool HasRemoteNotification() const { return hasRemoteNotification_; }
  /// Its payload is held.
  bool CheckRemoteNotification() const { return !receivedPushMessage_.empty(); }
  /// A JSON object, whose member "deeplink" is opened.
  void OnRemoteMessageAndroid(const std::string& payload);
  /// The player has opened a push message with this link, which may be empty.
  void OnRemoteMessagesReceived(const std::string& deeplinkBody);

 private:
  void LoadStoredLookup();
  Task<> CoPollToken();
  void SetUpPushService(const std::string& token) const;
  void OnAppWillResignActive();
  void OnAppDidBecomeActive();
  void CancelEverything();

  Dependencies services_;
  PlayerPrefs& prefs_;
  INotificationPlugin& plugin_;
  Logger& log_;
  Random random_;
  bool isNotifEnabled_ = true, hasRemoteNotification_ = false;
  OrderedMap<std::string, std::string> activeNotificationLookup_;  // key to the plug-in's id
  std::string receivedPushMessage_;
  Signal<std::string> tokenReady_;
  TaskScope tasks_;
  Subscriptions subscriptions_;
};

}  // namespace velkor::platform
