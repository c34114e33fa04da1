#pragma once

#include "meta/forward.h"

namespace velkor::meta {

/// The binding module "consumableinventorytutorial", for widgets that also have "consumableinventory" and
/// "widgetexpander". It plays "Disable" while the feature "BoostInventory" is locked and "Enable" when a level unlocks
/// it, and starts the tutorials about boosters.
void AddConsumableInventoryTutorial(FeatureRegistry& features);

}  // namespace velkor::meta
