/*
 * Keeps a deadline that each session extension pushes back, and sends a background GET once it
 * passes. Start sets the deadline and launches CoBeat if it isn't running; a running CoBeat
 * notices the new deadline by itself. MobileServer dispatches networkSessionExtendedSignal when an
 * authenticated call succeeds, the heartbeat included, so its success returns here as Start(0) and
 * keeps the loop alive.
 */
#include "network/heartbeat_manager.h"

#include "base/log/log.h"
#include "framework/event_manager.h"
#include "framework/server_time.h"
#include "network/transport/network_manager.h"

namespace velkor::network {

HeartbeatManager::HeartbeatManager(ApiDependencies& api, CoroutineRunner& runner, EventManager& events,
                                   ServerTime& time, const NetworkManager& network, Named<Logger, "NETWORK"> log)
    : ApiController(api, api.endPoints.heartbeat),
      clock_(runner.Loop().Clock()),
      time_(time),
      network_(network),
      log_(log),
      tasks_(runner),
      extended_(events.networkSessionExtendedSignal.AddListener([this] { Start(0); })) {}

void HeartbeatManager::Start(float intervalSeconds) {
  if (intervalSeconds > 0) interval_ = intervalSeconds;
  next_ = clock_.RealTime() + interval_;
  if (!beating_.IsRunning()) beating_ = tasks_.Start(CoBeat());
}

Task<> HeartbeatManager::CoBeat() {
  do {
    log_.Debug("will send heartbeat in {}", interval_);
    // The condition reads next_ anew at each look: with an interval of 600 s, a call that succeeds
    // after 400 s moves the beat from 600 s to 1000 s.
    co_await Until([this] { return clock_.RealTime() >= next_; });
    if (!network_.IsReachable()) co_return;  // the connection dialog would interrupt the offline slot
    log_.Info("Sending heartbeat");
    co_await SendHeartbeat();
  } while (next_ > clock_.RealTime());  // after a failure the next successful call begins an interval
}

TaskHandle HeartbeatManager::SendHeartbeat() {
  ServerCall call;
  call.kind = CallKind::Background;
  call.getTransaction = [path = GetPath()] { return Transaction{.request = Request::Get(path)}; };
  call.onSuccess = [this](const Transaction& reply) {
    log_.Info("Heartbeat extended session");
    UpdateServerTime(reply);
    return ApiCallbackResult::Ok;
  };
  return Api().server.PerformAuthenticatedRequest(std::move(call));
}

void HeartbeatManager::UpdateServerTime(const Transaction& reply) {
  // An exception that left onSuccess would make MobileServer treat the reply as unusable, so a bad
  // time is only logged.
  try {
    if (const Json time = reply.GetResponse<Json>()["ServerTime"]) time_.SetServerTime(Read<DateTime>(time));
  } catch (const std::exception& error) {
    log_.Error(error, "Could not update server time from heartbeat.");
  }
}

}  // namespace velkor::network
