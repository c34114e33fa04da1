#pragma once

#include "base/reflect/inject.h"
#include "games/core/game_engine.h"

namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
struct AWSBIEventDetails;
}  // namespace velkor::analytics

namespace velkor::slots {

/// A slot's analytics events. Features add their share of a spin's record through `SlotHooks::describeSpin`.
class BasicSlotsBILogger final : public games::IBILogger {
 public:
  INJECT(BasicSlotsBILogger(Services& services, analytics::IEventTracker& tracker,
                            const analytics::BIEventFacts& facts))
      : services_(services), tracker_(tracker), facts_(facts) {}

  void LogStart(const sequencer::EventAction& action) override;
  /// The slot hands over to an unfinished bonus game instead of opening.
  void LogRecovery(const sequencer::EventAction& action);
  void LogLoadComplete();

  void LogSpinStarted();
  /// For the latest spin.
  void LogSpin(bool isTumble);
  void LogFirstAutoSpin();
  void LogCancelAutoSpin();
  void LogPayTableDialog();

 private:
  analytics::AWSBIEventDetails DescribeGame() const;
  /// Also its jackpots and its document.
  analytics::AWSBIEventDetails DescribeGameFully() const;

  Services& services_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
};

}  // namespace velkor::slots
