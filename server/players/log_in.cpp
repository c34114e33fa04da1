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

/// `flag` tells the client how to get a fresh token.
Account& LogInWithToken(Accounts& accounts, std::string_view id, std::string_view token, std::string_view flag) {
  if (Account* account = accounts.LogInWithToken(id, token)) return *account;
  Account* account = accounts.Find(id);
  if (!account) throw NoSuchAccount();
  // The partner's current token opens it too, whichever it was linked with.
  if (!account->socialUser.empty() && UserOfToken(token) == account->socialUser) return *account;
  // Somebody else has signed in at the partner's: a fresh token wouldn't help.
  if (token == TokenOf(UserOfToken(token)))
    throw Refusal(401, "This is another person's token.", Json::Object({{"ShouldCreateNewAccount", true}}));
  throw Refusal(401, "The partner's token doesn't open this account.", Json::Object({{flag, true}}));
}

Account& LogInWithPassword(Accounts& accounts, std::string_view id, std::string_view device,
                           std::string_view password) {
  if (Account* account = accounts.LogIn(id, device, password)) return *account;
  throw NoSuchAccount();
}

}  // namespace

std::string_view AuthorizationOf(const HttpHeaders& headers, std::string_view scheme) {
  const auto [first, second] = Cut(headers["Authorization"], " ");
  return first == scheme ? second : std::string_view();
}

Account* FindMember(Accounts& accounts, const HttpHeaders& headers) {
  const std::string_view token = AuthorizationOf(headers, "Bearer");
  Account* account = token.empty() ? nullptr : accounts.FindSocialUser(UserOfToken(token));
  return account && token == TokenOf(account->socialUser) ? account : nullptr;
}

Account& LogIn(Accounts& accounts, const HttpHeaders& headers) {
  const std::string_view id = headers["X-QVA-ID"];
  const auto [scheme, credentials] = Cut(headers["Authorization"], " ");
  if (!credentials.empty() && (scheme == "Facebook" || scheme == "Tevash"))
    return LogInWithToken(accounts, id, credentials, "ShouldAuthenticateFacebook");
  // The others are Base64: "user:::token", "device:::password:::user:::token" and "device:password".
  const std::string text = DecodeBase64(credentials);
  if (!credentials.empty() && scheme == "Brask")
    return LogInWithToken(accounts, id, Cut(text, ":::").second, "ShouldRefreshBraskSessionKey");
  if (!text.empty() && scheme == "BasicBrask") {
    const auto [device, rest] = Cut(text, ":::");
    return LogInWithPassword(accounts, id, device, Cut(rest, ":::").first);
  }
  const size_t colon = text.rfind(':');  // the device may have colons, this server's passwords don't
  if (colon != text.npos && scheme == "Basic")
    return LogInWithPassword(accounts, id, text.substr(0, colon), text.substr(colon + 1));
  throw Refusal(401, "This needs an account's credentials.");
}

}  // namespace velkor::server
