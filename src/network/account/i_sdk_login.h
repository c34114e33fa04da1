#pragma once

#include "base/async/started_task.h"

#include <string>

namespace velkor::network {

/// The sign-in of a social network, a regional publisher or a partner.
class ISdkLogin {
 public:
  virtual ~ISdkLogin() = default;
  virtual TaskHandle LoginSDK() = 0;
  virtual TaskHandle RefreshToken() = 0;
  virtual bool IsLoggedIntoSdk() const = 0;
  virtual std::string GetSDKUserId() const = 0;
  virtual std::string GetSDKAccessToken() const = 0;
};

/// For a device without a social network or partner.
class NoSocialSdk final : public ISdkLogin {
 public:
  TaskHandle LoginSDK() override { return {}; }
  TaskHandle RefreshToken() override { return {}; }
  bool IsLoggedIntoSdk() const override { return false; }
  std::string GetSDKUserId() const override { return {}; }
  std::string GetSDKAccessToken() const override { return {}; }
};

}  // namespace velkor::network
