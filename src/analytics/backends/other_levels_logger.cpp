/*
 * Passes an event's push event and tag to the push service, each on its own if it is filled in.
 */
#include "analytics/backends/other_levels_logger.h"

#include "analytics/backends/services.h"

namespace velkor::analytics {

bool OtherLevelsLogger::HandleEvent(const BIEvent& event, const AWSBIEventDetails*, const Pending& pending) {
  // Needs both parts: a type without a label counts as no event.
  const bool hasEvent = !event.olEvent.type.empty() && !event.olEvent.label.empty();
  const bool hasTag = !event.olTag.name.empty();
  if (service_.IsOn()) {
    if (hasEvent) service_.RegisterEvent(event.olEvent, pending);
    if (hasTag) service_.SetTagValue(event.olTag, pending);
  }
  return hasEvent || hasTag;
}

}  // namespace velkor::analytics
