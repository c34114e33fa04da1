#pragma once

#include "base/async/task_loop.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"

#include <string_view>

namespace velkor::slots {

class IReelTumbler;
class TumbleEventParamsFactory;

/// Presents the step of a cascade that the latest reply holds: the winning symbols leave and are paid, the others fall,
/// and new ones drop in. For the spin that starts a cascade it raises `InitialCelebration` instead.
class TumblingReelFeature final : public ISlotsFeature {
 public:
  INJECT(TumblingReelFeature(const LatestSpinSource& latestSpin, const TumbleFactory& tumbles,
                             TumbleEventParamsFactory& tumbleParams, SlotsCommonEventParamsFactory& common,
                             ReelsView& reels, IReelTumbler& tumbler, sequencer::IEventExecutor& executor,
                             CoroutineRunner& runner));

  bool ShouldExecute(std::string_view) override { return true; }
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;

 private:
  Task<> CoPresentStep(FeatureEvents events);
  /// Gives every position its new row; nothing moves yet.
  void UpdateForTumble(const Tumble& tumble);

  const LatestSpinSource& latestSpin_;
  const TumbleFactory& tumbles_;
  TumbleEventParamsFactory& tumbleParams_;
  SlotsCommonEventParamsFactory& common_;
  ReelsView& reels_;
  IReelTumbler& tumbler_;
  sequencer::IEventExecutor& executor_;
  TaskScope tasks_;
};

/// Raises `FinalCelebration` with the summary of a cascade that has ended.
class TumblingReelFinalCelebrationFeature final : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, TumbleEventParamsFactory, WinCelebrationEvents>;

  INJECT(TumblingReelFinalCelebrationFeature(Dependencies services))
      : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

}  // namespace velkor::slots
