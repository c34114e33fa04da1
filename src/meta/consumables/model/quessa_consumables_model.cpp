/*
 * Keeps the last reported state of each consumable and joins it on request with tags, display data
 * and the server's clock. Whole inventories come in through UpdateConsumables, while the reply to
 * a pause or resume changes one item in place through UpdateTriggeredItem. Whether a consumable is
 * triggered isn't stored with its state but worked out from the server's time at each call, so a
 * snapshot's flag holds just for the moment it was taken.
 */
#include "meta/consumables/model/quessa_consumables_model.h"

#include "framework/server_time.h"
#include "meta/consumables/model/quessa_tagger.h"
#include "meta/consumables/quessa_signals.h"

namespace velkor::meta {

namespace {

constexpr std::string_view kTimerPrefix = "~Quessa-";

}  // namespace

using network::TriggeredItemModel;

std::optional<DateTime> UpdatedConsumableState::EndDate() const {
  std::optional<DateTime> latest;
  for (const TriggeredItemModel& item : triggeredItems) {
    // Items without an end date are passed over, and the rest are compared in UTC. Ends at 10:00
    // and 12:00 UTC give 12:00.
    if (item.endDate && (!latest || *latest < item.endDate->ToUtc())) latest = item.endDate->ToUtc();
  }
  return latest;
}

std::optional<DateTime> UpdatedConsumableState::PausedDate() const {
  for (const TriggeredItemModel& item : triggeredItems) {
    if (item.pausedDate) return item.pausedDate->ToUtc();
  }
  return std::nullopt;
}

QuessaConsumablesModel::QuessaConsumablesModel(const QuessaTagger& tagger, const QuessaFlavorModel& flavors,
                                               const ServerTime& time, QuessaSignals& signals)
    : tagger_(tagger), flavors_(flavors), time_(time), signals_(signals), countables_([&tagger](std::string_view id) {
        return tagger.GetConsumableTags(id);
      }) {}

Consumable QuessaConsumablesModel::GetConsumable(std::string_view consumableId) const {
  // The values follow the order of the base and fields in Consumable, so moving a field there
  // means changing this line too.
  Consumable consumable{countables_.Get(consumableId), std::string(consumableId),
                        tagger_.GetConsumableTags(consumableId), flavors_.GetConsumableFlavor(consumableId)};
  consumable.isInSeason = consumable.flavor.season == flavors_.GetCurrentSeason();
  consumable.isTriggered = IsTriggered(consumable);
  return consumable;
}

bool QuessaConsumablesModel::IsTriggered(const UpdatedConsumableState& state) const {
  if (state.triggeredItems.empty()) return false;
  const std::optional<DateTime> end = state.EndDate();
  // A paused item counts even when its end date has passed, and items without any end date run on.
  // Otherwise the end is exclusive: with an end of 12:00, it is no longer triggered at 12:00
  // sharp.
  return state.PausedDate() || !end || time_.GetServerTime() < *end;
}

std::vector<Consumable> QuessaConsumablesModel::GetConsumables() const {
  std::vector<Consumable> consumables;
  for (const auto& [id, state] : countables_.GetAll()) consumables.push_back(GetConsumable(id));
  return consumables;
}

std::vector<Consumable> QuessaConsumablesModel::GetTriggeredConsumables() const {
  std::vector<Consumable> consumables;
  for (const auto& [id, state] : countables_.GetAll()) {
    // Tests the bare state first, so that tags and display data are looked up just for the hits.
    if (IsTriggered(state)) consumables.push_back(GetConsumable(id));
  }
  return consumables;
}

std::string QuessaConsumablesModel::GetTimerId(std::string_view consumableId) {
  return std::string(kTimerPrefix).append(consumableId);
}

bool QuessaConsumablesModel::IsTriggeredConsumableTimerId(std::string_view timerId) {
  return timerId.starts_with(kTimerPrefix);
}

std::optional<std::string> QuessaConsumablesModel::TryGetTriggeredConsumableIdFromTimerId(
    std::string_view timerId) const {
  if (!IsTriggeredConsumableTimerId(timerId)) return std::nullopt;
  const std::string id(timerId.substr(kTimerPrefix.size()));
  // "~Quessa-abc" gives "abc", but only while that consumable is triggered; after its end the same
  // timer id gives nothing.
  return IsTriggered(countables_.Get(id)) ? std::optional(id) : std::nullopt;
}

bool QuessaConsumablesModel::IsPaused(std::string_view consumableId, std::string_view consumableItemId) const {
  return std::ranges::any_of(countables_.Get(consumableId).triggeredItems, [&](const TriggeredItemModel& item) {
    return item.consumableItem.id == consumableItemId && item.pausedDate;
  });
}

void QuessaConsumablesModel::UpdateConsumables(const std::optional<network::ConsumableStates>& block,
                                               DateTime requestedDateTime) {
  // An empty inventory is treated like a missing block: it doesn't replace the known states.
  if (block && !block->inventory.IsEmpty()) {
    OrderedMap<std::string, UpdatedConsumableState> states;
    // Each state carries its request time, which UpdateTriggeredItem compares later.
    for (const auto& [id, state] : block->inventory) states[id] = {state, requestedDateTime};
    countables_.UpdateNew(states, requestedDateTime);
  } else {
    countables_.UpdateExisting(requestedDateTime);
  }
  signals_.consumablesUpdated.Dispatch();
}

void QuessaConsumablesModel::UpdateTriggeredItem(const TriggeredItemModel& item, DateTime requestedDateTime) {
  if (!item.pausedDate && !item.endDate) return;
  for (const auto& [id, state] : countables_.GetAll()) {
    // A state from a later request is newer than this item and stays as it is; equal times let the
    // item through.
    if (requestedDateTime < state.requestedDateTime) continue;
    for (TriggeredItemModel& known : countables_.Find(id)->triggeredItems) {
      if (known.consumableItem.id != item.consumableItem.id) continue;
      // Copied even when absent, since that is how a resume clears the pause. The end date is
      // replaced only when the reply has one, so a pause without it keeps the known end.
      known.pausedDate = item.pausedDate;
      if (item.endDate) known.endDate = item.endDate;
      return signals_.triggeredConsumableUpdated.Dispatch();
    }
  }
}

}  // namespace velkor::meta
