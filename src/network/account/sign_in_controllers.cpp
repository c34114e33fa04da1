/*
 * Trades the user id and token of a social network or partner for an account id, and keeps the
 * outcome in the stored credentials. Both calls share one way of making the request body and go
 * out without a session: a login passes empty authentication headers, while linking passes those
 * of the account stored so far. Each drops the session before sending and again after storing, so
 * that no session of the earlier credentials is used on. A failed call stores nothing.
 */
#include "network/account/sign_in_controllers.h"

#include "base/text/text.h"
#include "framework/config_manager.h"
#include "network/account/authenticator.h"
#include "network/account/device_profile.h"
#include "network/account/stored_credentials.h"
#include "network/session_controller.h"

namespace velkor::network {

namespace {

// Brask takes the token as a session key together with a numeric user id. For other providers the
// user id is ignored and the token goes out alone.
Json MakeAuthRequest(SocialAuthProvider provider, std::string_view userId, std::string_view accessToken) {
  if (provider != SocialAuthProvider::Brask) return Json::Object({{"FacebookAccessToken", accessToken}});
  // An empty id is sent as 0 and "123" as 123, while one that can't be parsed, such as "abc",
  // throws instead of being sent.
  const std::optional<int64_t> number = userId.empty() ? 0 : ParseInteger<int64_t>(userId);
  if (!number) throw std::invalid_argument("The partner's user id isn't a number.");
  return Json::Object({{"SessionKey", accessToken}, {"CoreUserId", *number}});
}

}  // namespace

void Describe(Fields& f, LoginResponse& r) { f("QvaId", r.qvaId); }

void Describe(Fields& f, CredentialsPreviewProgress& p) { f("Balances", p.balances)("Level", p.level); }

void Describe(Fields& f, AuthResponse& r) {
  f("QvaIdAfterMigration", r.qvaIdAfterMigration)("FacebookProgress", r.facebookProgress);
  f("CreditsAwarded", r.creditsAwarded)("LoyaltyAwarded", r.loyaltyAwarded);
}

LoginApiController::LoginApiController(ApiDependencies& api, const DeviceProfile& device,
                                       StoredCredentials& credentials, SessionController& session,
                                       ConfigManager& config)
    : ApiController(api, api.endPoints.login),
      device_(device),
      credentials_(credentials),
      session_(session),
      config_(config) {}

ApiCall<LoginResponse> LoginApiController::Login(const std::string& userId, const std::string& accessToken) {
  session_.SessionExpired();
  const Json body = MakeAuthRequest(config_.Config().socialAuthProvider, userId, accessToken);
  return Send<LoginResponse>(Interactive, NeverEmpty, Request::Post(GetPath(), body, device_.GetHeaders()),
                             {.showsNotice = false, .unauthenticated = HttpHeaders()},
                             [this, accessToken](LoginResponse& login) {
                               // Also deletes the device password, and throws when the id or the
                               // token is empty.
                               credentials_.StoreSocialAuthCredentials(login.qvaId, accessToken);
                               session_.SessionExpired();  // if one was opened meanwhile, it is the old account's
                               return ApiCallbackResult::Ok;
                             });
}

SocialAuthApiController::SocialAuthApiController(ApiDependencies& api, const Authenticator& authenticator,
                                                 StoredCredentials& credentials, SessionController& session,
                                                 ConfigManager& config)
    : ApiController(api, api.endPoints.auth),
      authenticator_(authenticator),
      credentials_(credentials),
      session_(session),
      config_(config) {}

ApiCall<AuthResponse> SocialAuthApiController::LinkToSocialAccount(const std::string& userId,
                                                                   const std::string& accessToken) {
  // Taken before sending, since the reply is compared with it. It throws when no account is
  // stored, while the session is still untouched.
  const std::string oldId = credentials_.GetQvaId();
  const HttpHeaders account = authenticator_.GetStoredAuthentication();
  // Made before the session is dropped, so that a user id that isn't a number changes nothing.
  const Json body = MakeAuthRequest(config_.Config().socialAuthProvider, userId, accessToken);
  session_.SessionExpired();
  // Ends at the first failure already: recovery needs a session.
  auto linking = std::make_shared<Subscription>(session_.WaitForSocialAuthCredentials());
  return Send<AuthResponse>(Interactive, MayBeEmpty, Request::Post(GetPath(), body),
                            {.onFailure =
                                 [linking](const Transaction&) {
                                   // Both handlers share this subscription through the pointer, so
                                   // it ends whether the call fails or succeeds.
                                   linking->End();
                                   // False leaves the failure to the usual handling, so further
                                   // attempts may still follow.
                                   return false;
                                 },
                             .showsNotice = false,
                             .unauthenticated = account},
                            [this, linking, oldId, accessToken](AuthResponse& link) {
                              const std::string& newId = link.qvaIdAfterMigration;
                              // With "17" stored, an empty id or "0" in the reply keeps "17" and
                              // reports no change, while "42" becomes the account and sets
                              // hasChangedAccount.
                              const std::string id = newId.empty() || newId == "0" ? oldId : newId;
                              link.hasChangedAccount = id != oldId;
                              // Needed even when the id stays the same, because the token now
                              // takes the place of the device password.
                              credentials_.StoreSocialAuthCredentials(id, accessToken);
                              session_.SessionExpired();
                              // Comes last, when the new credentials are in place and the old
                              // session is gone.
                              linking->End();
                              return ApiCallbackResult::Ok;
                            });
}

}  // namespace velkor::network
