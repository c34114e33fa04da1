#pragma once

#include "base/async/signal.h"
#include "base/async/task_loop.h"
#include "network/controllers/api_controller.h"
#include "player/forward.h"

namespace velkor::player {

/// Fetches the balances when they may have changed outside a reply, as after a rewarded video.
///
/// It also does so by itself after two calls that both carried balances were in flight together: the order in which
/// their replies arrive doesn't tell which balances are the newer ones.
class BalancesApiController : public network::ApiController {
 public:
  INJECT(BalancesApiController(network::ApiDependencies& api, PlayerProgressManager& player,
                               Lazy<network::StartupApiController> state, CoroutineRunner& runner));

  /// For what the HUD shows wrongly already. It then shows them at once.
  void GetBalances() { Verify(true); }
  /// Fetches them when they are in doubt, and tries again until it succeeds. The HUD catches up in its own time.
  void Verify(bool isShown = false);
  /// `GetBalances` has succeeded.
  ReadOnlySignal<>& RefreshedSignal() { return refreshed_; }

 private:
  Task<> CoVerify();

  PlayerProgressManager& player_;
  Lazy<network::StartupApiController> state_;
  bool isShown_ = false;  // as soon as they are there
  TaskHandle verifying_;
  Signal<> refreshed_;
  Subscription doubts_;
  TaskScope tasks_;
};

}  // namespace velkor::player
