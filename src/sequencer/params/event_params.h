#pragma once

#include "base/decimal.h"
#include "base/json/json.h"
#include "engine/math.h"
#include "sequencer/params/param_values.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::sequencer {

/// One booster of a store's package, as it is shown.
struct BoosterRewardParam {
  std::string name, description;
  int amount = 0;
  std::string boosterColor, assetPrefab, bundlePrefab, ribbonAssetPrefab, ribbonBundlePrefab;
};

namespace detail {

/// The members that `event_params_table.inc` lists.
struct EventValues {
  using Text = std::optional<std::string>;
  using List = std::shared_ptr<const ListParam>;
  using Dictionary = std::shared_ptr<const DictionaryParam>;
  using Property = std::shared_ptr<const IEventParamProperty>;
  using GroupCounts = std::vector<SymbolGroupCountEvent>;
  using GroupIndices = std::shared_ptr<const SymbolGroupIndexEvents>;
  using Interaction = std::shared_ptr<const SymbolInteractionEvent>;
  using Awards = OrderedMap<std::string, OrderedMap<std::string, std::string>>;

#define PARAM(Type, Name, member) Type member{};
#include "sequencer/params/event_params_table.inc"  // NOLINT
#undef PARAM
};

}  // namespace detail

/// What an event is about. Whoever raises it fills in what it knows; sequences, conditions and scripts read the rest as
/// absent, 0 or false:
///
///   auto params = std::make_shared<EventParams>();
///   params->target = views.GetFullNameOfObject(card);
///   params->amount = win;
///   executor.DoEvent("CardWon", params);
struct EventParams : detail::EventValues {
  EventParams();
  EventParams(const EventParams& other);
  EventParams& operator=(const EventParams& other);
  ~EventParams();

  /// Fills the lists of booster rewards.
  void AddRewards(const std::vector<BoosterRewardParam>& rewards);
  /// Another number for each object.
  int EventId() const { return eventId_; }

 private:
  int eventId_;
};

/// Adds what a view or dialog says about itself to the parameters of its events.
using EventParamsOverlay = std::function<void(EventParams& params)>;

}  // namespace velkor::sequencer
