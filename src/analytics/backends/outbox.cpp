/*
 * Queues records and sends them in batches until the service has taken or finally refused them.
 * Put adds a record and starts CoDeliver unless it is running, so one batch at a time is under
 * way. The first inFlight_ records of the queue are that batch, and TakeReply settles them by
 * their places, so nothing may shift them while a reply is awaited.
 */
#include "analytics/backends/outbox.h"

#include "base/log/log.h"
#include "network/transport/network_manager.h"
#include "network/transport/random_id.h"

#include <algorithm>
#include <set>
#include <utility>

namespace velkor::analytics {

using network::HttpReply;
using network::Request;

/// Missing when the reply isn't the service's own, such as the login page of a public network.
static Json ReadAnswer(const HttpReply& reply) {
  // Only a 2xx reply is parsed; an HTML page then fails as JSON and counts as missing too.
  if (reply.status < 200 || reply.status >= 300) return {};
  try {
    const Json answer = Json::Parse(reply.body);
    return answer["Refused"].IsMissing() || answer["Refused"].IsArray() ? answer : Json();
  } catch (const JsonError&) {
    return {};
  }
}

Outbox::Outbox(network::NetworkManager& network, CoroutineRunner& runner, Logger& log, std::string address,
               std::string stream)
    : network_(network), log_(log), address_(std::move(address)), stream_(std::move(stream)), tasks_(runner) {}

void Outbox::Put(std::string record, Pending pending, OnDelivered onDelivered) {
  if (records_.size() >= kLargestQueue) {
    // Drops the oldest record outside the batch, as the reply refers to the batch by place. The
    // queue's limit must therefore exceed that of a batch.
    records_.erase(records_.begin() + static_cast<ptrdiff_t>(inFlight_));
    // Losses counted here are logged at the 1st, the 101st, the 201st and so on, to keep the log
    // short.
    if (++lost_ % 100 == 1)
      log_.Warn("{} is unreachable, and its queue is full: {} records are lost.", log_.Name(), lost_);
  }
  records_.push_back({std::move(record), std::move(pending), std::move(onDelivered)});
  if (!delivering_.IsRunning()) delivering_ = tasks_.Start(CoDeliver());
}

Task<> Outbox::CoDeliver() {
  // Records put in during the same frame can so share a batch.
  co_await EndOfFrame();
  int pause = 1;
  while (!records_.empty()) {
    // A batch that failed may have arrived all the same. It comes again under its id, by which it counts once.
    if (!inFlight_) {
      inFlight_ = NextBatch();
      requestId_ = network::MakeRandomId();
    }
    Request request = Request::Post(address_);
    request.headers.Set("Content-Type", "application/json");
    request.headers.Set(std::string(network::kRequestIdHeader), requestId_);
    request.postData = WriteBatch();
    const HttpReply reply = co_await network_.CoSendElsewhere(std::move(request));

    if (TakeReply(reply)) {
      pause = 1;
    } else {
      co_await RealSeconds(pause);
      // The pause doubles from 1 second to 2 and 4, up to the limit, and starts over once a batch
      // leaves nothing to repeat.
      pause = std::min(2 * pause, kLongestPause);
    }
  }
}

size_t Outbox::NextBatch() const {
  size_t count = 0, bytes = 0;
  while (count < std::min(records_.size(), kLargestBatch)) {
    bytes += records_[count].text.size();
    // The first record is taken whatever its size, or else a large one would block the queue. If
    // the limit were 100 bytes, records of 60, 30 and 20 would give a batch of two, since 110 is
    // too much.
    if (count && bytes > kLargestBatchBytes) break;
    ++count;
  }
  return count;
}

std::string Outbox::WriteBatch() const {
  Json records = Json::Array();
  for (size_t i = 0; i < inFlight_; ++i) records.Append(records_[i].text);
  return Json::Object({{"Stream", stream_}, {"Records", std::move(records)}}).ToText();
}

bool Outbox::TakeReply(const HttpReply& reply) {
  const Json answer = ReadAnswer(reply);
  const bool isError = reply.status >= 400;
  // Nothing is settled: the batch stays in flight under its id, and no refusal is counted against
  // its records.
  if (!isError && !answer.IsObject()) {
    log_.Error("{} Analytics Error: no answer from the service. {}", log_.Name(), reply.error);
    return false;
  }
  std::set<int64_t> refused;
  // A place that isn't a number becomes -1, which matches no record.
  for (const Json& place : answer["Refused"].Items()) refused.insert(place.AsLong(-1));
  if (isError || !refused.empty()) {
    log_.Error("{} Analytics Error: {} of {} records refused, status {}", log_.Name(),
               isError ? inFlight_ : refused.size(), inFlight_, reply.status);
  }

  const size_t sent = inFlight_;
  size_t kept = 0;
  // Moves the records to repeat to the front. With 4 sent and places 1 and 3 refused for the first
  // time, those two end up at 0 and 1, kept is 2, and places 2 and 3 are erased.
  for (size_t i = 0; i < sent; ++i) {
    if (!isError && !refused.contains(static_cast<int64_t>(i))) {
      if (records_[i].onDelivered) records_[i].onDelivered();
    } else if (++records_[i].refusals < kMostRefusals) {
      std::swap(records_[kept++], records_[i]);
    } else {
      ++lost_;
    }
  }
  records_.erase(records_.begin() + static_cast<ptrdiff_t>(kept), records_.begin() + static_cast<ptrdiff_t>(sent));
  // After an error that cost no record, the same batch goes again under the same id. Otherwise its
  // contents have changed, and the next round picks a new batch with a new id.
  if (!isError || kept < sent) inFlight_ = 0;
  if (!isError && onReply) onReply(answer);
  // False if refused records remain, so that CoDeliver pauses before it sends them again.
  return kept == 0;
}

}  // namespace velkor::analytics
