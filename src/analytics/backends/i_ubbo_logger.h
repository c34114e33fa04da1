#pragma once

#include "analytics/backends/outbox.h"
#include "analytics/forward.h"

namespace velkor::analytics {

/// Takes what one service understands of an event.
class IUbboLogger {
 public:
  virtual ~IUbboLogger() = default;
  /// Whether there was something for it, though the service may be off. The details may be null.
  virtual bool HandleEvent(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) = 0;
};

}  // namespace velkor::analytics
