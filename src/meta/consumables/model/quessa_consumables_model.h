#pragma once

#include "base/reflect/inject.h"
#include "meta/consumables/model/countables_model.h"
#include "meta/consumables/model/quessa_flavor_model.h"
#include "meta/forward.h"
#include "network/models/inventory.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace velkor::meta {

/// What the server has said of a consumable.
struct UpdatedConsumableState : network::ConsumableState {
  DateTime requestedDateTime;

  /// The latest of the triggered items'.
  std::optional<DateTime> EndDate() const;
  /// That of the first paused item.
  std::optional<DateTime> PausedDate() const;
};

/// A snapshot of a consumable, such as a booster, with its display data.
struct Consumable : UpdatedConsumableState {
  std::string id;
  std::vector<std::string> tags;
  QuessaItemConfig flavor;
  bool isInSeason = false;
  bool isTriggered = false;  // it runs or is paused
};

/// The player's consumables.
class QuessaConsumablesModel {
 public:
  INJECT(QuessaConsumablesModel(const QuessaTagger& tagger, const QuessaFlavorModel& flavors, const ServerTime& time,
                                QuessaSignals& signals));

  /// The count of an unknown one is 0.
  Consumable GetConsumable(std::string_view consumableId) const;
  std::vector<Consumable> GetConsumables() const;
  std::vector<Consumable> GetTriggeredConsumables() const;
  /// Without display data, and with the sums by tag.
  const CountablesModel<UpdatedConsumableState>& Countables() const { return countables_; }

  /// Whether it runs or is paused.
  bool IsTriggered(const UpdatedConsumableState& state) const;

  /// Of the timer that runs while it is triggered.
  static std::string GetTimerId(std::string_view consumableId);
  static bool IsTriggeredConsumableTimerId(std::string_view timerId);
  std::optional<std::string> TryGetTriggeredConsumableIdFromTimerId(std::string_view timerId) const;
  /// False for an item that isn't triggered.
  bool IsPaused(std::string_view consumableId, std::string_view consumableItemId) const;

  void UpdateConsumables(const std::optional<network::ConsumableStates>& block, DateTime requestedDateTime);
  /// Takes over an item that was paused or resumed, unless a later request has reported its consumable.
  void UpdateTriggeredItem(const network::TriggeredItemModel& item, DateTime requestedDateTime);
  void Reset() { countables_.Reset(); }

 private:
  const QuessaTagger& tagger_;
  const QuessaFlavorModel& flavors_;
  const ServerTime& time_;
  QuessaSignals& signals_;
  CountablesModel<UpdatedConsumableState> countables_;
};

}  // namespace velkor::meta
