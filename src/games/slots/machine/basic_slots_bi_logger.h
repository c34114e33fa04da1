#pragma once

#include "base/reflect/inject.h"
#include "framework/source.h"
#include "games/core/game_engine.h"
#include "games/forward.h"

namespace velkor::slots {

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
