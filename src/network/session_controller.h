#pragma once

#include "network/controllers/api_controller.h"
#include "network/forward.h"

#include <optional>
#include <string>

namespace velkor::network {

class HeartbeatManager;

struct SessionResponse {
  std::string accountId;
  std::string accessToken;
  std::string sessionId;           // others may know it
  std::string accountSupportCode;  // players quote it to customer support
  float heartbeatIntervalSeconds = 0;
  std::optional<DateTime> serverTime;
};
void Describe(Fields& f, SessionResponse& r);

/// The session with the game server, under which every call is made that concerns the player.
class SessionController : public ApiController {
 public:
  INJECT(SessionController(ApiDependencies& api, CoroutineRunner& runner, NetworkManager& network,
                           AuxiliaryNetworkManager& auxiliary, const Authenticator& authenticator,
                           HeartbeatManager& heartbeat, ServerTime& time, NetworkEvents& events,
                           Named<Logger, "NETWORK"> log));

  /// One request, however many ask for it. Afterwards the network manager is authenticated, or it failed.
  TaskHandle StartSession();
  /// Forgets the session; the next call opens another.
  void SessionExpired();

  /// What the server said when the running or last session began.
  const SessionResponse& Session() const { return session_; }
  ReadOnlySignal<const SessionResponse&>& SessionStartedSignal() { return sessionStarted_; }

  /// While an account is being linked, calls that need a new session are refused: they would open it for the old one.
  bool ShouldWaitForSocialAuthCredentials() const { return isLinking_; }
  /// Until the subscription ends.
  Subscription WaitForSocialAuthCredentials();

 private:
  Task<> CoStartSession();

  NetworkManager& network_;
  AuxiliaryNetworkManager& auxiliary_;
  const Authenticator& authenticator_;
  HeartbeatManager& heartbeat_;
  ServerTime& time_;
  NetworkEvents& events_;
  Logger& log_;
  SessionResponse session_;
  Signal<const SessionResponse&> sessionStarted_;
  bool isLinking_ = false;
  TaskHandle starting_;
  TaskScope tasks_;
};

}  // namespace velkor::network
