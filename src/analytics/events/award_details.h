#pragma once

#include "analytics/forward.h"
#include "network/models/award_info.h"

#include <vector>

namespace velkor::analytics {

/// Adds the collectibles among the awards, however deep, each with the currencies that come after it.
void AddCollectibleAwardInfo(AWSBIEventDetails& details, const std::vector<network::AwardItemInfo>& awards);
/// How many of each consumable the items hold, however deep.
std::vector<BoosterPair> AllBoosters(const std::vector<network::AwardItemInfo>& items);
/// The consumables that lie directly in the first container.
std::vector<BoosterPair> GetBoosterBIData(const network::AwardInfo& award);

}  // namespace velkor::analytics
