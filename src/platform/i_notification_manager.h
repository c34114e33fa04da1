#pragma once

namespace velkor::platform {

/// The player's setting for notifications.
// STUB: the default bodies do nothing; notifications are missing.
class INotificationManager {
 public:
  virtual ~INotificationManager() = default;
  virtual bool IsNotifEnabled() const { return true; }
  virtual void ToggleNotif() {}
};

}  // namespace velkor::platform
