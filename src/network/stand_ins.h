#pragma once

#include "base/inject.h"
#include "base/task_loop.h"
#include "framework/app_version.h"
#include "network/neighbours.h"

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace velkor {
class Logger;
}

namespace velkor::network {

/// Until there are dialogs: writes to the log what it would show, and after a while chooses for the player.
class LoggedNetworkErrors final : public INetworkErrorHandler {
 public:
  INJECT(LoggedNetworkErrors(CoroutineRunner& runner, Named<Logger, "DIALOG"> log)) : log_(log), tasks_(runner) {}

  void ShowNetworkTimeoutDialog(Action retry, Action) override { Show("timeout", std::move(retry)); }
  void ShowNetworkErrorDialog(Action dismissed) override { Show("error", std::move(dismissed)); }
  void ShowNetworkUnreachableDialog(Action retry, Action) override { Show("unreachable", std::move(retry)); }
  void ShowCoreUserForgottenDialog(Action dismissed) override { Show("account forgotten", std::move(dismissed)); }

 private:
  void Show(std::string_view dialog, Action action);

  Logger& log_;
  TaskScope tasks_;
};

/// Until the program has its start-up: the player has no state to fetch.
class NoStartup final : public IStartupController, public IStartupResponseProcessor, public IStartupLocale {
 public:
  Task<> CoLoopStartupUntilSuccess() override { co_return; }
  TaskHandle ProcessStartupInfo(std::string, DateTime) override { return {}; }
  Locale GetStartupLocale() const override { return {"en", ""}; }
};

/// What every computer answers.
class DesktopBridge : public INativeBridge {
 public:
  std::string AppVersion() const override { return kAppVersion; }
  int AppBuildNumber() const override { return kAppBuildNumber; }
  std::string AdvertisingId() const override { return {}; }
  bool IsTablet() const override { return false; }
};

/// For a device without a social network or partner.
class NoSocialSdk final : public ISocialSdkController {
 public:
  TaskHandle LoginSDK() override { return {}; }
  TaskHandle RefreshToken() override { return {}; }
  bool IsLoggedIntoSdk() const override { return false; }
  std::string GetSDKUserId() const override { return {}; }
  std::string GetSDKAccessToken() const override { return {}; }
};

/// Until players can sign in: everybody plays anonymously.
class AnonymousPlay final : public ISocialAuthFlowController {
 public:
  TaskHandle Init() override { return {}; }
  TaskHandle Login(std::string) override { return {}; }
  TaskHandle Logout() override { return {}; }
  bool IsLoggedIn() const override { return false; }
};

/// Until there are boosters.
class NoConsumables final : public IConsumables {
 public:
  std::vector<Consumable> GetConsumables() const override { return {}; }
  std::optional<std::string> GetConsumableInitializerId(std::string_view) const override { return {}; }
  std::string GetConsumableIdFromShortId(std::string_view) const override { return {}; }
};

}  // namespace velkor::network
