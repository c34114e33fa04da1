#pragma once

#include "sequencer/routing/event_action.h"

namespace velkor::sequencer {

/// The rules of campaigns.
class ITessivarController {
 public:
  virtual ~ITessivarController() = default;
  virtual void UpdateActionRouterRelatedStuff(const EventAction& action) = 0;
  virtual void ResetStates() = 0;
};

// STUB: campaign rules are missing.
struct NoCampaigns final : ITessivarController {
  void UpdateActionRouterRelatedStuff(const EventAction&) override {}
  void ResetStates() override {}
};

}  // namespace velkor::sequencer
