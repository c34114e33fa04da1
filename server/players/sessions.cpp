/*
 * Ties calls to accounts by random tokens, in sessions held only in memory. Start checks the
 * credentials and opens a session, Find turns a later call's token into its account, and End drops
 * all that an account has. A session lasts as long as Find keeps renewing its last use.
 */
#include "server/players/sessions.h"

#include "base/time/device_clock.h"
#include "network/transport/random_id.h"
#include "server/call.h"
#include "server/players/accounts.h"
#include "server/players/log_in.h"

namespace velkor::server {

Json Sessions::Start(const HttpHeaders& headers) {
  const Account& account = LogIn(accounts_, headers);
  const std::string deviceId(headers["X-Device-ID"]);
  // The same device's old session goes at once. Another device's stays and is only marked, so that
  // Find can tell that device why it was refused. The new session must be added after the marking,
  // or it would be marked itself.
  std::erase_if(sessions_, [&](const auto& entry) {
    const Session& session = entry.second;
    return IsUnused(session) || (session.accountId == account.id && session.deviceId == deviceId);
  });
  for (auto& [token, session] : sessions_) session.isTakenOver |= session.accountId == account.id;

  const std::string token = network::MakeRandomId();
  sessions_[token] = {account.id, deviceId, clock_.Uptime()};
  // The support code splits the id after five characters, which it must at least have.
  return Json::Object({{"AccountId", account.id},
                       {"AccessToken", token},
                       {"SessionId", network::MakeRandomId()},
                       {"SendDeviceInfo", false},
                       {"AccountSupportCode", account.id.substr(0, 5) + "-" + account.id.substr(5)},
                       {"HeartbeatIntervalSeconds", TotalSeconds(kHeartbeatInterval)},
                       {"ServerTime", clock_.UtcNow().ToIso()}});
}

Account& Sessions::Find(const HttpHeaders& headers) {
  const auto session = sessions_.find(AuthorizationOf(headers, "Token"));
  const bool isThere = session != sessions_.end() && !IsUnused(session->second);
  Account* account = isThere ? accounts_.Find(session->second.accountId) : nullptr;
  if (!account) throw Refusal(401, "This needs a session.", Json::Object({{"SessionExpired", true}}));
  if (session->second.isTakenOver)
    throw Refusal(401, "The player has moved to another device.", Json::Object({{"SessionAcquiredElsewhere", true}}));
  // Refused calls don't get this far, so a session that was taken over runs out and is then
  // reported as expired.
  session->second.lastUse = clock_.Uptime();
  return *account;
}

void Sessions::End(std::string_view accountId) {
  std::erase_if(sessions_, [&](const auto& entry) { return entry.second.accountId == accountId; });
}

bool Sessions::IsUnused(const Session& session) const {
  // That is 360 seconds; a session last used exactly that long ago still counts.
  return clock_.Uptime() - session.lastUse > 3 * kHeartbeatInterval;  // two heartbeats may get lost
}

}  // namespace velkor::server
