#pragma once

#include "base/forward.h"
#include "base/json/json.h"
#include "base/time/date_time.h"
#include "network/transport/http_headers.h"

#include <chrono>
#include <functional>
#include <map>
#include <string>
#include <string_view>

namespace velkor::server {

struct Account;
class Accounts;

/// Who is playing. An account has one session at a time; one that nobody uses ends.
class Sessions {
 public:
  static constexpr TimeSpan kHeartbeatInterval = std::chrono::seconds(120);

  Sessions(const DeviceClock& clock, Accounts& accounts) : clock_(clock), accounts_(accounts) {}

  /// Answers what the client must know of it. The request's headers say whose session it is.
  Json Start(const network::HttpHeaders& headers);
  /// The account whose session token the headers carry. Refuses the call when there is none.
  Account& Find(const network::HttpHeaders& headers);
  /// Ends all sessions of the account.
  void End(std::string_view accountId);

 private:
  struct Session {
    std::string accountId, deviceId;
    TimeSpan lastUse;
    bool isTakenOver = false;  // by another device of the same player
  };

  bool IsUnused(const Session& session) const;

  const DeviceClock& clock_;
  Accounts& accounts_;
  std::map<std::string, Session, std::less<>> sessions_;  // by token
};

}  // namespace velkor::server
