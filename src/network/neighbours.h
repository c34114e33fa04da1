#pragma once

#include "base/date_time.h"
#include "base/json.h"
#include "base/task.h"

#include <algorithm>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What calls to the server need of rooms that stand further down. `NetworkBindings` binds stand-ins until these do.

namespace velkor::network {

/// Tells the player that the connection is lost or failing. An action runs once the player has chosen it. While a
/// dialog is open already, further requests share it, and each one's action runs. A request that can't be shown drops
/// its actions; its caller then goes on as if the player had cancelled.
class INetworkErrorHandler {
 public:
  using Action = std::function<void()>;
  virtual ~INetworkErrorHandler() = default;
  virtual void ShowNetworkTimeoutDialog(Action retry, Action cancel) = 0;
  virtual void ShowNetworkErrorDialog(Action dismissed) = 0;
  virtual void ShowNetworkUnreachableDialog(Action retry, Action cancel) = 0;
  virtual void ShowCoreUserForgottenDialog(Action dismissed) = 0;
};

/// Fetches the player's state anew, until that succeeds.
class IStartupController {
 public:
  virtual ~IStartupController() = default;
  virtual Task<> CoLoopStartupUntilSuccess() = 0;
};

/// Applies a start-up reply, as the server wrote it, to the player's state. The task fails when it can't be used.
class IStartupResponseProcessor {
 public:
  virtual ~IStartupResponseProcessor() = default;
  virtual TaskHandle ProcessStartupInfo(std::string reply, DateTime requestTime) = 0;
};

/// The language that the game starts in, and the region if one is known.
class IStartupLocale {
 public:
  struct Locale {
    std::string languageCode, regionCode;
    bool operator==(const Locale&) const = default;
  };
  virtual ~IStartupLocale() = default;
  virtual Locale GetStartupLocale() const = 0;
};

/// What only the platform's own side of the program knows.
class INativeBridge {
 public:
  virtual ~INativeBridge() = default;
  virtual std::string AppVersion() const = 0;
  virtual int AppBuildNumber() const = 0;
  virtual std::string AdvertisingId() const = 0;  // empty where there is none
  virtual bool IsTablet() const = 0;
};

/// The sign-in of a social network, a regional publisher or a partner.
class ISocialSdkController {
 public:
  virtual ~ISocialSdkController() = default;
  virtual TaskHandle LoginSDK() = 0;
  virtual TaskHandle RefreshToken() = 0;
  virtual bool IsLoggedIntoSdk() const = 0;
  virtual std::string GetSDKUserId() const = 0;
  virtual std::string GetSDKAccessToken() const = 0;
};

/// How players sign in with an account of a social network or partner: if they like, or before they can play.
class ISocialAuthFlowController {
 public:
  virtual ~ISocialAuthFlowController() = default;
  virtual TaskHandle Init() = 0;
  /// The origin tells analytics where the player was asked.
  virtual TaskHandle Login(std::string origin) = 0;
  virtual TaskHandle Logout() = 0;
  virtual bool IsLoggedIn() const = 0;
};

/// The player's boosters and other consumables.
class IConsumables {
 public:
  struct Consumable {
    std::string id;
    std::vector<std::string> tags;
    int delta = 0;  // by the last reply
    bool HasTag(std::string_view tag) const { return std::ranges::find(tags, tag) != tags.end(); }
  };
  virtual ~IConsumables() = default;
  virtual std::vector<Consumable> GetConsumables() const = 0;
  /// Under which awards name it; nothing for one that doesn't exist.
  virtual std::optional<std::string> GetConsumableInitializerId(std::string_view consumableId) const = 0;
  virtual std::string GetConsumableIdFromShortId(std::string_view shortId) const = 0;
};

}  // namespace velkor::network
