/*
 * Fetches spins and tumble steps from the network delegate, converts each reply and publishes it
 * as the latest spin. A spin is awaited and published in one go. A tumble step starts its request
 * at once and waits in a queue, so that steps are published in the order in which they were
 * enqueued, however their replies arrive. Both paths end in `Publish`, which turns a failure into
 * false and, where needed, a reload.
 */
#include "games/slots/model/slots_response_requester.h"

#include "games/core/game_reloader.h"
#include "games/slots/model/latest_spin_publisher.h"
#include "games/slots/model/server/basic_slots_network_delegate.h"
#include "games/slots/model/slot_consumables.h"

#include <stdexcept>

namespace velkor::slots {

struct SlotsResponseRequester::PendingTumble {
  TaskHandle request;
  network::ApiReply<BasicSlotsTumble> reply;   // stays empty when the request throws
  std::function<void()> returnBoosts = [] {};  // those of the reply
};

SlotsResponseRequester::SlotsResponseRequester(const Source<BasicSlotsState>& state, BasicSlotsNetworkDelegate& network,
                                               const LatestSpinConverter& converter, LatestSpinPublisher& publisher,
                                               ISlotConsumables& consumables, games::GameReloader& reloader,
                                               CoroutineRunner& runner, Named<Logger, "OMBRANT"> log)
    : state_(state),
      network_(network),
      converter_(converter),
      publisher_(publisher),
      consumables_(consumables),
      reloader_(reloader),
      log_(log),
      tasks_(runner) {}

SlotsResponseRequester::~SlotsResponseRequester() = default;

template <class Reply>
bool SlotsResponseRequester::Publish(network::ApiReply<Reply> reply) {
  // Empty after a failed request, since the callers log the exception and still pass the reply on.
  if (!reply) {
    // The application's own dialog leads to a restart already.
    if (!reply.hasEndedPlay) reloader_.Reload();
    return false;
  }
  try {
    reply->CheckResultCode();
    // Thrown inside the try block, so a reply without reels is logged and reloads the game like a
    // failed conversion.
    if (reply->reelsBySymbolIndex.empty()) throw ServerResponseParseException("It has no reels.");
    publisher_.Publish(converter_.GetLatestSlotsSpin(std::move(*reply)));
    return true;
  } catch (const std::exception& error) {
    log_.Error(error, "Cannot play the server's reply.");
    reloader_.Reload();
    return false;
  }
}

// Nothing is caught here, so a failed conversion reaches the caller.
void SlotsResponseRequester::SetState() { publisher_.Publish(converter_.ConvertToLatestSpin(state_.Get())); }

Task<bool> SlotsResponseRequester::CoRequestSpin() {
  consumables_.ClearPendingBoosts();
  network::ApiReply<BasicSlotsSpin> reply;
  try {
    reply = co_await network_.RequestSpin();
  } catch (const std::exception& error) {
    log_.Error(error, "Cannot request a spin.");
  }
  co_return Publish(std::move(reply));
}

void SlotsResponseRequester::EnqueueTumble() {
  // The queue and the coroutine share the entry, so it outlives its removal from the queue.
  const auto pending = queue_.emplace_back(std::make_shared<PendingTumble>());
  pending->request = tasks_.Start(CoRequestTumble(pending));
}

Task<> SlotsResponseRequester::CoRequestTumble(std::shared_ptr<PendingTumble> pending) {
  // Counted before the request goes out, to tell earlier boosts from those that come with this
  // reply.
  const uint64_t earlierBoosts = consumables_.CountBoosts();
  try {
    pending->reply = co_await network_.RequestTumble();
  } catch (const std::exception& error) {
    log_.Error(error, "Cannot request a tumble.");
  }
  pending->returnBoosts = consumables_.WithholdBoosts(earlierBoosts);
}

Task<bool> SlotsResponseRequester::CoDequeueResponse() {
  if (queue_.empty()) throw std::logic_error("Cannot dequeue response if none queued.");
  const std::shared_ptr<PendingTumble> pending = std::move(queue_.front());
  // Removed before the first wait, so that an overlapping call takes the next step instead of this
  // one.
  queue_.pop_front();
  co_await pending->request;
  // Must come before `returnBoosts`, or it would also clear what this step hands back.
  consumables_.ClearPendingBoosts();
  pending->returnBoosts();
  co_return Publish(std::move(pending->reply));
}

}  // namespace velkor::slots
