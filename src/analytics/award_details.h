#pragma once

#include "network/models/award_info.h"

#include <vector>

namespace velkor::analytics {

struct AWSBIEventDetails;

/// Adds the collectibles among the awards, however deep, each with the currencies that come after it.
void AddCollectibleAwardInfo(AWSBIEventDetails& details, const std::vector<network::AwardItemInfo>& awards);

}  // namespace velkor::analytics
