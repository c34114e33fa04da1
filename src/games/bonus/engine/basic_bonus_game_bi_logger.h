/*
 * Declares the logger that tells the event tracker about a bonus game's loading and completion,
 * naming the game by the server's id and the action that opened it.
 */
#pragma once

#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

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

  // The action is read from here when an event is described, not on construction, so the logger
  // can exist before the action is set.
  Dependencies services_;
  // The tracker and the facts are held by reference and must outlive the logger.
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
};

}  // namespace velkor::bonus
