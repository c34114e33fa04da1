#pragma once

#include "games/slots/features/event_list_feature.h"

#include <string>
#include <string_view>

/// The features that raise `Start`, `Symbol` for some cells, and `End`.
namespace velkor::slots {

/// Every visible cell and tall symbol, reel by reel, whatever the reply holds.
class AllSymbolsFeature final : public EventListFeature {
 public:
  INJECT(AllSymbolsFeature(Services& services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view) override { return true; }

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// Cells that the server has connected, one group after another.
class ConnectSymbolsFeature final : public EventListFeature {
 public:
  INJECT(ConnectSymbolsFeature(Services& services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// The interactions among symbols that the server has substituted at random.
class RandomSymbolFeature final : public EventListFeature {
 public:
  INJECT(RandomSymbolFeature(Services& services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// The interactions among all symbols of an "OverlayingReel" event, regardless of their groups.
class AllSymbolsInteractionFeature final : public EventListFeature {
 public:
  INJECT(AllSymbolsInteractionFeature(Services& services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
};

/// The scatters that multiply all lines. Every event has the "Multiplier".
class ScatterWinMultiplierFeature final : public EventListFeature {
 public:
  INJECT(ScatterWinMultiplierFeature(Services& services)) : EventListFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
  Params CreateRoundParams() const override;
};

/// Landed symbols that become others. `End` doesn't wait for the symbols' events.
class TransformSymbolFeature final : public ISlotsFeature {
 public:
  INJECT(TransformSymbolFeature(Services& services, CoroutineRunner& runner)) : services_(services), tasks_(runner) {}

  bool ShouldExecute(std::string_view serverEventId) override;
  TaskHandle Execute(std::string_view serverEventId, const FeatureEvents& events) override;

 private:
  Task<> CoExecute(std::string serverEventId, FeatureEvents events);

  Services& services_;
  TaskScope tasks_;
};

}  // namespace velkor::slots
