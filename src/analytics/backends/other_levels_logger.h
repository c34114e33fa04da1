#pragma once

#include "analytics/backends/i_ubbo_logger.h"
#include "analytics/forward.h"
#include "base/reflect/inject.h"

namespace velkor::analytics {

/// Gives the push service its events and tags.
class OtherLevelsLogger final : public IUbboLogger {
 public:
  INJECT(OtherLevelsLogger(IPushService& service)) : service_(service) {}
  bool HandleEvent(const BIEvent& event, const AWSBIEventDetails* details, const Pending& pending) override;

 private:
  IPushService& service_;
};

}  // namespace velkor::analytics
