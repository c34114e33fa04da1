#pragma once

#include "base/reflect/inject.h"
#include "network/account/sign_in_controllers.h"
#include "social/forward.h"

#include <string>
#include <string_view>

namespace velkor::social {

/// Opens the game account of whoever is logged in with the sign-in partner.
class SocialAccountLink {
 public:
  INJECT(SocialAccountLink(const ISocialSdkController& sdk, network::StoredCredentials& credentials,
                           network::SessionController& session, network::SocialAuthApiController& link,
                           network::LoginApiController& login, PlayerPrefs& prefs,
                           SocialPermissionManager& permissions));

  /// Whether this device plays an account that the player is signed in to.
  bool IsLoggedIn() const;

  /// Whether the stored account belongs to somebody else than the partner's present user.
  bool IsOfAnotherUser() const;

  using Reply = network::ApiReply<network::AuthResponse>;
  /// Ties an anonymous account to the partner's user. When that user's own account is stored already, it only gets the
  /// new token, and the status is 0. That of another user stays theirs, and this user's is opened; so it is when the
  /// server has rejected the stored account.
  Task<Reply> CoOpenAccount();

  /// Gives the stored account the partner's present token.
  void UpdateToken();
  /// Leaves the partner's account. An anonymous one stays: nobody could ever open it again.
  void Leave();

 private:
  const ISocialSdkController& sdk_;
  network::StoredCredentials& credentials_;
  network::SessionController& session_;
  network::SocialAuthApiController& link_;
  network::LoginApiController& login_;
  PlayerPrefs& prefs_;
  SocialPermissionManager& permissions_;
};

/// This raw key stores the partner's user who played last.
inline constexpr std::string_view kLastUserKey = "fbid";

}  // namespace velkor::social
