/*
 * Declares the partner's implementation of the social SDK interface. Its actions start coroutines
 * in `tasks_`, and the short queries defined in the class answer from members without calling the
 * SDK. Those members hold three things: the result of the last connect, the accounts that were
 * read, and the events that are being waited for. Until InitSDK has run no events arrive, so the
 * queries give their initial values.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/auth/social_sdk_controller.h"
#include "social/forward.h"
#include "social/partner/sdk/brask_records.h"

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

struct BraskSdkSettings;

/// Connects to the publishing partner: as a guest, or through the social network once the player has signed in.
class BraskSdkController final : public ISocialSdkController {
 public:
  using Dependencies = Uses<BraskSdkSettings, ConfigManager, Device, EventManager, network::INetworkErrorHandler,
                            Resources, Scene, SocialPermissionManager, network::StoredCredentials>;

  INJECT(BraskSdkController(BraskSdk& sdk, BraskSdkEventPoller& poller, const SocialAnalyticsTracker& analytics,
                            Dependencies services, CoroutineRunner& runner, Named<Logger, "SOCIAL"> log));

  TaskHandle InitSDK() override;
  TaskHandle LoginSDK() override { return tasks_.Start(CoLogin()); }
  TaskHandle RefreshToken() override;
  TaskHandle LogoutSDK() override { return tasks_.Start(CoLogout()); }
  TaskHandle LoadPlayerProfile() override { return tasks_.Start(CoLoadProfile()); }

  // True once any connect has succeeded, or while the last failure was a cancelled, rejected or
  // invalid login. After a mere network failure at the start it stays false.
  bool KnowsLoginState() const override { return hasConnected_ || isRefused_; }
  // Covers only a cancellation by the player; other failures don't count.
  bool IsLoginFailureKnown() const override { return isLoginCancelled_; }
  /// A guest's connection doesn't count.
  bool IsLoggedIntoSdk() const override { return network_ == brask::Network::Facebook && !isLoggedOut_; }
  std::string GetSDKAccessToken() const override { return sessionKey_; }
  // "0" until an event has brought a user id.
  std::string GetSDKUserId() const override { return std::to_string(coreUserId_); }
  /// "Guest" until a profile has been loaded.
  const SocialUser* GetPlayerProfile() const override { return &socialUser_; }
  std::string GetPlayerProfileImageUrl(int, int) const override { return socialUser_.avatarUrl; }
  std::string GetProfileImageUrl(std::string_view userId, int width, int height) const override;

  Task<Users> CoGetFriends() override;
  Task<Users> CoGetUsers(std::vector<std::string> userIds) override;

 private:
  Task<> CoInit();
  Task<> CoLogin();
  Task<> CoConnect(brask::Network network);
  Task<> CoLogout();
  Task<> CoLoadProfile();
  /// Waits for the event that ends a request; false when none comes in time.
  Task<bool> CoWaitFor(brask::EventType completion, double seconds);

  brask::Network ChooseNetwork() const;
  void OnEvent(const BraskSdkEvent& event);
  void OnNetworkConnectCompleted(const brask::EventNetworkConnectCompleted* connect);
  void ConnectFailed(const brask::EventNetworkConnectCompleted* connect);
  void SetupPushNotification();
  void OnAccountRequestCurrentCompleted(const brask::EventRequestCompleted* request);
  void ReadFriends(const brask::EventRequestCompleted* request, std::string_view what);
  std::optional<brask::AccountData> FindAccount(std::string_view userId) const;
  SocialUser GetUser(const brask::AccountData& account) const;

  BraskSdk& sdk_;
  BraskSdkEventPoller& poller_;
  const SocialAnalyticsTracker& analytics_;
  Dependencies services_;
  Logger& log_;
  // hasConnected_ is never reset, while isRefused_ is worked out anew with each failure that
  // carries a record.
  bool isInitialized_ = false, hasConnected_ = false, isRefused_ = false, isLoggedOut_ = false;
  bool isLoggingIn_ = false, isLoginCancelled_ = false;
  // Changes only when a connect succeeds and so outlives a logout, which is why the login query
  // also looks at isLoggedOut_.
  brask::Network network_ = brask::Network::Unknown;
  std::string sessionKey_;
  int64_t coreUserId_ = 0;
  int32_t connectRequest_ = 0, logoutRequest_ = 0;  // the latest
  SocialUser socialUser_;
  // Shared by the friends and the users requests; either reply replaces it.
  std::vector<SocialUser> friends_;
  // The event types for which a coroutine is waiting now.
  std::set<brask::EventType> awaited_;
  // Completions by type, starting at 0. They only grow, so several waits can each compare with
  // their own earlier count.
  std::map<brask::EventType, int> completions_;
  Subscription events_;
  // Declared last and so destroyed first, before the members that its coroutines use.
  TaskScope tasks_;
};

}  // namespace velkor::social
