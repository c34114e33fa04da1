#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/game_engine.h"

namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
struct AWSBIEventDetails;
}  // namespace velkor::analytics
namespace velkor::games {
class ServerGameId;
}
namespace velkor::sequencer {
class EventAction;
}

namespace velkor::bonus {

/// A bonus game's analytics events.
class BasicBonusGameBILogger final : public games::IBILogger {
 public:
  using Dependencies = Uses<ISource<sequencer::EventAction>, games::ServerGameId>;

  INJECT(BasicBonusGameBILogger(Dependencies services, analytics::IEventTracker& tracker,
                                const analytics::BIEventFacts& facts))
      : services_(services), tracker_(tracker), facts_(facts) {}

  void LogStart(const sequencer::EventAction& action) override;
  void LogLoadComplete();
  void LogComplete(Decimal chipsWon);

 private:
  analytics::AWSBIEventDetails DescribeGame() const;

  Dependencies services_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
};

}  // namespace velkor::bonus
