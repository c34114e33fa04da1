#pragma once

#include "base/async/task.h"
#include "base/decimal.h"
#include "base/reflect/inject.h"
#include "engine/scene/game_object.h"
#include "network/models/inventory.h"
#include "ui/forward.h"

#include <vector>

namespace velkor::ui {

struct AwardFlight {
  network::MetaCurrencyTypes currency;
  Decimal amount;
  Ref<GameObject> icon;  // where it starts; hidden then
};

/// Sends the amounts that a dialog shows to their meters, one after another. Those without an icon start at `origin`.
Task<> CoFlyAwards(Uses<CurrencyFly> services, Vector3 origin, std::vector<AwardFlight> flights);

}  // namespace velkor::ui
