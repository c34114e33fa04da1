/*
 * Replaces the remembered tags with the distinct ones triggered right now, which then stay fixed
 * until the next update.
 */
#include "games/slots/model/slot_consumables.h"

#include "base/containers/collections.h"

namespace velkor::slots {

void SpinTriggeredConsumablesModel::UpdateTriggeredConsumables() {
  tags_.clear();
  AddRangeDistinct(tags_, consumables_.GetTriggeredTags());
}

}  // namespace velkor::slots
