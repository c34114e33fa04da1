#pragma once

#include "base/async/task.h"
#include "network/account/i_sdk_login.h"
#include "social/auth/social_user.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// The edition's sign-in partner: a social network, or a publisher's own accounts.
class ISocialSdkController : public network::ISdkLogin {
 public:
  using Users = std::optional<std::vector<SocialUser>>;  // none when they can't be loaded

  /// Starts the partner's library once, however many ask. A login from an earlier run holds again afterwards.
  virtual TaskHandle InitSDK() = 0;
  /// False while the provider hasn't been reached: `IsLoggedIntoSdk` then says nothing about the player.
  virtual bool KnowsLoginState() const { return true; }
  /// Whether the player knows why the last login failed: they cancelled it, or this controller has told them.
  virtual bool IsLoginFailureKnown() const { return false; }
  virtual TaskHandle LogoutSDK() = 0;
  /// Afterwards `GetPlayerProfile` has it. An older profile stays when none can be loaded.
  virtual TaskHandle LoadPlayerProfile() = 0;
  /// Null when there is none.
  virtual const SocialUser* GetPlayerProfile() const = 0;
  /// Not a guest's, nor that of whoever was logged in before.
  bool HasProfileOfCurrentUser() const { return GetPlayerProfile() && GetPlayerProfile()->userId == GetSDKUserId(); }

  /// Addresses of profile pictures, sizes in pixels. The player's is empty without a profile.
  virtual std::string GetPlayerProfileImageUrl(int width, int height) const = 0;
  virtual std::string GetProfileImageUrl(std::string_view userId, int width, int height) const = 0;

  virtual Task<Users> CoGetFriends() = 0;
  /// Empty where the partner doesn't offer it.
  virtual Task<Users> CoGetUsers(std::vector<std::string> userIds) = 0;
};

}  // namespace velkor::social
