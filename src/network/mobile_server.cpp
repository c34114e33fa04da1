#include "network/mobile_server.h"

#include "base/async/answer.h"
#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "network/account/i_sdk_login.h"
#include "network/account/stored_credentials.h"
#include "network/controllers/common_response_processor.h"
#include "network/i_network_error_handler.h"
#include "network/i_startup_controller.h"
#include "network/network_events.h"
#include "network/session_controller.h"
#include "network/startup_api_controller.h"
#include "network/transport/auxiliary_network_manager.h"
#include "network/transport/network_manager.h"
#include "network/transport/random_id.h"
#include "network/transport/retry_backoff.h"
#include "network/transport/secret_mask.h"

namespace velkor::network {

namespace {

constexpr int kMostRecoveries = 4;  // of an essential call
constexpr int kMostRepeats = 2;     // of any other
/// After that it isn't repeated, either: whoever waits has waited long enough.
constexpr double kLongestWithRepeats = 4;  // seconds
/// For the reply to a repeated request, which the server has at hand if it has done what was asked.
constexpr double kLongestRepeat = 10;  // seconds
constexpr double kBetweenLooks = 10;   // seconds, at the player's state

/// Without flags when the body is no such JSON.
ErrorResponse ReadErrorResponse(const Transaction& transaction) {
  try {
    return transaction.json.IsObject() ? Read<ErrorResponse>(transaction.json) : ErrorResponse();
  } catch (const JsonError&) {
    return {};
  }
}

/// "POST session", for the log.
std::string NameOf(const Request& request) {
  std::string name(EnumName(request.method));
  std::ranges::transform(name, name.begin(), [](char c) { return static_cast<char>(std::toupper(c)); });
  return name + " " + request.uri;
}

}  // namespace

enum class MobileServer::Next : uint8_t { End, Again, SameAgain };  // the last doesn't count as a new attempt

struct MobileServer::Attempt {
  ServerCall call;
  HttpHeaders authentication;
  bool needsSession;
  double start;
  int endsOfPlay;  // before the call
  int number = 0;
  std::string requestId = {};
  bool hasRecovered = false;   // from a failure of this call
  bool hasNewSession = false;  // since the server has refused the last one
  Subscription waitingAlert = {};
  Transaction transaction = {};

