#pragma once

#include "base/decimal.h"
#include "network/controllers/api_controller.h"
#include "network/forward.h"
#include "network/models/common_response.h"

#include <optional>
#include <string>

namespace velkor::network {

struct LoginResponse {
  std::string qvaId;
};
void Describe(Fields& f, LoginResponse& r);

/// How far an account has come.
struct CredentialsPreviewProgress {
  Balances balances;
  int level = 0;
};
void Describe(Fields& f, CredentialsPreviewProgress& p);

struct AuthResponse {
  std::string qvaIdAfterMigration;                             // when the server moved the player to another account
  std::optional<CredentialsPreviewProgress> facebookProgress;  // of that account, from servers that tell it
  Decimal creditsAwarded;
  Decimal loyaltyAwarded;
  bool hasChangedAccount = false;  // compared with the device's own
};
void Describe(Fields& f, AuthResponse& r);

/// Signs in with an account that exists already, and plays on with that. The user and the access token are those of the
/// social network or partner.
class LoginApiController : public ApiController {
 public:
  INJECT(LoginApiController(ApiDependencies& api, const DeviceProfile& device, StoredCredentials& credentials,
                            SessionController& session, ConfigManager& config));
  /// The caller tells the player when it fails.
  ApiCall<LoginResponse> Login(const std::string& userId, const std::string& accessToken);

 private:
  const DeviceProfile& device_;
  StoredCredentials& credentials_;
  SessionController& session_;
  ConfigManager& config_;
};

/// Ties the device's own account to one of a social network or partner.
class SocialAuthApiController : public ApiController {
 public:
  INJECT(SocialAuthApiController(ApiDependencies& api, const Authenticator& authenticator,
                                 StoredCredentials& credentials, SessionController& session, ConfigManager& config));
  /// The caller tells the player when it fails.
  ApiCall<AuthResponse> LinkToSocialAccount(const std::string& userId, const std::string& accessToken);

 private:
  const Authenticator& authenticator_;
  StoredCredentials& credentials_;
  SessionController& session_;
  ConfigManager& config_;
};

class LogoutApiController : public ApiController {
 public:
  INJECT(LogoutApiController(ApiDependencies& api)) : ApiController(api, api.endPoints.logout) {}
  TaskHandle ExpireSession() { return Send(Background, Request::Post(GetPath())).Detach(); }
};

}  // namespace velkor::network
