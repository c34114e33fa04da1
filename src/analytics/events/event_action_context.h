#pragma once

#include "analytics/events/bi_event_details.h"

#include <string>
#include <utility>

namespace velkor::analytics {

/// Goes with an event action and says what triggered it. What the action starts merges this into its own events.
struct EventActionContext {
  explicit EventActionContext(AWSBIEventDetails details) : loggingDetails(std::move(details)) {}
  /// When another action is the trigger: its logging name.
  explicit EventActionContext(std::string actionName) { loggingDetails.eventTriggeringOrigin = std::move(actionName); }
  virtual ~EventActionContext() = default;

  AWSBIEventDetails loggingDetails;
};

}  // namespace velkor::analytics
