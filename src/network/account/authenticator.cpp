/*
 * Builds the headers that identify the account, for opening a session and for the requests within
 * it. Opening one uses the stored social credentials if there are some, otherwise the device's
 * password, and the provider in the app config decides the form of the authorization. Nothing is
 * cached, so each call uses the current credentials and config.
 */
#include "network/account/authenticator.h"

#include "base/exceptions.h"
#include "base/text/base64.h"
#include "framework/config_manager.h"
#include "network/account/device_profile.h"
#include "network/account/i_sdk_login.h"
#include "network/account/stored_credentials.h"

#include <stdexcept>

namespace velkor::network {

namespace {

HttpHeaders AccountHeaders(std::string_view qvaId, std::string_view authorization) {
  HttpHeaders headers;
  headers.Set("X-QVA-ID", qvaId);
  headers.Set("X-Game-ID", "1");
  headers.Set("Authorization", authorization);
  return headers;
}

}  // namespace

Authenticator::Authenticator(const StoredCredentials& credentials, const DeviceProfile& device, const ISdkLogin& social,
                             ConfigManager& config)
    : credentials_(credentials), device_(device), social_(social), config_(config) {}

HttpHeaders Authenticator::GetStoredAuthentication() const {
  if (!credentials_.HasAny()) throw std::logic_error("Cannot get Stored Authentication with no credentials!");
  HttpHeaders headers =
      AccountHeaders(credentials_.GetQvaId(),
                     credentials_.HasSocialAuthCredentials() ? SocialAuthorization() : AnonymousAuthorization());
  // Only fills gaps, so the account headers set above keep their values.
  headers.AddMissing(device_.GetHeaders());
  return headers;
}

HttpHeaders Authenticator::GetTokenAuthentication(std::string_view sessionToken) const {
  // The session token replaces the stored credentials here, and the device headers are not
  // repeated.
  return AccountHeaders(credentials_.GetQvaId(), fmt::format("Token {}", sessionToken));
}

std::string Authenticator::SocialAuthorization() const {
  switch (config_.Config().socialAuthProvider) {
    case SocialAuthProvider::Facebook:
      return "Facebook " + credentials_.GetSocialAccessToken();
    case SocialAuthProvider::Tevash:
      return "Tevash " + credentials_.GetSocialAccessToken();
    case SocialAuthProvider::Brask:
      // This provider needs the user id besides the token, both from the SDK and not from the
      // stored credentials: "u1" and "t1" are encoded as "u1:::t1".
      return "Brask " + EncodeBase64(fmt::format("{}:::{}", social_.GetSDKUserId(), social_.GetSDKAccessToken()));
    case SocialAuthProvider::Unknown:
      break;
  }
  // Reached for Unknown and for a value outside the enum.
  throw ConfigException("Unknown/Unsupported Social Auth Binding. Check AppConfig.");
}

std::string Authenticator::AnonymousAuthorization() const {
  const std::string id = device_.DeviceId(), password = credentials_.GetDevicePassword();
  // An unknown provider is no error here, unlike in SocialAuthorization: the device id and
  // password suffice. Only Brask adds the SDK's user id and token, under a scheme name of its own.
  if (config_.Config().socialAuthProvider != SocialAuthProvider::Brask)
    return "Basic " + EncodeBase64(fmt::format("{}:{}", id, password));
  return "BasicBrask " + EncodeBase64(fmt::format("{}:::{}:::{}:::{}", id, password, social_.GetSDKUserId(),
                                                  social_.GetSDKAccessToken()));
}

}  // namespace velkor::network
