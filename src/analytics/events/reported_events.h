#pragma once

#include "analytics/forward.h"
#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::analytics {

/// Logs what the network and the configuration report of themselves.
class ReportedEvents {
 public:
  INJECT(ReportedEvents(IEventTracker& tracker, network::NetworkEvents& network, config::ConfigEvents& documents));

 private:
  Subscriptions subscriptions_;
};

}  // namespace velkor::analytics
