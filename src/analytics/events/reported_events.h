#pragma once

#include "base/async/subscription.h"
#include "base/reflect/inject.h"

namespace velkor::config {
struct ConfigEvents;
}
namespace velkor::network {
struct NetworkEvents;
}

namespace velkor::analytics {

class IEventTracker;

/// Logs what the network and the configuration report of themselves.
class ReportedEvents {
 public:
  INJECT(ReportedEvents(IEventTracker& tracker, network::NetworkEvents& network, config::ConfigEvents& documents));

 private:
  Subscriptions subscriptions_;
};

}  // namespace velkor::analytics
