/*
 * Decides how the partner's present user gets to a game account, and keeps the stored credentials
 * in step with that choice. CoOpenAccount links, logs in or merely refreshes the token, depending
 * on the credentials and on the user remembered in the prefs. That user is written only after
 * success, and IsOfAnotherUser compares against it the next time.
 */
#include "social/auth/social_account_link.h"

#include "framework/prefs/player_prefs.h"
#include "network/account/stored_credentials.h"
#include "network/session_controller.h"
#include "social/auth/social_permission_manager.h"
#include "social/auth/social_sdk_controller.h"

namespace velkor::social {

SocialAccountLink::SocialAccountLink(const ISocialSdkController& sdk, network::StoredCredentials& credentials,
                                     network::SessionController& session, network::SocialAuthApiController& link,
                                     network::LoginApiController& login, PlayerPrefs& prefs,
                                     SocialPermissionManager& permissions)
    : sdk_(sdk),
      credentials_(credentials),
      session_(session),
      link_(link),
      login_(login),
      prefs_(prefs),
      permissions_(permissions) {}

bool SocialAccountLink::IsLoggedIn() const {
  return sdk_.IsLoggedIntoSdk() && credentials_.HasSocialAuthCredentials() && !credentials_.AreRejected();
}

bool SocialAccountLink::IsOfAnotherUser() const {
  const std::string lastUser = prefs_.GetString(kLastUserKey);
  // Without a remembered user the answer is false, so CoOpenAccount then only refreshes the token
  // unless the account was rejected.
  return credentials_.HasSocialAuthCredentials() && !lastUser.empty() && lastUser != sdk_.GetSDKUserId();
}

Task<SocialAccountLink::Reply> SocialAccountLink::CoOpenAccount() {
  // Both are copied before any wait, so the user remembered below is the one whose token was sent,
  // even if the partner's user changes meanwhile.
  const std::string user = sdk_.GetSDKUserId(), token = sdk_.GetSDKAccessToken();
  Reply reply;
  if (!credentials_.HasSocialAuthCredentials() && !credentials_.AreRejected()) {
    reply = co_await link_.LinkToSocialAccount(user, token);
  } else if (IsOfAnotherUser() || credentials_.AreRejected()) {
    const std::string lastAccount = credentials_.GetQvaId();
    auto login = co_await login_.Login(user, token);
    reply.status = login.status;
    reply.errorText = login.errorText;
    // With "A" stored before the request, a login that returns "B" sets the flag and one that
    // returns "A" clears it.
    if (login) reply.value.emplace().hasChangedAccount = login->qvaId != lastAccount;
  } else {
    UpdateToken();
    // The session is ended only after the new token is stored.
    session_.SessionExpired();
    reply.value.emplace();
  }
  if (reply) {
    prefs_.SetString(kLastUserKey, user);
    prefs_.Save();
  }
  co_return reply;
}

void SocialAccountLink::UpdateToken() {
  credentials_.StoreSocialAuthCredentials(credentials_.GetQvaId(), sdk_.GetSDKAccessToken());
}

void SocialAccountLink::Leave() {
  if (!credentials_.HasSocialAuthCredentials()) return;
  permissions_.ResetFriendsPermissionRequestedFlag();  // its key contains the account's id
  credentials_.Clear();
  session_.SessionExpired();
}

}  // namespace velkor::social
