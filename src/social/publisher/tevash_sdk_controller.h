/*
 * Adapts the publisher's sign-in to the game's common interface for social SDKs. The calls that
 * take time start coroutines in one task scope and return their handles, while the getters read
 * the stored member and token directly. Before a login, and after a logout or a failed one, the
 * getters give empty strings or null.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/auth/social_sdk_controller.h"
#include "social/forward.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

struct TVEventHandler;

/// Signs players in with the regional publisher, who knows no friends. Also fetches the balances when one of the
/// publisher's pages closes.
class TEvashSdkController final : public ISocialSdkController {
 public:
  using Dependencies = Uses<player::BalancesApiController, EventManager, TevashPlusSettings>;

  INJECT(TEvashSdkController(TVPlugController& bridge, Dependencies services, CoroutineRunner& runner,
                             Named<Logger, "SOCIAL"> log));

  TaskHandle InitSDK() override { return tasks_.Start(CoInit()); }
  TaskHandle LoginSDK() override { return tasks_.Start(CoLogin()); }
  // There is no separate refresh: the full login runs again and may show the plug-in's dialogs.
  TaskHandle RefreshToken() override { return LoginSDK(); }
  TaskHandle LogoutSDK() override { return tasks_.Start(CoLogout()); }
  /// The profile comes with the login.
  TaskHandle LoadPlayerProfile() override { return {}; }

  // The token alone decides this; a login answer without one leaves the player not logged in, even
  // if it named a member.
  bool IsLoggedIntoSdk() const override { return !accessToken_.empty(); }
  std::string GetSDKAccessToken() const override { return accessToken_; }
  std::string GetSDKUserId() const override { return member_ ? member_->userId : ""; }
  // Points into member_, so it's valid only until the next login or logout clears that.
  const SocialUser* GetPlayerProfile() const override { return member_ ? &*member_ : nullptr; }
  std::string GetPlayerProfileImageUrl(int, int) const override { return member_ ? member_->avatarUrl : ""; }
  // Only the signed-in member's own picture is known; any other id gives an empty string. The
  // requested size has no effect.
  std::string GetProfileImageUrl(std::string_view userId, int, int) const override {
    return member_ && member_->userId == userId ? member_->avatarUrl : "";
  }

  Task<Users> CoGetFriends() override { co_return NoUsers(); }
  Task<Users> CoGetUsers(std::vector<std::string>) override { co_return NoUsers(); }

 private:
  Task<> CoInit();
  Task<> CoLogin();
  Task<> CoLogout();
  /// The result of a success. Empty for a failure, and when the time is up.
  Task<std::optional<std::string>> CoAsk(std::function<void(TVEventHandler)> call, double seconds);
  void ReadLogin(const std::string& result);
  void Clear();
  Users NoUsers();

  TVPlugController& bridge_;
  Dependencies services_;
  CoroutineRunner& runner_;
  Logger& log_;
  bool isInitialized_ = false, hasExplainedNoUsers_ = false;
  std::string accessToken_;
  std::optional<SocialUser> member_;
  Subscription webViewClose_;
  // Declared last, so it's destroyed first, while the members that the coroutines use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::social
