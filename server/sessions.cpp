/*
 * Turns an account's credentials into a session token and later finds the account by that token.
 * `Start` logs in and replaces the session of the same device, while those on other devices stay
 * on as taken over. `Find` renews a session with each successful use. Both first drop sessions
 * unused for too long, so an expired token is treated like an unknown one.
 */
#include "server/sessions.h"

#include "base/base64.h"
#include "base/device_clock.h"
#include "network/transport/random_id.h"
#include "server/accounts.h"
#include "server/call.h"

namespace velkor::server {

namespace {

/// "Token abc" of the scheme Token gives abc.
std::string_view CredentialsOf(const HttpHeaders& headers, std::string_view scheme) {
  // The result is a view into the headers and mustn't outlive them. It is empty if the scheme
  // differs or no blank follows it.
  const std::string_view value = headers["Authorization"];
  const size_t blank = value.find(' ');
  return value.substr(0, blank) == scheme && blank != value.npos ? value.substr(blank + 1) : std::string_view();
}

}  // namespace

Account& LogIn(Accounts& accounts, const HttpHeaders& headers) {
  const std::string login = DecodeBase64(CredentialsOf(headers, "Basic"));
  const size_t colon = login.rfind(':');  // device ids may have one, passwords of this server don't
  if (colon == login.npos) throw Refusal(401, "This needs an account's credentials.");
  const std::string_view device = std::string_view(login).substr(0, colon);
  if (Account* account = accounts.LogIn(headers["X-QVA-ID"], device, std::string_view(login).substr(colon + 1)))
    return *account;
  // With credentials that open nothing, only a new account gets the player any further.
  throw Refusal(401, "There is no such account.", Json::Object({{"ShouldCreateNewAccount", true}}));
}

Json Sessions::Start(const HttpHeaders& headers) {
  const Account& account = LogIn(accounts_, headers);
  const std::string deviceId(headers["X-Device-ID"]);
  EndUnused();
  std::erase_if(sessions_, [&](const auto& entry) {
    return entry.second.accountId == account.id && entry.second.deviceId == deviceId;
  });
  // Marked rather than erased, so that `Find` can tell the other device why it was refused. This
  // must come before the new session is added, or that one would be marked too.
  for (auto& [token, session] : sessions_) session.isTakenOver |= session.accountId == account.id;

  const std::string token = network::MakeRandomId();
  sessions_[token] = {account.id, deviceId, clock_.Uptime()};
  // Needs an account id of at least five characters, as `substr(5)` throws on a shorter one;
  // "abcdefgh" becomes "abcde-fgh".
  return Json::Object({{"AccountId", account.id},
                       {"AccessToken", token},
                       {"SessionId", network::MakeRandomId()},
                       {"SendDeviceInfo", false},
                       {"AccountSupportCode", account.id.substr(0, 5) + "-" + account.id.substr(5)},
                       {"HeartbeatIntervalSeconds", TotalSeconds(kHeartbeatInterval)},
                       {"ServerTime", clock_.UtcNow().ToIso()}});
}

Account& Sessions::Find(const HttpHeaders& headers) {
  EndUnused();
  const auto session = sessions_.find(CredentialsOf(headers, "Token"));
  Account* account = session == sessions_.end() ? nullptr : accounts_.Find(session->second.accountId);
  if (!account) throw Refusal(401, "This needs a session.", Json::Object({{"SessionExpired", true}}));
  // Checked before `lastUse` is renewed, so a session that was taken over runs out even if its
  // device keeps asking.
  if (session->second.isTakenOver)
    throw Refusal(401, "The player has moved to another device.", Json::Object({{"SessionAcquiredElsewhere", true}}));
  session->second.lastUse = clock_.Uptime();
  return *account;
}

void Sessions::EndUnused() {
  // Two heartbeats may get lost.
  std::erase_if(sessions_, [oldest = clock_.Uptime() - 3 * kHeartbeatInterval](const auto& entry) {
    return entry.second.lastUse < oldest;
  });
}

}  // namespace velkor::server
