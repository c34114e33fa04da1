#pragma once

#include "base/reflect/inject.h"
#include "network/forward.h"
#include "network/transport/http_headers.h"

#include <string>
#include <string_view>

namespace velkor::network {

/// Makes the headers that tell the server who asks.
class Authenticator {
 public:
  INJECT(Authenticator(const StoredCredentials& credentials, const DeviceProfile& device, const ISdkLogin& social,
                       ConfigManager& config));

  /// For opening a session: the stored account and the device. Throws `std::logic_error` when no account is stored.
  HttpHeaders GetStoredAuthentication() const;
  /// For everything in a running session.
  HttpHeaders GetTokenAuthentication(std::string_view sessionToken) const;

 private:
  std::string SocialAuthorization() const;
  std::string AnonymousAuthorization() const;

  const StoredCredentials& credentials_;
  const DeviceProfile& device_;
  const ISdkLogin& social_;
  ConfigManager& config_;
};

}  // namespace velkor::network
