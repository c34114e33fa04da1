#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "social/forward.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

class ITevashPlugin;

/// Each listener gets the result text: {"response_code": 0, "result_msg": …, "value": …}.
struct TVEventHandler {
  using OnListener = std::function<void(const std::string& result)>;
  OnListener success, fail;
};

/// The bridge to the regional publisher's plug-in: it makes the calls, and routes the plug-in's messages to the handler
/// of their callback key, or for the key "main" to standing handlers and signals. Results are never logged.
class TVPlugController {
 public:
  INJECT(TVPlugController(ITevashPlugin& plugin, Named<Logger, "SOCIAL"> log));

  void Initialize(const std::string& properties);
  void Login(TVEventHandler callback);
  void Logout(TVEventHandler callback);
  void OpenCustomerCenter(const std::string& category, TVEventHandler callback);
  /// Calls the publisher's server API.
  void Request(const std::string& path, const std::string& jsonParam, std::string_view method, bool requireAccessToken,
               TVEventHandler callback);
  void SetPushAllow(bool allow);
  void SetLocalPushAllow(bool allow);
  /// Returns those that the app doesn't hold. They are named without "android.permission.".
  std::vector<std::string> HasPermissions(const std::vector<std::string>& permissions);
  void GrantPermissions(const std::vector<std::string>& permissions, TVEventHandler callback);

  // Called by the plug-in.
  /// "key|method|result"
  void OnEvent(std::string_view message);
  /// One part of a long one: "key|method|number|count|chunk", numbered from 1.
  void OnEvent2(std::string_view message);

  // What the plug-in reports unasked, with the result text.
  Signal<std::string> onViewClose, onProfileChange, onRetryPurchase, onRetryUnfinishedPurchaseStart,
      onRetryUnfinishedPurchaseEnd, onLogoutFromDashboard, onPushReceived, onPushClicked, onNewbie;

 private:
  /// Returns the callback key.
  std::string Register(TVEventHandler callback);
  void RouteMainEvent(std::string_view method, const std::string& result);

  ITevashPlugin& plugin_;
  Logger& log_;
  std::map<std::string, TVEventHandler, std::less<>> callbacks_;
  std::map<std::string, std::map<int, std::string>> parts_;  // by key and method, then by number
  TVEventHandler onLogin_, onLogout_;
};

}  // namespace velkor::social
