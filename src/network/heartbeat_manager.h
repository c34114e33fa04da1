#pragma once

#include "network/controllers/api_controller.h"
#include "network/forward.h"

namespace velkor::network {

/// Keeps the session alive while the player is idle, and the server's clock right: it calls the server once an interval
/// has passed without another successful call.
class HeartbeatManager : public ApiController {
 public:
  INJECT(HeartbeatManager(ApiDependencies& api, CoroutineRunner& runner, EventManager& events, ServerTime& time,
                          const NetworkManager& network, Named<Logger, "NETWORK"> log));

  /// Begins an interval. One without length keeps the length that it had.
  void Start(float intervalSeconds);
  void Stop() { tasks_.StopAll(); }

 private:
  Task<> CoBeat();
  TaskHandle SendHeartbeat();
  void UpdateServerTime(const Transaction& reply);

  const FrameClock& clock_;
  ServerTime& time_;
  const NetworkManager& network_;
  Logger& log_;
  double interval_ = 600;  // seconds
  double next_ = 0;
  TaskHandle beating_;
  TaskScope tasks_;
  Subscription extended_;
};

}  // namespace velkor::network
