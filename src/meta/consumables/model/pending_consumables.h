#pragma once

#include "meta/consumables/model/quessa_consumables_model.h"

#include <string_view>
#include <vector>

namespace velkor::meta {

/// Consumables that the server has granted and that no sequence has presented yet. The inventory leaves them out of
/// its counts until the action "ClaimConsumable" claims them.
class PendingConsumables {
 public:
  INJECT(PendingConsumables(const QuessaConsumablesModel& consumables)) : consumables_(consumables) {}

  void AddPendingConsumable(std::string_view consumableId, int consumableDelta);
  /// Removes the first with that tag; throws when there is none.
  void ClaimPendingConsumable(std::string_view consumableTag);
  /// For an award whose presentation was cancelled. Does nothing when it has been claimed.
  void RemovePendingConsumable(std::string_view consumableId);
  /// The sum of its pending awards.
  int GetPendingAmount(std::string_view consumableId) const;
  /// The record of such an award, which isn't added: its count is 0 and its delta the amount.
  Consumable GetPendingConsumable(std::string_view consumableId, int consumableDelta) const;
  void Clear() { pending_.clear(); }

 private:
  const QuessaConsumablesModel& consumables_;
  std::vector<Consumable> pending_;
};

}  // namespace velkor::meta
