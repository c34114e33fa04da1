#pragma once

#include "analytics/forward.h"
#include "base/async/task_loop.h"
#include "base/json/json.h"

#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>

namespace velkor::analytics {

/// Shared by all who still have something to do with an event. When the last one releases it, the event has arrived or
/// is given up.
using Pending = std::shared_ptr<void>;
/// Called when the service has accepted a record; never for one that is given up.
using OnDelivered = std::function<void()>;

/// Brings records to a collecting service: in their order, in batches, again when the service refuses them or can't be
/// reached. The records of one frame go together.
///
/// A batch is a POST of {"Stream": "…", "Records": ["…", …]}. The reply is an object, which may name the places of
/// records that the service refuses: {"Refused": [0, 3]}.
class Outbox {
 public:
  /// The address may be relative to the game server's.
  Outbox(network::NetworkManager& network, CoroutineRunner& runner, Logger& log, std::string address,
         std::string stream);

  void Put(std::string record, Pending pending, OnDelivered onDelivered = {});

  /// How many records never arrived.
  int64_t Lost() const { return lost_; }
  /// Receives every reply that isn't an error.
  std::function<void(const Json& reply)> onReply;

  static constexpr size_t kLargestQueue = 5'000, kLargestBatch = 100;  // records
  static constexpr size_t kLargestBatchBytes = 1 << 20;
  static constexpr int kLongestPause = 30;  // seconds between two attempts
  static constexpr int kMostRefusals = 8;   // with the pauses between them, a minute and a half

 private:
  struct Record {
    std::string text;
    Pending pending;
    OnDelivered onDelivered;
    int refusals = 0;
  };

  Task<> CoDeliver();
  size_t NextBatch() const;
  std::string WriteBatch() const;
  /// Whether nothing of the batch has to be sent again.
  bool TakeReply(const network::HttpReply& reply);

  network::NetworkManager& network_;
  Logger& log_;
  const std::string address_, stream_;
  std::deque<Record> records_;
  size_t inFlight_ = 0;    // of the first records
  std::string requestId_;  // theirs
  int64_t lost_ = 0;
  TaskHandle delivering_;
  TaskScope tasks_;
};

}  // namespace velkor::analytics
