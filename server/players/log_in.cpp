#include "server/players/log_in.h"

#include "base/text/base64.h"
#include "server/call.h"
#include "server/players/accounts.h"
#include "server/players/people.h"

namespace velkor::server {

namespace {

/// The text before and after the separator.
std::pair<std::string_view, std::string_view> Cut(std::string_view text, std::string_view separator) {
  const size_t at = text.find(separator);
  return at == text.npos ? std::pair(text, std::string_view())
                         : std::pair(text.substr(0, at), text.substr(at + separator.size()));
}

/// With credentials that open nothing, only a new account gets the player any further.
Refusal NoSuchAccount() { return {401, "There is no such account.", Json::Object({{"ShouldCreateNewAccount", true}})}; }

}  // namespace

std::string_view AuthorizationOf(const HttpHeaders& headers, std::string_view scheme) {
  const auto [first, second] = Cut(headers["Authorization"], " ");
  return first == scheme ? second : std::string_view();
}

Account& LogIn(Accounts& accounts, const HttpHeaders& headers) {
  const std::string_view id = headers["X-QVA-ID"];
  for (std::string_view scheme : {"Facebook", "Tevash", "Brask"}) {
    std::string_view token = AuthorizationOf(headers, scheme);
    if (token.empty()) continue;
    const bool isBrask = scheme == "Brask";
    const std::string decoded = isBrask ? DecodeBase64(token) : "";
    if (isBrask) token = Cut(decoded, ":::").second;
    if (Account* account = accounts.LogInWithToken(id, token)) return *account;
    Account* account = accounts.Find(id);
    if (!account) throw NoSuchAccount();
    // The partner's current token opens it too, whichever it was linked with.
    if (!account->socialUser.empty() && UserOfToken(token) == account->socialUser) return *account;
    // Somebody else has signed in at the partner's: a fresh token wouldn't help.
    if (token == TokenOf(UserOfToken(token)))
      throw Refusal(401, "This is another person's token.", Json::Object({{"ShouldCreateNewAccount", true}}));
    throw Refusal(401, "The partner's token doesn't open this account.",
                  Json::Object({{isBrask ? "ShouldRefreshBraskSessionKey" : "ShouldAuthenticateFacebook", true}}));
  }

  const std::string basic = DecodeBase64(AuthorizationOf(headers, "Basic"));
  const std::string withPartner = DecodeBase64(AuthorizationOf(headers, "BasicBrask"));
  std::string_view device, password;
  if (!withPartner.empty()) {
    std::tie(device, password) = Cut(withPartner, ":::");
    password = Cut(password, ":::").first;
  } else if (const size_t colon = basic.rfind(':'); colon != basic.npos) {
    device = std::string_view(basic).substr(0, colon);  // it may have colons, this server's passwords don't
    password = std::string_view(basic).substr(colon + 1);
  } else {
    throw Refusal(401, "This needs an account's credentials.");
  }
  if (Account* account = accounts.LogIn(id, device, password)) return *account;
  throw NoSuchAccount();
}

}  // namespace velkor::server
