#pragma once

#include "network/transport/http_headers.h"

#include <string_view>

namespace velkor::server {

struct Account;
class Accounts;

/// The account that the headers' account id and credentials open, with a device's password or a sign-in partner's
/// token. Refuses the call when they don't belong together, and says what the client can do about it.
Account& LogIn(Accounts& accounts, const network::HttpHeaders& headers);

/// The account of the provider's member who calls; null without a valid token.
Account* FindMember(Accounts& accounts, const network::HttpHeaders& headers);

/// "Token abc" gives abc for the scheme "Token", and nothing for others.
std::string_view AuthorizationOf(const network::HttpHeaders& headers, std::string_view scheme);

}  // namespace velkor::server
