/*
 * Copies the collectibles found in a list of awards into the details of an event, along with the
 * currencies that follow each of them.
 */
#include "analytics/award_details.h"

#include "analytics/bi_event_details.h"

namespace velkor::analytics {

using network::AwardItemInfo;

void AddCollectibleAwardInfo(AWSBIEventDetails& details, const std::vector<AwardItemInfo>& awards) {
  // The list is there afterwards even if no award is a collectible; entries from an earlier call
  // stay, and new ones follow them.
  if (!details.collectibleAwards) details.collectibleAwards.emplace();
  for (const AwardItemInfo& award : awards) {
    for (const AwardItemInfo* item : network::ToEnumerable(award)) {
      if (item->type != AwardItemInfo::kCollectible) continue;
      // Sums one currency over the items after this one: a collectible followed by 500 "Chips"
      // gets 500 as its chipsUp.
      const auto total = [item](std::string_view currency) { return network::TotalAmount(item->nextItems, currency); };
      details.collectibleAwards->push_back({{.id = item->id,
                                             .rarity = item->rarity,
                                             .status = item->status,
                                             .chipsUp = total("Chips"),
                                             .premiumUp = total("Premium"),
                                             .premiumSilverUp = total("PremiumSilver"),
                                             .premiumGoldUp = total("PremiumGold")}});
    }
  }
}

}  // namespace velkor::analytics
