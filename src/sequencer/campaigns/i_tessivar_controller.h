#pragma once

#include "base/async/started_task.h"
#include "sequencer/routing/event_action.h"

#include <string_view>

namespace velkor::sequencer {

/// The rules of campaigns. Features raise triggers, and the document "TessivarEvents" says which actions they start.
/// The default bodies run no campaigns.
class ITessivarController {
 public:
  virtual ~ITessivarController() = default;
  /// Runs the campaigns of a trigger, such as "LobbyDisplayed" or one that a sequence names, and then counts it. What
  /// they open counts as asked for only if the trigger answers a tap.
  virtual TaskHandle TriggerEvent(std::string_view /*eventId*/, bool /*isUnasked*/ = true) { return {}; }
  /// The same for an occurrence, which campaigns count themselves.
  virtual TaskHandle CountOccurrence(std::string_view /*occurrenceId*/, bool /*isUnasked*/ = true) { return {}; }
  /// Notes a started action. One that opens a screen raises "SystemViewChanged" and "GameFinished".
  virtual void UpdateActionRouterRelatedStuff(const EventAction& /*action*/) {}
  /// Forgets the screens.
  virtual void ResetStates() {}
};

}  // namespace velkor::sequencer
