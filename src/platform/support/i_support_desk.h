#pragma once

#include "base/json/json.h"
#include "platform/forward.h"

#include <string>

namespace velkor::platform {

/// The customer-support service's SDK. An implementation reads its own keys and options from its settings.
class ISupportDesk {
 public:
  virtual ~ISupportDesk() = default;

  /// Comes before all other calls. `callback` gets the desk's events for the rest of the run.
  virtual void Install(HelpshiftCallback& callback) = 0;
  virtual void Login(const std::string& identifier, const std::string& name) = 0;
  /// Also clears the user's breadcrumbs.
  virtual void Logout() = 0;
  /// `config` has the options, and the player's metadata under "hs-custom-metadata".
  virtual void ShowFAQs(const std::string& language, const Json& config) = 0;
  /// Answered through the callback.
  virtual void RequestUnreadMessagesCount() = 0;

  // Only on phones.
  virtual void ShowAlertToRateApp(const std::string& /*storeUrl*/) {}
  virtual void RegisterDeviceToken(const std::string& /*token*/) {}
  virtual void HandlePushNotification(const Json& /*payload*/) {}
  virtual void OnApplicationQuit() {}
};

}  // namespace velkor::platform
