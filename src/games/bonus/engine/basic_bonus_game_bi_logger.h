#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "games/core/game_engine.h"

namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
struct AWSBIEventDetails;
}  // namespace velkor::analytics

namespace velkor::bonus {

/// A bonus game's analytics events.
class BasicBonusGameBILogger final : public games::IBILogger {
 public:
  INJECT(BasicBonusGameBILogger(Services& services, analytics::IEventTracker& tracker,
                                const analytics::BIEventFacts& facts))
      : services_(services), tracker_(tracker), facts_(facts) {}

  void LogStart(const sequencer::EventAction& action) override;
  void LogLoadComplete();
  void LogComplete(Decimal chipsWon);

 private:
  analytics::AWSBIEventDetails DescribeGame() const;

  Services& services_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
};

}  // namespace velkor::bonus
