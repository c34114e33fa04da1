#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/game_engine.h"

namespace velkor::analytics {
class BIEventFacts;
class IEventTracker;
struct AWSBIEventDetails;
}  // namespace velkor::analytics
namespace velkor::games {
class IBetModel;
class ServerGameId;
struct BasicSlotsBetTierState;
}  // namespace velkor::games
namespace velkor::player {
class PlayerProgressManager;
}
namespace velkor::sequencer {
class EventAction;
}
namespace velkor::social {
class IBraskEventTracker;
class SocialAnalyticsTracker;
}  // namespace velkor::social

namespace velkor::slots {

class AutomaticPlaysModel;
class IProgressiveSlotsController;
class LatestSpinSource;
class ReelsInteractionController;
class SlotHooks;

/// A slot's analytics events. Features add their share of a spin's record through `SlotHooks::describeSpin`.
class BasicSlotsBILogger final : public games::IBILogger {
 public:
  using Dependencies =
      Uses<AutomaticPlaysModel, games::BasicSlotsBetTierState, ISource<sequencer::EventAction>, games::IBetModel,
           social::IBraskEventTracker, IProgressiveSlotsController, LatestSpinSource, player::PlayerProgressManager,
           ReelsInteractionController, games::ServerGameId, SlotHooks, social::SocialAnalyticsTracker>;

  INJECT(BasicSlotsBILogger(Dependencies services, analytics::IEventTracker& tracker,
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

  Dependencies services_;
  analytics::IEventTracker& tracker_;
  const analytics::BIEventFacts& facts_;
};

}  // namespace velkor::slots
