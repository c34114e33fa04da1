#pragma once

#include "games/forward.h"
#include "games/slots/features/event_list_feature.h"
#include "games/slots/features/sticky/sticky_sub_symbols_model.h"

#include <string_view>

namespace velkor::slots {

/// Base of the features that raise `Start`, `Symbol` for each of some sticky symbols, and `End`.
class StickySymbolEventsFeature : public EventListFeature {
 public:
  using Dependencies = Uses<EventListFeature::Dependencies, SlotSymbolLookup, StickySubSymbolsModel>;

  explicit StickySymbolEventsFeature(Dependencies services) : EventListFeature(services), services_(services) {}

 protected:
  const StickySubSymbolsModel& Model() const { return services_.Get<StickySubSymbolsModel>(); }
  virtual StickySubSymbolsModel::List GetSymbols() const { return Model().GetStickySymbols(); }
  virtual Params CreateSymbolParams(const StickySubSymbol& sticky) const;

 private:
  void AddEvents(EventList& list, std::string_view serverEventId, const FeatureEvents& events) override;
  Params CreateRoundParams() const override;
  Params WithCounts(Params params) const;

  Dependencies services_;
};

/// When the slot opens, for all.
class StickySymbolRecoverFeature final : public StickySymbolEventsFeature {
 public:
  INJECT(StickySymbolRecoverFeature(Dependencies services)) : StickySymbolEventsFeature(services) {}
  bool ShouldExecute(std::string_view) override { return true; }
};

/// When the reply makes symbols sticky; for all, old and new.
class StickySymbolFeature final : public StickySymbolEventsFeature {
 public:
  INJECT(StickySymbolFeature(Dependencies services)) : StickySymbolEventsFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;
};

/// For those that the reply changes.
class StickySymbolUpdateFeature final : public StickySymbolEventsFeature {
 public:
  INJECT(StickySymbolUpdateFeature(Dependencies services)) : StickySymbolEventsFeature(services) {}
  bool ShouldExecute(std::string_view serverEventId) override;

 private:
  StickySubSymbolsModel::List GetSymbols() const override { return Model().GetStickyUpdateSymbols(); }
};

/// Before a spin, for all; those that leave now have no "RemainingSpins".
class StickySymbolRemoveFeature final : public StickySymbolEventsFeature {
 public:
  INJECT(StickySymbolRemoveFeature(Dependencies services)) : StickySymbolEventsFeature(services) {}
  bool ShouldExecute(std::string_view) override { return !GetSymbols().empty(); }
};

/// Before a spin, for those that the last reply said would turn into another "Symbol".
class EarlySymbolTransformFeature final : public StickySymbolEventsFeature {
 public:
  INJECT(EarlySymbolTransformFeature(Dependencies services)) : StickySymbolEventsFeature(services) {}
  bool ShouldExecute(std::string_view) override { return !GetSymbols().empty(); }

 private:
  StickySubSymbolsModel::List GetSymbols() const override;
  Params CreateSymbolParams(const StickySubSymbol& sticky) const override;
};

}  // namespace velkor::slots
