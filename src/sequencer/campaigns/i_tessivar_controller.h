#pragma once

#include "base/async/started_task.h"
#include "sequencer/routing/event_action.h"

#include <string_view>

namespace velkor::sequencer {

/// The rules of campaigns.
class ITessivarController {
 public:
  virtual ~ITessivarController() = default;
  virtual void UpdateActionRouterRelatedStuff(const EventAction& action) = 0;
  virtual void ResetStates() = 0;
  /// Runs the campaigns with this built-in trigger, such as "LobbyDisplayed".
  virtual TaskHandle TriggerEvent(std::string_view /*eventId*/) { return {}; }
  /// Runs the campaigns that wait for this event, such as "SlotsBigWinDisplayed".
  virtual TaskHandle TriggerGenericEvent(std::string_view eventName) = 0;
};

// STUB: campaign rules are missing.
struct NoCampaigns final : ITessivarController {
  void UpdateActionRouterRelatedStuff(const EventAction&) override {}
  void ResetStates() override {}
  TaskHandle TriggerGenericEvent(std::string_view) override { return {}; }
};

}  // namespace velkor::sequencer
