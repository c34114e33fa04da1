/*
 * Opens and closes the session with the game server, and passes its token on to whatever depends
 * on it. `StartSession` lets callers share one running request; its coroutine sends the stored
 * credentials, then sets up both network managers, the heartbeat and the server time before it
 * announces the session. `SessionExpired` undoes the authentication and the heartbeat, after which
 * `StartSession` sends a new request.
 */
#include "network/session_controller.h"

#include "base/log/log.h"
#include "framework/server_time.h"
#include "network/account/authenticator.h"
#include "network/heartbeat_manager.h"
#include "network/network_events.h"
#include "network/transport/auxiliary_network_manager.h"
#include "network/transport/network_manager.h"

namespace velkor::network {

void Describe(Fields& f, SessionResponse& r) {
  f("AccountId", r.accountId)("AccessToken", r.accessToken)("SessionId", r.sessionId);
  f("AccountSupportCode", r.accountSupportCode)("HeartbeatIntervalSeconds", r.heartbeatIntervalSeconds);
  f("ServerTime", r.serverTime);
}

SessionController::SessionController(ApiDependencies& api, CoroutineRunner& runner, NetworkManager& network,
                                     AuxiliaryNetworkManager& auxiliary, const Authenticator& authenticator,
                                     HeartbeatManager& heartbeat, ServerTime& time, NetworkEvents& events,
                                     Named<Logger, "NETWORK"> log)
    : ApiController(api, api.endPoints.session),
      network_(network),
      auxiliary_(auxiliary),
      authenticator_(authenticator),
      heartbeat_(heartbeat),
      time_(time),
      events_(events),
      log_(log),
      tasks_(runner) {}

// An empty handle means that a session exists already. A finished handle doesn't prove success,
// since a failed start ends normally too; callers must look at the network manager's
// authentication.
TaskHandle SessionController::StartSession() {
  if (network_.IsAuthenticated()) {
    log_.Info("Session already started, not calling again");
    return {};
  }
  if (starting_.IsRunning()) {
    log_.Info("Returning session lock");
  } else {
    // The handle is kept so that later callers get the same task while it runs. Once it has ended
    // without a session, the next call starts another.
    starting_ = tasks_.Start(CoStartSession());
  }
  return starting_;
}

Task<> SessionController::CoStartSession() {
  const HttpHeaders account = authenticator_.GetStoredAuthentication();
  ApiReply<SessionResponse> reply = co_await Send<SessionResponse>(
      Essential, NeverEmpty, Request::Post(GetPath()),
      {.recovery = RecoveryStrategy::NoRecovery, .onFailure = [](auto&) { return true; }, .unauthenticated = account});
  // A reply without a token counts as a failure. `session_` and the authentication are then left
  // as they were.
  const bool isUsable = reply && !reply->accessToken.empty();
  if (reply && !isUsable) log_.Error("The reply to POST {} has no AccessToken.", GetPath());
  if (!isUsable) {
    log_.Info("Kill session lock");
    co_return;
  }
  log_.Info("Session started successfully");
  session_ = std::move(*reply);
  // The reply may omit the account; the ID that was sent with the request then fills in.
  if (session_.accountId.empty()) session_.accountId = account["X-QVA-ID"];
  network_.SetAuthentication(authenticator_.GetTokenAuthentication(session_.accessToken));
  auxiliary_.SetAuthentication(network_.GetAuthentication());
  heartbeat_.Start(session_.heartbeatIntervalSeconds);
  if (session_.serverTime) time_.SetServerTime(*session_.serverTime);
  // Last, so that listeners find the authentication, the heartbeat and the server time already
  // set.
  sessionStarted_.Dispatch(session_);
}

void SessionController::SessionExpired() {
  log_.Info("Session expired. Clearing authentication");
  // Stopped before the authentication is cleared, or a late reply could set it again. `session_`
  // stays, so `Session()` still describes the session that ended.
  starting_.Stop();  // it may be for an account that is no longer the player's
  network_.SetAuthentication({});
  auxiliary_.SetAuthentication({});
  events_.sessionEndedSignal.Dispatch();
  heartbeat_.Stop();
}

Subscription SessionController::WaitForSocialAuthCredentials() {
  isLinking_ = true;
  // The caller must hold the subscription for as long as the linking lasts. It refers to this
  // controller, so it must end before the controller is destroyed.
  return Subscription([this] { isLinking_ = false; });
}

}  // namespace velkor::network
