#pragma once

#include "base/async/task.h"
#include "base/reflect/inject.h"
#include "games/forward.h"
#include "meta/consumables/model/quessa_flavor_model.h"
#include "network/models/award_info.h"
#include "ui/dialogs/dialog_waits.h"

namespace velkor::casual {

/// Celebrates a collection that a draw has completed.
class CollectionCelebration {
 public:
  INJECT(CollectionCelebration(ui::DialogServices dialogs, meta::CollectionDataModel& collections,
                               const meta::QuessaFlavorModel& flavors, meta::ConsumableInventoryBILogger& analytics))
      : dialogs_(dialogs), collections_(collections), flavors_(flavors), analytics_(analytics) {}

  /// Opens the book of each collection that a capsule has completed.
  Task<> CoCelebrate(network::AwardInfo award);

 private:
  Task<> CoOpenBook(network::AwardItemInfo collectible);

  ui::DialogServices dialogs_;
  meta::CollectionDataModel& collections_;
  const meta::QuessaFlavorModel& flavors_;
  meta::ConsumableInventoryBILogger& analytics_;
};

}  // namespace velkor::casual
