#pragma once

#include "base/async/signal.h"
#include "base/reflect/inject.h"
#include "social/forward.h"
#include "social/partner/sdk/brask_records.h"

#include <functional>

namespace velkor::social {

/// Fetches the events of the partner's library ten times a second, and tells it of the app's life cycle.
class BraskSdkEventPoller {
 public:
  INJECT(BraskSdkEventPoller(BraskSdk& sdk, Device& device, CoroutineRunner& runner));
  ~BraskSdkEventPoller();

  ReadOnlySignal<const BraskSdkEvent&>& BraskEventSignal() { return events_; }
  /// Polls in every frame until the condition holds. False when the time is up first.
  Task<bool> CoPollUntil(std::function<bool()> condition, double seconds);

 private:
  Task<> CoPoll();
  void Poll();

  BraskSdk& sdk_;
  CoroutineRunner& runner_;
  Signal<const BraskSdkEvent&> events_;
  Subscriptions lifeCycle_;
  TaskScope tasks_;
};

}  // namespace velkor::social
