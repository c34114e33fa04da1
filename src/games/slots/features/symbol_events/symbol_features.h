#pragma once

#include "framework/source.h"
#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"

#include <string>
#include <string_view>

/// The features that raise `Start`, `Symbol` for some cells, and `End`.
namespace velkor::slots {

class ScatterWinMultiplierModel;

/// Every visible cell and tall symbol, reel by reel, whatever the reply holds.
class AllSymbolsFeature final : public EventListFeature {
 public:
  using Dependencies =
      Uses<EventListFeature::Dependencies, sequencer::IEventExecutor, Source<BasicSlotsConfig>, TallSymbolsModel>;

  INJECT(AllSymbolsFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view) override { return true; }

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

/// Cells that the server has connected, one group after another.
class ConnectSymbolsFeature final : public EventListFeature {
 public:
  INJECT(ConnectSymbolsFeature(Dependencies services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// The interactions among symbols that the server has substituted at random.
class RandomSymbolFeature final : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, SymbolInteractionEventParamsFactory>;

  INJECT(RandomSymbolFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

/// The interactions among all symbols of an "OverlayingReel" event, regardless of their groups.
class AllSymbolsInteractionFeature final : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, SymbolInteractionEventParamsFactory>;

  INJECT(AllSymbolsInteractionFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;

  Dependencies services_;
};

/// The scatters that multiply all lines. Every event has the "Multiplier".
class ScatterWinMultiplierFeature final : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, ScatterWinMultiplierModel>;

  INJECT(ScatterWinMultiplierFeature(Dependencies services)) : EventListFeature(services), services_(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
  Params CreateRoundParams() const override;

  Dependencies services_;
};

/// Landed symbols that become others. `End` doesn't wait for the symbols' events.
class TransformSymbolFeature final : public ISlotsFeature {
 public:
  using Dependencies = Uses<sequencer::IEventExecutor, LatestSpinSource, SlotsCommonEventParamsFactory,
                            SymbolInteractionEventParamsFactory>;

  INJECT(TransformSymbolFeature(Dependencies services, CoroutineRunner& runner))
      : services_(services), tasks_(runner) {}

  bool ShouldExecute(std::string_view serverEventId) override;
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;

 private:
  Task<> CoExecute(std::string serverEventId, FeatureEvents events);

  Dependencies services_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
