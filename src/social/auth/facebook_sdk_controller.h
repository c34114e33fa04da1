/*
 * Keeps the player's profile, while the token is asked of ISocialNetwork each time. A player can
 * therefore be logged in without having a profile, and callers load it as a second step. The
 * started tasks carry no result, so the getters tell what came of them.
 */
#pragma once

#include "base/async/subscription.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "social/auth/social_network.h"
#include "social/auth/social_sdk_controller.h"
#include "social/forward.h"

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::social {

/// Signs players in with the social network. Initialising, logging in and fetching the profile happen one at a time; a
/// login that comes during another of these is dropped.
class FacebookSdkController final : public ISocialSdkController {
 public:
  INJECT(FacebookSdkController(ISocialNetwork& network, const SocialNetworkSettings& settings, ConfigManager& config,
                               const SocialAnalyticsTracker& analytics, CoroutineRunner& runner,
                               Named<Logger, "SOCIAL"> log));

  TaskHandle InitSDK() override { return tasks_.Start(CoInit()); }
  TaskHandle LoginSDK() override { return tasks_.Start(CoLogin()); }
  // Finishes at once without a new token. A caller that needs one has to go through LoginSDK.
  TaskHandle RefreshToken() override { return {}; }
  TaskHandle LogoutSDK() override;
  TaskHandle LoadPlayerProfile() override { return tasks_.Start(CoLoadProfile()); }

  bool IsLoginFailureKnown() const override { return isLoginCancelled_; }
  bool IsLoggedIntoSdk() const override { return network_.CurrentAccessToken().has_value(); }
  std::string GetSDKAccessToken() const override;
  // Empty until the profile is loaded, even when there is a token.
  std::string GetSDKUserId() const override { return socialUser_ ? socialUser_->userId : ""; }
  // Points into `socialUser_`, so a logout makes it invalid and a new profile changes what it
  // shows. Don't keep it across a wait.
  const SocialUser* GetPlayerProfile() const override { return socialUser_ ? &*socialUser_ : nullptr; }
  std::string GetPlayerProfileImageUrl(int width, int height) const override;
  std::string GetProfileImageUrl(std::string_view userId, int width, int height) const override;

  Task<Users> CoGetFriends() override;
  Task<Users> CoGetUsers(std::vector<std::string> userIds) override;

 private:
  Task<> CoInit();
  Task<> CoLogin();
  Task<> CoLoadProfile();
  Task<ISocialNetwork::GraphReply> CoGet(std::string path);
  void ReadProfile(const ISocialNetwork::GraphReply& reply);
  void FailProfile(std::string_view reason);
  Subscription MarkBusy();

  ISocialNetwork& network_;
  const SocialNetworkSettings& settings_;
  ConfigManager& config_;
  const SocialAnalyticsTracker& analytics_;
  Logger& log_;
  std::optional<SocialUser> socialUser_;
  // The first guards the three tasks; the second tells whether the last answered login was
  // cancelled by the player.
  bool isBusy_ = false, isLoginCancelled_ = false;
  // Declared last and so destroyed first, while the fields that the tasks use still exist.
  TaskScope tasks_;
};

}  // namespace velkor::social
