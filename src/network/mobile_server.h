#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "network/call_kind.h"
#include "network/forward.h"
#include "network/open_orders.h"
#include "network/transport/transaction.h"

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace velkor::network {

/// What is to follow a reply: nothing, the same request once more as a new one, or the end of play.
enum class ApiCallbackResult { Ok, Retry, FatalError };

/// A call to the game server, which may take several attempts. Controllers of single areas make these through their
/// base class, `ApiController`.
struct ServerCall {
  CallKind kind = CallKind::Essential;
  std::function<Transaction()> getTransaction;  // asked anew for each attempt
  std::function<ApiCallbackResult(const Transaction&)> onSuccess;
  std::function<bool(const Transaction&)> onFailure;   // true when that failure is dealt with: no dialog, no recovery
  std::function<void(const Transaction& last)> onEnd;  // once, unless the call was stopped or threw
  bool showsNotice = true;                             // at the failure of an interactive call
  std::string accountId = {};                          // only a session of this account sends it, if it isn't empty
};

/// Performs calls to the game server from start to end: opens a session where one is needed, repeats, recovers, asks
/// the player, and raises the signals that end play. Every call ends.
class MobileServer {
 public:
  INJECT(MobileServer(CoroutineRunner& runner, NetworkManager& network, AuxiliaryNetworkManager& auxiliary,
                      EventManager& events, ServerTime& time, Lazy<SessionController> session,
                      Lazy<IStartupController> startup, Lazy<StartupApiController> state,
                      CommonResponseProcessor& common, INetworkErrorHandler& dialogs, ISdkLogin& social,
                      StoredCredentials& credentials, NetworkEvents& reports, PlayerPrefs& prefs,
                      Named<Logger, "NETWORK"> log));

  /// Continues when its caller is destroyed; stop the task to cancel it.
  TaskHandle PerformAuthenticatedRequest(ServerCall call);
  /// Needs no session. The headers say who asks, if anybody.
  TaskHandle PerformUnauthenticatedRequest(HttpHeaders authentication, ServerCall call);

  /// How often a failure has ended play so far.
  int EndsOfPlay() const { return endsOfPlay_; }

 private:
  struct Attempt;
  enum class Next : uint8_t;
  using Dialog = void (INetworkErrorHandler::*)(std::function<void()> retry, std::function<void()> cancel);

  Task<> CoPerform(ServerCall call, HttpHeaders authentication, bool needsSession);
  Task<Next> CoTry(Attempt& attempt);
  /// Unknown until the start-up reply.
  DateTime Now() const;
  Task<> CoIdentify(Attempt& attempt);
  void LookUpChanges(const Attempt& attempt);
  Task<> CoLookUpState();
  Task<bool> CoWaitForSession(const Attempt& attempt);
  Task<Next> CoHandleSuccess(Attempt& attempt);
  Task<Next> CoHandleFailure(Attempt& attempt);
  Task<std::optional<Next>> CoHandleRefusal(Attempt& attempt, ErrorResponse error);
  Next RepeatOrGiveUp(Attempt& attempt);
  void GiveUp(const Attempt& attempt);
  Task<Next> CoHandleLostConnection(Attempt& attempt);
  Task<bool> CoAskPlayer(Dialog dialog);
  void EndPlay(Signal<>& signal);

  NetworkManager& network_;
  AuxiliaryNetworkManager& auxiliary_;
  EventManager& events_;
  ServerTime& time_;
  Lazy<SessionController> session_;
  Lazy<IStartupController> startup_;
  Lazy<StartupApiController> state_;
  CommonResponseProcessor& common_;
  INetworkErrorHandler& dialogs_;
  ISdkLogin& social_;
  StoredCredentials& credentials_;
  NetworkEvents& reports_;
  Logger& log_;
  const FrameClock& clock_;
  int endsOfPlay_ = 0;           // so far; a restart follows each
  bool isStateInDoubt_ = false;  // the game may not show all that the server has done
  OpenOrders openOrders_;
  Subscription stateArrivals_;
  TaskHandle lookingUp_;
  TaskHandle playElsewhere_;  // until the player wants to go on here
  TaskScope tasks_;
};

}  // namespace velkor::network
