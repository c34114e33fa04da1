#pragma once

#include "sequencer/routing/event_action.h"

namespace velkor::sequencer {

/// Whether a game that has just loaded its state must hand over to another action, such as an unfinished bonus game.
struct RerouteTransfer {
  bool shouldReroute = false;
  EventAction eventAction = {};
};

class IRerouteTransferFactory {
 public:
  virtual ~IRerouteTransferFactory() = default;
  virtual RerouteTransfer GetRerouteTransfer() = 0;
};

class NeverRerouteTransferFactory final : public IRerouteTransferFactory {
 public:
  RerouteTransfer GetRerouteTransfer() override { return {}; }
};

}  // namespace velkor::sequencer
