#pragma once

#include "base/async/task_loop.h"
#include "base/log/log.h"
#include "games/forward.h"
#include "games/slots/model/replies/latest_spin_converter.h"

#include <deque>
#include <memory>

namespace velkor::network {
template <class T>
struct ApiReply;
}

namespace velkor::slots {

class LatestSpinPublisher;

/// Sends a slot's spins and tumbles, and publishes each reply as the latest spin:
///
///   if (!co_await requester.CoRequestSpin()) co_return;
///
/// False means that the request failed for good, or that its reply was unusable or reported an error. Nothing has been
/// published then, and a dialog already offers the player to restart.
class SlotsResponseRequester {
 public:
  INJECT(SlotsResponseRequester(const Source<BasicSlotsState>& state, BasicSlotsNetworkDelegate& network,
                                const LatestSpinConverter& converter, LatestSpinPublisher& publisher,
                                ISlotConsumables& consumables, games::GameReloader& reloader, CoroutineRunner& runner,
                                Named<Logger, "OMBRANT"> log));
  ~SlotsResponseRequester();

  /// Publishes the loaded state.
  void SetState();
  Task<bool> CoRequestSpin();

  /// Requests the next tumble step now. Its reply waits, unpublished, until it is dequeued.
  void EnqueueTumble();
  bool HasQueuedResponse() const { return !queue_.empty(); }
  /// Publishes the oldest requested step as soon as it is there. Throws `std::logic_error` when there is none.
  Task<bool> CoDequeueResponse();

 private:
  struct PendingTumble;

  Task<> CoRequestTumble(std::shared_ptr<PendingTumble> pending);
  template <class Reply>
  bool Publish(network::ApiReply<Reply> reply);

  const Source<BasicSlotsState>& state_;
  BasicSlotsNetworkDelegate& network_;
  const LatestSpinConverter& converter_;
  LatestSpinPublisher& publisher_;
  ISlotConsumables& consumables_;
  games::GameReloader& reloader_;
  Logger& log_;
  std::deque<std::shared_ptr<PendingTumble>> queue_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