  std::string_view Kind() const { return needsSession ? "Authenticated" : "Unauthenticated"; }
  const std::string& Uri() const { return transaction.request.uri; }
  int Status() const { return transaction.ErrorCode().value_or(0); }
  /// Something that the player has asked for, and that may have changed the player's state.
  bool IsOrder() const { return call.kind == CallKind::Interactive && transaction.request.method != HttpMethod::Get; }
  /// Whether the balances may be others now than those that the game has been told.
  bool MayHideBalances() const {
    const OrderState state = transaction.state;
    if (IsOrder()) return state != OrderState::Done;
    // The game asks for some gifts by itself, such as that for coming back. A server without them gives none.
    const bool isUnseen = state == OrderState::Unknown || state == OrderState::Unusable;
    return isUnseen && transaction.request.method != HttpMethod::Get && transaction.findMismatch && Status() != 404;
  }
  bool MayRepeat() const {
    return transaction.recoveryStrategy != RecoveryStrategy::NoRecovery &&
           number < (call.kind == CallKind::Essential ? kMostRecoveries : kMostRepeats);
  }
};

MobileServer::MobileServer(CoroutineRunner& runner, NetworkManager& network, AuxiliaryNetworkManager& auxiliary,
                           EventManager& events, ServerTime& time, Lazy<SessionController> session,
                           Lazy<IStartupController> startup, Lazy<StartupApiController> state,
                           CommonResponseProcessor& common, INetworkErrorHandler& dialogs, ISdkLogin& social,
                           StoredCredentials& credentials, NetworkEvents& reports, PlayerPrefs& prefs,
                           Named<Logger, "NETWORK"> log)
    : network_(network),
      auxiliary_(auxiliary),
      events_(events),
      time_(time),
      session_(session),
      startup_(startup),
      state_(state),
      common_(common),
      dialogs_(dialogs),
      social_(social),
      credentials_(credentials),
      reports_(reports),
      log_(log),
      clock_(runner.Loop().Clock()),
      openOrders_(prefs),
      stateArrivals_(reports.reportSignal.AddListener([this](NetworkEvent event, const NetworkEventDetails&) {
        if (event == NetworkEvent::StartupInfoSuccess) isStateInDoubt_ = false;
      })),
      tasks_(runner) {}

TaskHandle MobileServer::PerformAuthenticatedRequest(ServerCall call) {
  return tasks_.Start(CoPerform(std::move(call), {}, true));
}

TaskHandle MobileServer::PerformUnauthenticatedRequest(HttpHeaders authentication, ServerCall call) {
  return tasks_.Start(CoPerform(std::move(call), std::move(authentication), false));
}

Task<> MobileServer::CoPerform(ServerCall call, HttpHeaders authentication, bool needsSession) {
  Attempt attempt{std::move(call), std::move(authentication), needsSession, clock_.RealTime(), endsOfPlay_};
  for (Next next = Next::Again; next != Next::End; attempt.number += next == Next::Again) {
    if (attempt.number > 0) co_await RealSeconds(attempt.number);
    next = co_await CoTry(attempt);
  }
  attempt.waitingAlert.End();
  openOrders_.End(attempt.requestId, attempt.transaction.state);
  LookUpChanges(attempt);
  if (attempt.call.onEnd) attempt.call.onEnd(attempt.transaction);
}

DateTime MobileServer::Now() const { return time_.IsSet() ? time_.GetServerTime() : DateTime(); }

/// All attempts of a call have one id, so that the server does only once what they ask for.
Task<> MobileServer::CoIdentify(Attempt& attempt) {
  Transaction& transaction = attempt.transaction;
  Request& request = transaction.request;
  const std::string account = credentials_.HasAny() ? credentials_.GetQvaId() : "";
  if (attempt.requestId.empty()) {
    if (transaction.replyKind == ReplyKind::Result) {
      const OpenOrders::Order order = co_await openOrders_.CoBegin(account, request, Now());
      attempt.requestId = order.requestId;
      transaction.isResumed = order.isLost;
      if (order.isLost) transaction.state = OrderState::Unknown;
    } else {
      attempt.requestId = MakeRandomId();
    }
    if (attempt.call.kind == CallKind::Essential) openOrders_.GoOn(account, request);
  }
  request.headers.Set(kRequestIdHeader, attempt.requestId);
}

/// What a call may have done without a reply that shows it. Nothing else decides what is asked for then.
void MobileServer::LookUpChanges(const Attempt& attempt) {
  const Transaction& last = attempt.transaction;
  const bool isSent = attempt.needsSession && last.state != OrderState::NotSent;
  if (!isSent || attempt.endsOfPlay != endsOfPlay_) return;  // a restart fetches the state, too
  const bool isLost = last.state == OrderState::Unknown && last.replyKind == ReplyKind::NeverEmpty;
  if (attempt.IsOrder() && (isLost || last.state == OrderState::Unusable)) {
    isStateInDoubt_ = true;
    lookingUp_.Stop();  // what is on its way may be older than this call
    lookingUp_ = tasks_.Start(CoLookUpState());
  } else if (last.isResumed || attempt.MayHideBalances()) {
    common_.DoubtBalances(last.isResumed);
  }
}

/// Until the state has come, here or by another way: whatever has lost a reply may lose the next ones, too.
Task<> MobileServer::CoLookUpState() {
  while (isStateInDoubt_) {
    co_await state_->CoStartup(CallKind::Background);
    if (isStateInDoubt_) co_await RealSeconds(kBetweenLooks);
  }
}

Task<MobileServer::Next> MobileServer::CoTry(Attempt& attempt) {
  const Transaction last = std::exchange(attempt.transaction, attempt.call.getTransaction());
  Transaction& transaction = attempt.transaction;
  transaction.state = last.state;
  transaction.isResumed = last.isResumed;
  if (attempt.number > 0 && attempt.call.kind != CallKind::Essential)
    transaction.request.longestWait = std::min(transaction.request.longestWait, kLongestRepeat);
  transaction.requestTime = Now();
  if (!network_.IsReachable()) {
    log_.Error("NO CONNECTION");
    attempt.waitingAlert.End();
    if (attempt.call.kind == CallKind::Background) co_return Next::End;
    const bool retry = co_await CoAskPlayer(&INetworkErrorHandler::ShowNetworkUnreachableDialog);
    co_return retry ? Next::SameAgain : Next::End;
  }
  if (isStateInDoubt_ && attempt.IsOrder() && attempt.needsSession && transaction.replyKind == ReplyKind::NeverEmpty &&
      attempt.requestId.empty()) {
    // The player decides anew on seeing what the server has done.
    co_await state_->CoStartup(attempt.call.kind);
    if (isStateInDoubt_) GiveUp(attempt);
    co_return Next::End;
  }
  const std::string name = NameOf(transaction.request);
  const std::string body = transaction.request.postData ? "\n" + MaskSecrets(*transaction.request.postData) : "";
  log_.Info("[SERVER REQUEST QUEUED]: {} {}", name, body);
  if (attempt.needsSession) {
    if (!co_await CoWaitForSession(attempt)) {
      if (attempt.call.onFailure) attempt.call.onFailure(transaction);
      co_return Next::End;
    }
    attempt.authentication = network_.GetAuthentication();
  }
  co_await auxiliary_.CoWaitForAuxiliaryNetwork();
  co_await CoIdentify(attempt);
  log_.Info("[SERVER REQUEST SENT]: {} {}", name, body);
  {
    Subscription inProgress;
    if (attempt.call.kind != CallKind::Background) {
      events_.networkRequestStartSignal.Dispatch();
      inProgress = Subscription([this] { events_.networkRequestCompleteSignal.Dispatch(); });
    }
    transaction.Receive(co_await network_.CoSend(transaction.request, attempt.authentication), last.reply.body);
  }
  transaction.state = StateAfter(transaction);
  attempt.waitingAlert.End();
  co_return co_await (transaction.Success() ? CoHandleSuccess(attempt) : CoHandleFailure(attempt));
}

Task<bool> MobileServer::CoWaitForSession(const Attempt& attempt) {
  const int endsOfPlay = endsOfPlay_;
  RetryBackoff backoff(clock_);
  while (!network_.IsAuthenticated()) {
    if (session_->ShouldWaitForSocialAuthCredentials()) {
      reports_.reportSignal.Dispatch(NetworkEvent::ServerRequestDuringLoginError, {.url = attempt.Uri()});
      log_.Info("Server request: Need to login. Aborted. {}", NameOf(attempt.transaction.request));
      co_return false;
    }
    // Between a sign-out and the next account. A new session would end that of another device.
    if (!credentials_.HasAny() || playElsewhere_.IsRunning()) co_return false;
    log_.Info("Server request: Need session first: {}", NameOf(attempt.transaction.request));
    // The request for a session would ask the same, but nobody here would learn the answer.
    if (!network_.IsReachable()) {
      if (attempt.call.kind == CallKind::Background) co_return false;
      if (!co_await CoAskPlayer(&INetworkErrorHandler::ShowNetworkUnreachableDialog)) co_return false;
      continue;
    }
    co_await session_->StartSession();
    if (network_.IsAuthenticated()) break;
    if (endsOfPlay != endsOfPlay_ || !credentials_.HasAny()) co_return false;
    if (!backoff.IsOver()) {
      co_await backoff.Pause();
      continue;
    }
    if (attempt.call.kind == CallKind::Background) co_return false;
    if (!co_await CoAskPlayer(&INetworkErrorHandler::ShowNetworkTimeoutDialog)) co_return false;
    backoff = RetryBackoff(clock_);
  }
  const std::string& account = attempt.call.accountId;
  co_return account.empty() || account == session_->Session().accountId;
}

Task<MobileServer::Next> MobileServer::CoHandleSuccess(Attempt& attempt) {
  Transaction& transaction = attempt.transaction;
  if (log_.Info.IsEnabled())
    log_.Info("[SERVER RESPONSE SUCCESS]: {}\nResponseBody[{}]", NameOf(transaction.request),
              MaskSecrets(transaction.reply.body));
  if (attempt.needsSession) {
    credentials_.SetRejected(false);
    events_.networkSessionExtendedSignal.Dispatch();
  }
  if (attempt.hasRecovered) events_.networkRestoredSignal.Dispatch();
  ApiCallbackResult result = ApiCallbackResult::Ok;
  try {
    if (attempt.call.onSuccess) result = attempt.call.onSuccess(transaction);
  } catch (const std::exception& error) {
    log_.Error(error, "Exception in response successCallback for transaction[{}]", attempt.Uri());
    result = ApiCallbackResult::FatalError;
  }
  if (result == ApiCallbackResult::FatalError) {
    transaction.state = OrderState::Unusable;
    GiveUp(attempt);
  }
  if (result != ApiCallbackResult::Retry) co_return Next::End;
  openOrders_.End(std::exchange(attempt.requestId, {}), OrderState::Done);  // what follows is another request
  co_return Next::Again;
}

Task<MobileServer::Next> MobileServer::CoHandleFailure(Attempt& attempt) {
  const Transaction& transaction = attempt.transaction;
  const int status = attempt.Status();
  // A coupon code that the server refuses. To other requests, some load balancers answer with these statuses.
  const bool isMistyped = status / 10 == 46 && attempt.Uri().starts_with("coupon/");
  (isMistyped ? log_.Info : log_.Error)(
      "[SERVER RESPONSE FAILURE]: {}\nErrorCode[{}] ResponseBody[{}] Address[{}] Cause[{}]",
      NameOf(transaction.request), status, MaskSecrets(transaction.reply.body),
      network_.GetAddress(transaction.request), transaction.reply.error);
  if (status == 401 || status == 403) {
    if (const std::optional<Next> next = co_await CoHandleRefusal(attempt, ReadErrorResponse(transaction)))
      co_return *next;
  }
  const auto logFailure = [&](std::string_view what) {
    log_.Error("{} transaction[{}] failed with {} errorCode[{}]", attempt.Kind(), attempt.Uri(), what, status);
  };
  if (status == 418 && attempt.call.kind == CallKind::Essential) {
    logFailure("TEAPOT");
    EndPlay(events_.serverMaintenanceSignal);
    co_return Next::End;
  }
  if (attempt.call.onFailure && attempt.call.onFailure(transaction)) co_return Next::End;
  if (attempt.call.kind != CallKind::Essential) co_return RepeatOrGiveUp(attempt);
  if (status == 0) co_return co_await CoHandleLostConnection(attempt);
  if (status == 503 || status == 403) {
    logFailure(status == 503 ? "SERVICE UNAVAILABLE" : "FORBIDDEN");
    EndPlay(events_.fatalFailureSignal);
    co_return Next::End;
  }
  if (!attempt.MayRepeat()) {
    GiveUp(attempt);
    co_return Next::End;
  }
  log_.Warn("Attempting to recover from {} transaction[{}] failure: errorCode[{}]", attempt.Kind(), attempt.Uri(),
            status);
  // A sign-in comes before the player's state, and the processing of a start-up reply may wait for this very download.
  if (attempt.needsSession) {
    reports_.sessionEndedSignal.Dispatch();
    co_await startup_->CoLoopStartupUntilSuccess();
  }
  attempt.hasRecovered = true;
  co_return Next::Again;
}

/// What the server asks for with a 401 or 403. Empty when it says no more than that.
Task<std::optional<MobileServer::Next>> MobileServer::CoHandleRefusal(Attempt& attempt, ErrorResponse error) {
  if (attempt.Status() == 403) {
    if (!error.upgradeRequired) co_return std::nullopt;
    log_.Warn("App upgrade required! Blocking further play.");
    EndPlay(events_.upgradeRequiredSignal);
    co_return Next::End;
  }
  // A server that refuses the new session, too, is a failure like others.
  if (error == ErrorResponse() && std::exchange(attempt.hasNewSession, true)) co_return std::nullopt;
  // Another call may have opened a new session since this one was sent.
  if (attempt.needsSession && attempt.authentication == network_.GetAuthentication()) session_->SessionExpired();
  if (error.shouldCreateNewAccount) {
    log_.Warn("Something screwed up with server authentication. Force log out!");
    credentials_.SetRejected(true);
    EndPlay(events_.accountResetSignal);
    co_return Next::End;
  }
  if (error.sessionAcquiredElsewhere) {
    log_.Warn("Activity from another device detected! Blocking further play.");
    ++endsOfPlay_;
    if (!playElsewhere_.IsRunning()) playElsewhere_ = events_.multipleDeviceActivitySignal.Dispatch();
    co_await playElsewhere_;
    co_return Next::End;
  }
  if (error.shouldAuthenticateFacebook || error.shouldRefreshBraskSessionKey) {
    co_await (error.shouldAuthenticateFacebook ? social_.LoginSDK() : social_.RefreshToken());
    const std::string token = social_.IsLoggedIntoSdk() ? social_.GetSDKAccessToken() : std::string();
    // An anonymous account opens with its password only, which the token would replace.
    if (!token.empty() && credentials_.HasSocialAuthCredentials()) {
      credentials_.StoreSocialAuthCredentials(credentials_.GetQvaId(), token);
    }
  }
  if (attempt.transaction.recoveryStrategy == RecoveryStrategy::NoRecovery && !attempt.IsOrder()) co_return Next::End;
  co_return attempt.MayRepeat() ? std::optional(Next::Again) : std::nullopt;
}

/// Without recovery: a new start-up reply doesn't mend one service that fails, is missing (404) or has refused.
MobileServer::Next MobileServer::RepeatOrGiveUp(Attempt& attempt) {
  const bool isLate = clock_.RealTime() - attempt.start > kLongestWithRepeats;
  // If only the reply was lost, the second one brings what was paid for. This needs no recovery strategy.
  const bool isFirstOfOrder = attempt.number == 0 && attempt.IsOrder();
  if (attempt.transaction.state != OrderState::Refused &&
      (isFirstOfOrder || (attempt.MayRepeat() && !isLate && attempt.Status() != 404)))
    return Next::Again;
  GiveUp(attempt);
  return Next::End;
}

void MobileServer::GiveUp(const Attempt& attempt) {
  log_.Error("{} transaction[{}] failed: errorCode[{}]", attempt.Kind(), attempt.Uri(), attempt.Status());
  if (attempt.call.kind == CallKind::Essential) EndPlay(events_.fatalFailureSignal);
  if (attempt.call.kind == CallKind::Interactive && attempt.call.showsNotice)
    dialogs_.ShowRequestFailedNotice(attempt.transaction.reply.status == 0);
}

Task<MobileServer::Next> MobileServer::CoHandleLostConnection(Attempt& attempt) {
  const HttpReply& reply = attempt.transaction.reply;
  log_.Error("{} transaction[{}] failed with no errorCode. {}", attempt.Kind(), attempt.Uri(),
             reply.headers.IsEmpty() ? "Internet may not be reachable or network timeout." : reply.error);
  if (!co_await CoAskPlayer(&INetworkErrorHandler::ShowNetworkTimeoutDialog)) co_return Next::End;
  events_.showWaitingAlertSignal.Dispatch(true, "ALERT/NETWORK_WAITING", {}, false);
  attempt.waitingAlert = Subscription([this] { events_.hideWaitingAlertSignal.Dispatch({}); });
  attempt.hasRecovered = true;
  co_return Next::Again;
}

Task<bool> MobileServer::CoAskPlayer(Dialog dialog) {
  Answer<bool> retry;
  (dialogs_.*dialog)([give = retry.Giver()] { give(true); }, [give = retry.Giver()] { give(false); });
  co_return (co_await retry).value_or(false);
}

void MobileServer::EndPlay(Signal<>& signal) {
  ++endsOfPlay_;
  signal.Dispatch();
}

}  // namespace velkor::network
