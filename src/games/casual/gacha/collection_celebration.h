#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "network/models/award_info.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::casual {

/// Celebrates a collection that a draw has completed.
class CollectionCelebration {
 public:
  INJECT(CollectionCelebration(ui::DialogServices dialogs, meta::CollectionDataModel& collections,
                               const meta::QuessaConsumablesModel& consumables,
                               meta::ConsumableInventoryBILogger& analytics))
      : dialogs_(dialogs), collections_(collections), consumables_(consumables), analytics_(analytics) {}

  /// Opens the book of the collection that the first capsule has completed, for each consumable that this has earned.
  Task<> CoCelebrate(network::AwardInfo award);

 private:
  ui::DialogServices dialogs_;
  meta::CollectionDataModel& collections_;
  const meta::QuessaConsumablesModel& consumables_;
  meta::ConsumableInventoryBILogger& analytics_;
};

}  // namespace velkor::casual
